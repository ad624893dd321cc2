#pragma once
#include "engine/ui/Interface.h"
#include "framework/ui/AdjustPosition.h"

/// For a box on a canvas of the screen, where places are pixels.
///
///   AdjustPositionByScreenSpace _adjustTextBox{box};
///   _adjustTextBox.Auto();
class AdjustPositionByScreenSpace : public AdjustPosition {
public:
  explicit AdjustPositionByScreenSpace(Handle<Box> box) : AdjustPosition(box) {}

  static Vec3 ScreenPositionToViewport(Vec3 pixel) { return {Vec2(pixel) / Vec2(Interface::ScreenSize()), 0}; }
  static Vec3 ViewPortToScreenPos(Vec3 viewport) { return {Vec2(viewport) * Vec2(Interface::ScreenSize()), 0}; }

private:
  Vec3 ToViewport(Vec3 world) const override { return ScreenPositionToViewport(world); }
  Vec3 ToWorld(Vec3 viewport) const override { return ViewPortToScreenPos(viewport); }
};
