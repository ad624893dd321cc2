#pragma once
#include "engine/render/components/Camera.h"

/// Puts an interface node where a place of the world is seen.
inline void PlaceOnField(Node& sign, Vec3 place) {
  if (auto camera = Camera::Main()) sign.SetPosition(Vec3(Vec2(camera->WorldToScreen(place)), 0));
}
