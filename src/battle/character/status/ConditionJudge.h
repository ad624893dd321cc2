#pragma once
#include "domain/data/attack/ConditionPropertyUp.h"
#include "engine/core/List.h"

class DamageParameter;
class IDamageTarget;

/// Judges the conditional bonuses of an attack for one hit, by the target's HP and distance before that hit.
class ConditionJudge {
public:
  /// The conditions may be null.
  ConditionJudge(const DamageParameter& attack, List<Ref<ConditionPropertyUp>> conditions, IDamageTarget& target);

  /// The thousandths that the conditions for this property give. Afterwards those that held are told so, then the rest.
  int32_t BonusFor(ConditionPropertyUp::E_Property property) const { return _conditions ? Sum(property) : 0; }

private:
  int32_t Sum(ConditionPropertyUp::E_Property property) const;
  bool IsActive(const ConditionPropertyUp& condition) const;
  int32_t GetPropertyUpValue(const ConditionPropertyUp& condition) const;
  float MeasureDistance() const;

  const DamageParameter& _attack;
  List<Ref<ConditionPropertyUp>> _conditions;
  IDamageTarget& _target;
  float _hpRate = 0, _distance = 0;
};
