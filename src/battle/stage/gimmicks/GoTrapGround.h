#pragma once
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/status/DamageParameter.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

enum class E_DamageType : int32_t;
class Collider;

/// The harmful part of a trap: while its node is active, it hits the player's heroes who step in.
class GoTrapGround : public Component, public ICollisionAttacker {
public:
  /// `damage` in thousandths of the victim's hit points.
  void Initialize(int32_t damage, E_DamageType damageType);
  /// One that hits again, each time after so many seconds, whoever stays in it.
  void Initialize(int32_t damage, float resetTime);
  /// Enemies who step in die.
  void SetEnemyKill();

  bool IsTargetTag(std::string_view tag) const override;
  Ref<DamageParameter> DamageParam() const override { return _damageParam; }
  Node& AttackerNode() const override { return GetNode(); }
  int32_t KnockBackPower() const override { return 0; }
  std::string_view KeyForDamageTimeCheck() const override { return {}; }
  int32_t HashCode() const override { return InstanceId(); }
  float IgnoreHitTimeByHashCode() const override { return 0.1f; }
  bool IsCheckEvasion() const override { return false; }
  void OnHitConfirm(GoCharacterBase&, int64_t) override {}

private:
  void Update() override;

  Ref<DamageParameter> _damageParam;
  Handle<Collider> _collider;
  std::optional<float> _resetTime;
  float _sinceReset = 0;
  bool _killsEnemies = false;
};
