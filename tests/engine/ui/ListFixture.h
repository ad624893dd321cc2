#pragma once
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceFixture.h"

/// Shared prefabs on a canvas, and a finger that drags.
struct ListTest : InterfaceTest {
  ~ListTest() override { EXPECT_EQ(errors, std::vector<std::string>()); }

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
