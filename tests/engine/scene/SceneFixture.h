#pragma once
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"

/// A scene with a frame loop; keeps the errors that are reported.
struct SceneTest : testing::Test {
  FrameLoop loop;
  std::vector<std::string> errors;
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  }};
  Scenes scenes{loop};

  void Frames(int count, double seconds = 0.1) {
    while (count--) loop.Step(seconds);
  }
};
