#pragma once
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "domain/data/attack/DataMissile.h"
#include "master/define/E_MissileLogicType.h"

enum class E_Team : int32_t;

/// Strikes a point near its shooter or its target: at once, or falling from the sky where its row gives it a speed.
/// Hits never use it up.
class GoMissileDirect : public GoMissileBase {
public:
  bool FliesAs(E_MissileLogicType type) const override {
    return type == E_MissileLogicType::DirectSelf || type == E_MissileLogicType::DirectTarget;
  }

protected:
  void OnShootStart() override;
  std::optional<Vec3> WarningPosition() const override { return _resultPosition; }
  void ShootInternal() override;
  void Fly(float delta) override;
  bool IsCheckDestroyCondition() const override { return false; }

private:
  /// Between these distances from the centre, and on the stage.
  Vec3 GetRandomPos(Vec3 center, float min, float max) const;

  Vec3 _resultPosition{0}, _fallPosition{0};
  float _currentSpeed = 0;
  bool _falls = false;
};
