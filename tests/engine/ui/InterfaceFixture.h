#pragma once
#include "engine/scene/SceneFixture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/layout/Layout.h"

/// A scene with a canvas of 1080 × 1920 pixels.
struct InterfaceTest : SceneTest {
  Interface interface{loop};
  Handle<Node> canvas;

  InterfaceTest() {
    Interface::RegisterTypes();
    Scenes::SetActive(Scenes::Create("Test"));
    canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
  }

  /// A child that covers this part of its parent, counted from the lower left corner.
  template <class T = Box>
  Handle<T> Add(Node& parent, Rect area, const char* name = "Box") {
    auto node = Node::Create(name, parent);
    auto component = node->Ensure<T>();
    Box& box = *node->Ensure<Box>();
    box.SetAnchors({{0, 0}, {0, 0}});
    box.SetSize(area.Size);
    box.SetPosition(area.Min);
    return component;
  }
};
