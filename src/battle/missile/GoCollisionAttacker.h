#pragma once
#include <functional>

#include "battle/character/ICollisionAttacker.h"
#include "battle/character/status/DamageParameter.h"
#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class Collider;
class GoCharacterBase;

/// Makes its node's collider hurt: a body attack, a blade, the end of a beam. It deals nothing itself; whoever it
/// touches finds it and takes the damage. Harmless until it is initialised.
class GoCollisionAttacker : public Component, public ICollisionAttacker {
public:
  using TagTest = std::function<bool(std::string_view tag)>;

  int32_t ForceKnockback = 0;  ///< From 1 on it counts instead of the power it is given.
  FIELDS(ForceKnockback)

  /// The damage stays shared with the caller. May be called again at any time.
  void Initialize(Ref<DamageParameter> param, int32_t knockbackPower, TagTest isTargetTag);
  /// Attackers with one hash share the pause between two hits on a victim.
  void SetCollisionHash(int32_t hash, float ignoreTime);
  /// Off until the end of the frame; after that it hits again whoever is still inside.
  void ResetCollider();
  const Handle<::Collider>& Collider() const { return _collider; }
  void SetCollider(Handle<::Collider> collider) { _collider = std::move(collider); }

  /// The colliders of targets that it touches.
  Observable<::Collider&>& OnHit();
  Observable<Handle<GoCharacterBase>, int64_t>& OnHitConfirmEvent() { return _subjectHitConfirm; }

  bool IsTargetTag(std::string_view tag) const override { return _isTargetTagFunc && _isTargetTagFunc(tag); }
  Ref<DamageParameter> DamageParam() const override { return _param; }
  Node& AttackerNode() const override { return GetNode(); }
  int32_t KnockBackPower() const override { return ForceKnockback >= 1 ? ForceKnockback : _knockbackPower; }
  std::string_view KeyForDamageTimeCheck() const override { return {}; }
  int32_t HashCode() const override { return _customHash ? _hash : InstanceId(); }
  float IgnoreHitTimeByHashCode() const override { return _ignoreTime; }
  bool IsCheckEvasion() const override { return true; }
  void OnHitConfirm(GoCharacterBase& character, int64_t damage) override;

private:
  void OnDisable() override;
  Routine PauseCollider();

  Ref<DamageParameter> _param;
  TagTest _isTargetTagFunc;
  Handle<::Collider> _collider;
  Subject<::Collider&> _subjectHit;
  Subject<Handle<GoCharacterBase>, int64_t> _subjectHitConfirm;
  Subscription _touches;
  int32_t _knockbackPower = 0, _hash = 0;
  float _ignoreTime = 0.1f;
  bool _customHash = false, _isResetting = false;
};
