/*
 * Gives tests of online services a frame loop that they step by hand, since tasks here advance
 * only while frames run. StepUntil drives the loop until a condition holds, and Get builds on it
 * to turn a task into a plain value or exception.
 */
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <optional>

#include "engine/net/LocalServer.h"
#include "engine/net/Network.h"
#include "platform/account/Keychain.h"

/// Frames, a network and a folder for the services of the platform.
struct PlatformTest : testing::Test {
  // Declared before the network, which is built on the loop and must be gone before it.
  FrameLoop loop;
  Network network{loop, 0.01};
  std::string folder = testing::TempDir() + "platform" + std::to_string(getpid());

  ~PlatformTest() override { std::filesystem::remove_all(folder); }

  /// Steps frames until the condition holds; false after ten seconds.
  bool StepUntil(const std::function<bool()>& condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      loop.Step(0.01);
      usleep(200);
    }
    return true;
  }

  template <class T>
  T Get(Task<T> task) {
    // The coroutine below must finish within Run, because error and result are read right after
    // it.
    if (!StepUntil([&] { return task.IsDone(); })) throw std::runtime_error("the task doesn't end");
    std::optional<T> result;
    std::exception_ptr error;
    ::Run([&]() -> Task<> {
      try {
        result = co_await task;
      } catch (...) {
        error = std::current_exception();
      }
    }).Forget();
    if (error) std::rethrow_exception(error);
    return *result;
  }
};
