#pragma once
#include <vector>

#include "engine/core/Tween.h"
#include "engine/scene/Node.h"

// Movements of nodes; the node is their target, so `Tween::KillAll(node)` ends them.

Tween MoveTo(Handle<Node> node, Vec3 position, float seconds);
Tween MoveLocalTo(Handle<Node> node, Vec3 position, float seconds);
/// One axis only: 0 is x, 1 is y, 2 is z.
Tween MoveLocalAxisTo(Handle<Node> node, int axis, float value, float seconds);
/// Along straight lines through all points at even speed.
Tween MoveAlong(Handle<Node> node, std::vector<Vec3> points, float seconds);
Tween ScaleTo(Handle<Node> node, Vec3 scale, float seconds);
Tween ScaleTo(Handle<Node> node, float scale, float seconds);
Tween ScaleAxisTo(Handle<Node> node, int axis, float scale, float seconds);
/// Angles in degrees, also beyond 360: (0, 1080, 0) makes three turns.
Tween RotateTo(Handle<Node> node, Vec3 degrees, float seconds);
Tween RotateBy(Handle<Node> node, Vec3 degrees, float seconds);

/// Shakes the local position about where it is and ends there. `vibrato` is the number of jolts a second, `randomness`
/// how far, in degrees, each may leave the line of the one before.
struct Shaking {
  Vec3 Strength{1};
  int32_t Vibrato = 10;
  float Randomness = 90;
  bool FadeOut = true;
};
Tween Shake(Handle<Node> node, Shaking shaking, float seconds);
