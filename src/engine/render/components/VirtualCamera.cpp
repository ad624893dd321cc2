/*
 * Works out a virtual camera's shot in steps that build on each other: focus, rotation, position,
 * offset and shake.
 */
#include "engine/render/components/VirtualCamera.h"

#include <cmath>

#include "engine/core/Noise.h"
#include "engine/render/components/RenderWorld.h"

void VirtualCamera::OnEnable() {
  Snap();
  RenderWorld::Add(*this);
}

void VirtualCamera::OnDisable() { RenderWorld::Remove(*this); }

CameraShot VirtualCamera::Step(float seconds) {
  const Vec3 goal = Follow ? Follow->Position() : GetNode().Position();
  // Depends on the time, not on the number of frames: with a Damping of 0.5, one step of 0.5 s
  // covers about 63 % of the way to a resting goal, and so do two of 0.25 s. The first step goes
  // all the way.
  const float share = _hasFocus && Damping > 0 ? 1 - std::exp(-seconds / Damping) : 1;
  _focus = Lerp(_focus, goal, share);
  _hasFocus = true;

  CameraShot shot{.Rotation = GetNode().Rotation(), .Size = Size * Distance / std::max(BaseDistance, 0.01f)};
  // Looks from where the node's own rotation would put the camera; the position below then follows
  // from the new rotation.
  if (LookAt) shot.Rotation = LookRotation(LookAt->Position() - (_focus - Rotate(shot.Rotation, Forward) * Distance));
  shot.Position = _focus - Rotate(shot.Rotation, Forward) * (Follow ? Distance : 0);
  shot.Position += Rotate(shot.Rotation, Up) * (Below * 2 * shot.Size);

  _time += seconds * ShakeSpeed;
  if (Shake != 0) {
    const Vec3 noise(PerlinNoise(_time, 0.5f) - 0.5f, PerlinNoise(0.5f, _time) - 0.5f, 0);
    shot.Position += Rotate(shot.Rotation, noise * (0.2f * Shake));
  }
  return shot;
}
