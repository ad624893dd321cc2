#pragma once
#include "engine/animation/Animations.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/render/gpu/Display.h"
#include "engine/scene/Scenes.h"

/// A lit meadow with the toys of the content folder, seen as the battle is.
class ToyField {
public:
  /// Without a size there is no display.
  explicit ToyField(Int2 pixels);

  /// By its path below the prefabs.
  Handle<Node> Add(const std::string& prefab, Vec3 place, float turn = 0, float size = 1);
  /// Heroes below, enemies above, trees and a wall around them.
  void AddBattle(int goblins = 3);
  void Frames(int count, double seconds = 0.02);

  std::unique_ptr<Display> Screen;
  FrameLoop Loop;
  Scenes World{Loop};
  Animations Movements{Loop};
  RenderWorld Picture{Loop};
  Handle<Camera> Eye;
};
