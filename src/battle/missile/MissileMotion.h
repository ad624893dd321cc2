#pragma once
#include "engine/scene/Node.h"

struct MissileMaster;

/// What any missile may do on top of its way of flight: follow whom it comes from, grow or shrink, and spin.
class MissileMotion {
public:
  /// The bonuses are thousandths, of the size and of its growth in a second.
  void Begin(Node& node, const MissileMaster& row, const Node* parent, int32_t addScale, int32_t addGrowth);
  void Follow(Node& node, const MissileMaster& row, const Node& parent);
  /// False once it has shrunk to nothing.
  bool Grow(Node& node, const MissileMaster& row, float delta);
  /// By how many degrees a second it turns in this frame.
  float Spin(const MissileMaster& row, float delta);

  bool Follows() const { return _follows; }
  bool Grows() const { return _grows; }
  bool Spins() const { return _spins; }

private:
  Vec3 _parentPosition{0};
  float _scale = 1, _growth = 0;
  float _spinSpeed = 0;  // degrees a second
  float _curRotationDelayTime = 0, _curRotationLifeTime = 0, _curRotationInverseAccelTime = 0;
  bool _follows = false, _grows = false, _spins = false, _isInverse = false;
};
