/*
 * Works out, frame by frame, how a missile follows its parent, grows and spins. Begin wipes what
 * the last flight left, sets the starting values and notes which of the three apply; Follow, Grow
 * and Spin then each advance their part by one call. The row holds whole numbers: thousandths for
 * sizes, tenths of a degree for spin.
 */
#include "battle/missile/MissileMotion.h"

#include <algorithm>

#include "engine/core/Numbers.h"
#include "master/attack/MissileMaster.h"

namespace {
/// Rows may give their bounds in the wrong order; then the lower one is asked first.
float WithinBounds(float value, float least, float most) { return value < least ? least : std::min(value, most); }
}  // namespace

void MissileMotion::Begin(Node& node, const MissileMaster& row, const Node* parent, int32_t addScale,
                          int32_t addGrowth) {
  *this = {};
  _follows = parent && (row.LinkParentMove == 1 || row.LinkParentDirection == 1);
  if (_follows) _parentPosition = parent->Position();

  // The bonus multiplies: a Scale of 1500 with addScale 200 gives 1.5 * 1.2 = 1.8.
  _scale = float(row.Scale) * 0.001f * (1 + float(addScale) * 0.001f);
  node.SetLocalScale(_scale);
  _growth = float(row.ScaleAccel + addGrowth) * 0.001f;
  // Tested on the whole numbers, where a bonus of 200 cancels a ScaleAccel of -200 exactly.
  _grows = row.ScaleAccel + addGrowth != 0;

  _spinSpeed = float(row.Rotation) * 0.1f;
  _spins = row.Rotation != 0 || row.RotationAccel != 0;
}

void MissileMotion::Follow(Node& node, const MissileMaster& row, const Node& parent) {
  if (row.LinkParentMove == 1) {
    Vec3 before = std::exchange(_parentPosition, parent.Position());
    // Only the parent's step since the last call is added, so the missile keeps the way it has
    // flown by itself.
    if (before != _parentPosition) node.SetPosition(node.Position() + (_parentPosition - before));
  }
  if (row.LinkParentDirection == 1) node.SetForward(parent.Forward());
}

bool MissileMotion::Grow(Node& node, const MissileMaster& row, float delta) {
  _scale = WithinBounds(_scale + delta * _growth, float(row.ScaleMin) * 0.001f, float(row.ScaleMax) * 0.001f);
  node.SetLocalScale(_scale);
  // A ScaleMin above 10 keeps the size over this threshold, and such a missile never shrinks away.
  return _scale > 0.01f;
}

float MissileMotion::Spin(const MissileMaster& row, float delta) {
  _curRotationDelayTime += delta;
  if (_curRotationDelayTime < row.RotationStartDelay) return 0;

  float speed = 0;
  // A RotationLifeTime of 0 sets no end. Otherwise the speed returned is 0 once the time is over.
  if (AboutEqual(row.RotationLifeTime, 0) || _curRotationLifeTime <= row.RotationLifeTime) {
    if (row.RotationAccel != 0) {
      float acceleration = float(_isInverse ? -row.RotationAccel : row.RotationAccel) * 0.1f;
      _spinSpeed =
          WithinBounds(_spinSpeed + delta * acceleration, float(row.RotationMin) * 0.1f, float(row.RotationMax) * 0.1f);
    }
    speed = _spinSpeed;
  }
  _curRotationLifeTime += delta;

  if (AboutEqual(row.RotationInverseTime, 0)) return speed;
  _curRotationInverseAccelTime += delta;
  if (_curRotationInverseAccelTime > row.RotationInverseTime) {
    // The spin starts again from rest and accelerates the other way. This call still returns the
    // speed from before the turn.
    _curRotationInverseAccelTime = _spinSpeed = 0;
    _isInverse = !_isInverse;
  }
  return speed;
}
