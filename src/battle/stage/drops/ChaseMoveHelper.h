#pragma once
#include "engine/scene/Node.h"

/// Steers a node at a moving target: it swings round ever faster, and is drawn straight in over the last two units.
class ChaseMoveHelper {
public:
  /// Units a second; what the speed, and the turn rate in radians, gain each second.
  static constexpr float MaxSpeed = 20, MoveAccel = 5, CurveAccel = 30;

  ChaseMoveHelper(Handle<Node> parent, Vec3 direction, float speed, float curveSpeed)
      : _parent(std::move(parent)), _direction(direction), _currentSpeed(speed), _curveSpeed(curveSpeed) {}

  /// False once it has arrived, or the node has gone.
  bool Update(float delta, Vec3 target);

private:
  Handle<Node> _parent;
  Vec3 _direction;
  float _currentSpeed, _curveSpeed;
};
