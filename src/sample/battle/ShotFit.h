#pragma once
#include "engine/render/components/VirtualCamera.h"

/// Lets the shot on its node show at least this part of the field, whatever the screen's form.
class ShotFit : public Component {
  Vec2 _area{16, 28.4f};  // width and height in units, as the camera sees them
  FIELDS(_area)

protected:
  void Update() override;
};
