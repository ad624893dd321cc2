#pragma once
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "domain/data/attack/DataMissile.h"
#include "framework/util/PalabolaSampler.h"
#include "master/define/E_MissileLogicType.h"

enum class E_Team : int32_t;
class Body;

/// Is lobbed at a point on the ground and ends there: along an arc, flatter the lower `CustomParam1` is, in hundredths;
/// or with a `ForceSplashRate` thrown as a body, at `CustomParam1` degrees. 0 suits all distances.
class GoMissileParabola : public GoMissileBase {
public:
  bool FliesAs(E_MissileLogicType type) const override { return type == E_MissileLogicType::Parabola; }

protected:
  void OnShootStart() override;
  std::optional<Vec3> WarningPosition() const override { return _targetPos; }
  void ShootInternal() override;
  void Fly(float delta) override;
  void Clear() override;

private:
  void Throw();
  void BeginArc();
  void SimulateProjectile2(float delta);
  void CheckGround();
  void Land(Vec3 position);
  void RestBody();

  std::optional<PalabolaSampler> _arc;  // none while it is thrown
  Handle<Body> _rigidbody;
  float _distance = 0, _arcLength = 0, _travelled = 0, _currentSpeed = 0, _moveRate = 1;
};
