#pragma once
#include "engine/render/components/Camera.h"
#include "framework/ui/AdjustPosition.h"

/// For a box on a canvas that this camera draws.
class AdjustPositionByCameraViewPort : public AdjustPosition {
public:
  AdjustPositionByCameraViewPort(Handle<Box> box, Handle<Camera> camera) : AdjustPosition(box), _uiCamera(camera) {}

private:
  Vec3 ToViewport(Vec3 world) const override { return _uiCamera->WorldToViewport(world); }
  Vec3 ToWorld(Vec3 viewport) const override { return _uiCamera->ViewportToWorld(viewport); }

  Handle<Camera> _uiCamera;
};
