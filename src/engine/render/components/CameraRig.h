#pragma once
#include "engine/core/Easing.h"
#include "engine/render/components/VirtualCamera.h"

/// Moves the camera beside it on the same node to the shot of the highest active virtual camera, and blends when
/// another takes over. It does so before all other late updates, so that whatever follows the picture doesn't lag.
class CameraRig : public Component {
public:
  float BlendTime = 0.5f;
  Easing BlendEasing = Easing::InOutSine;
  FIELDS(BlendTime, BlendEasing)

protected:
  void LateUpdate() override;
  int32_t LateOrder() const override { return -1000; }

private:
  Handle<VirtualCamera> _live;
  CameraShot _shot, _from;
  float _blended = 1;  // share of the way from `_from` to the live camera's shot
};
