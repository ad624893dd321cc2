#pragma once
#include <functional>

#include "engine/core/Object.h"

class GoCharacterBase;

/// A bonus on a hit that counts under a condition. Attacks and timed effects carry it; the battle judges it.
struct ConditionPropertyUp : Object {
  enum class E_Property : int32_t {
    DamageUp,
    DamageUpByNoShield,
    Critical,
    CriticalDamage,
    CriticalSkill,
    CriticalDamageSkill,
    ElasedTimeDamageUp
  };
  enum class E_Condition : int32_t {
    Always,
    TargetHpUnder,
    TargetHpOver,
    DistanceUnder,
    DistanceOver,
    CCState,
    CCDotDamageFire,
    CCDotDamagePoison,
    CCDotDamageLightning,
    CCHasDotFire,
    CCHasDotPoison,
    CCHasDotLightning,
    OverlapAttack,
    CCFreeze,
    CCStun,
    Champion,
    Prob
  };

  ConditionPropertyUp(E_Condition condition, int32_t conditionValue, E_Property property, int32_t upValue)
      : Condition(condition), Property(property), ConditionValue(conditionValue), PropertyUpValue(upValue) {}

  bool IsCC() const { return Condition == E_Condition::CCState; }
  void Successed(GoCharacterBase& target) const {
    if (OnAfterSuccessed) OnAfterSuccessed(target);
  }
  void Failed(GoCharacterBase& target) const {
    if (OnFailedSuccessed) OnFailedSuccessed(target);
  }

  E_Condition Condition;
  E_Property Property;
  int32_t ConditionValue;   ///< Its meaning goes by the condition.
  int32_t PropertyUpValue;  ///< Thousandths.
  /// Told the target after a hit at which the condition held, or did not.
  std::function<void(GoCharacterBase&)> OnAfterSuccessed, OnFailedSuccessed;
};
