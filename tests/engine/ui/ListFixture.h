#pragma once
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/text/PackageFiles.h"

/// Shared prefabs on a canvas, and a finger that drags.
struct ListTest : InterfaceTest {
  std::string oldFolder = Files::PackageFolder();

  ListTest() {
    Files::SetPackageFolder(FindPackageFile("content"));
    Prefab::ClearCache();
  }
  ~ListTest() override {
    EXPECT_EQ(errors, std::vector<std::string>());
    Prefab::ClearCache();
    Files::SetPackageFolder(oldFolder);
  }

  Handle<Node> Show(const char* prefab, Node& parent) { return Prefab::Load(prefab)->CopyTo(parent); }

  /// One step a frame of 1/60 s; the finger stays down.
  void Drag(Vec2 from, Vec2 way, int steps = 10) {
    Pointer::Down(0, from);
    for (int i = 1; i <= steps; ++i) {
      Pointer::Move(0, from + way * float(i) / float(steps));
      Frames(1, 1 / 60.0);
    }
  }
  void Rest() { Frames(120, 1 / 60.0); }
};
