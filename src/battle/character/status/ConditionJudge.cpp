/*
 * Decides which conditional bonuses hold for one attack on one target and adds up their values by
 * property. The constructor measures the target's HP rate and the distance once, so repeated calls
 * of Sum judge by the same two figures. Sum asks IsActive about each condition of the property,
 * takes the value from GetPropertyUpValue and reports verdicts to the target only after adding up.
 */
#include "battle/character/status/ConditionJudge.h"

#include <vector>

#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "engine/scene/Node.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"

ConditionJudge::ConditionJudge(const DamageParameter& attack, List<Ref<ConditionPropertyUp>> conditions,
                               IDamageTarget& target)
    : _attack(attack), _conditions(std::move(conditions)), _target(target) {
  // An empty list becomes null, so one test skips the measuring for both.
  if (_conditions && _conditions.empty()) _conditions = nullptr;
  if (!_conditions) return;
  _hpRate = target.Status()->GetHpInfo().Rate;
  _distance = MeasureDistance();
}

/// Enemies are as far as they are from the hero, whoever hits them.
float ConditionJudge::MeasureDistance() const {
  if (_target.MyTeam() == E_Team::Enemy) {
    if (auto hero = _target.ControlHeroPosition()) return DistanceXZ(*hero, _target.Position());
  }
  // Without an executor the distance is 0, which fails both distance conditions.
  return _attack.Executor ? Distance(_attack.Executor->Position(), _target.Position()) : 0;
}

int32_t ConditionJudge::Sum(ConditionPropertyUp::E_Property property) const {
  int32_t sum = 0;
  std::vector<std::pair<Ref<ConditionPropertyUp>, bool>> verdicts;  // of the few that want to hear theirs
  for (auto& condition : _conditions.Items()) {
    if (condition->Property != property) continue;
    // Asked once and kept: Prob draws anew at each call, so a second call could contradict the
    // sum.
    bool holds = IsActive(*condition);
    if (holds) sum += GetPropertyUpValue(*condition);
    if (holds ? condition->OnAfterSuccessed : condition->OnFailedSuccessed) verdicts.emplace_back(condition, holds);
  }
  // Reports wait until the sum is complete, successes first, so what the target does in response
  // cannot change this total.
  for (bool held : {true, false}) {
    for (auto& [condition, holds] : verdicts) {
      if (holds == held) _target.OnConditionJudged(*condition, holds);
    }
  }
  return sum;
}

bool ConditionJudge::IsActive(const ConditionPropertyUp& condition) const {
  using enum ConditionPropertyUp::E_Condition;
  using Units = DataCharacterExtension;
  int32_t value = condition.ConditionValue;
  switch (condition.Condition) {
    case Always: return true;
    case TargetHpUnder: return _hpRate <= Units::ConvertIntToRate(value);
    case TargetHpOver: return _hpRate >= Units::ConvertIntToRate(value);
    case DistanceUnder: return !AboutEqual(_distance, 0) && _distance <= Units::ConvertIntToDistance(value);
    case DistanceOver: return !AboutEqual(_distance, 0) && _distance >= Units::ConvertIntToDistance(value);
    case CCState: return _target.IsCCState();
    // These three look at the attack itself, the CCHasDot ones at damage over time on the target.
    case CCDotDamageFire: return _attack.DamageTypes().Contains(E_DamageType::DotDamage_Fire);
    case CCDotDamagePoison: return _attack.DamageTypes().Contains(E_DamageType::DotDamage_Poison);
    case CCDotDamageLightning: return _attack.DamageTypes().Contains(E_DamageType::DotDamage_Lightning);
    case CCHasDotFire: return _target.IsExistDotDamage(E_DotDamageType::Fire);
    case CCHasDotPoison: return _target.IsExistDotDamage(E_DotDamageType::Poison);
    case CCHasDotLightning: return _target.IsExistDotDamage(E_DotDamageType::Lightning);
    case OverlapAttack: return _attack.Executor && _target.CanOverlapAttack(*_attack.Executor);
    case CCFreeze: return _target.IsFreeze();
    case CCStun: return _target.IsStun();
    case Champion: return _target.EnemyData() && _target.EnemyData()->IsReinforce();
    // The draw is 0 to 1000, so a value of 700 holds for 301 of 1001 numbers, about 30 percent,
    // and 0 always holds.
    case Prob: return Random::Shared().Range(0, 1001) >= value;  // unlike other chances: the higher, the rarer
  }
  return false;
}

// The timed bonus grows with the missile's elapsed time, and ConditionValue gives the time to the
// full amount: 300 after 0.5 of 2 seconds counts as 75.
int32_t ConditionJudge::GetPropertyUpValue(const ConditionPropertyUp& condition) const {
  if (condition.Property != ConditionPropertyUp::E_Property::ElasedTimeDamageUp) return condition.PropertyUpValue;
  float full = DataCharacterExtension::ConvertIntToTime(condition.ConditionValue);
  return RoundEven(InverseLerp(0, full, _attack.ElapsedTimeForMissile) * float(condition.PropertyUpValue));
}
