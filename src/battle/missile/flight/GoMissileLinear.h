#pragma once
#include "battle/missile/GoMissileBase.h"
#include "engine/physics/Collider.h"
#include "master/define/E_MissileLogicType.h"

/// Flies along its facing, may home on a foe or circle its start, and never skips a target between two frames. It ends
/// where it leaves the stage. It homes from `CustomParam1` ms on, and with a `DistanceDivision` only until so many ms.
class GoMissileLinear : public GoMissileBase {
public:
  bool FliesAs(E_MissileLogicType type) const override { return type == E_MissileLogicType::Linear; }

protected:
  void ShootInternal() override;
  void Fly(float delta) override;
  void OnRotation(float degreesASecond, float delta) override;
  void CommonCollisionProcess(Collider& collider) override;

private:
  /// The nearest foe within its cone.
  Handle<Node> FindTarget() const;
  bool IsInCone(Vec3 way, Vec3 facing) const;
  void Home(float delta);
  Vec3 OnCircle(Vec3 position, float speed);
  /// Inside what it would have passed through on its way here; else the position itself.
  Vec3 StoppedAtFirstContact(Vec3 position);
  float FreeWay(Vec3 from, Vec3 direction, float most) const;

  // What each frame reads stands first.
  Vec3 _oldPosition{0};
  float _currentSpeed = 0, _wayLeft = 0;  // which a target has cut off its last step
  bool _accelerates = false, _homes = false, _mayCircle = false, _isRotateAroundByStartPosition = false;
  Vec3 _startPosition{0};
  float _curRotateAroundTime = 0;
  std::optional<float> _circleRadius;
  std::vector<int32_t> _collisionLog;
};
