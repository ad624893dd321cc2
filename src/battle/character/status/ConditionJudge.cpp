#include "battle/character/status/ConditionJudge.h"

#include <algorithm>
#include <vector>

#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "engine/scene/Node.h"

namespace {
/// The conditions of one sum that want to hear how they came out. All sums share one buffer, each above that of the
/// hit whose callback has brought it about, so that no hit allocates.
class Verdicts {
public:
  Verdicts() = default;
  Verdicts(const Verdicts&) = delete;
  ~Verdicts() { _all.resize(_first); }

  void Add(const Ref<ConditionPropertyUp>& condition, bool holds) {
    if (holds ? condition->OnAfterSuccessed : condition->OnFailedSuccessed) _all.emplace_back(condition, holds);
  }
  void Tell(IDamageTarget& target, bool holds) const {
    for (size_t i = _first; i < _all.size(); ++i) {
      if (_all[i].second == holds) target.OnConditionJudged(*_all[i].first, holds);
    }
  }

private:
  static inline std::vector<std::pair<Ref<ConditionPropertyUp>, bool>> _all;
  size_t _first = _all.size();
};
}  // namespace

ConditionJudge::ConditionJudge(const DamageParameter& attack, List<Ref<ConditionPropertyUp>> conditions,
                               IDamageTarget& target)
    : _attack(attack), _conditions(std::move(conditions)), _target(target) {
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
  return _attack.Executor ? Distance(_attack.Executor->Position(), _target.Position()) : 0;
}

int32_t ConditionJudge::Sum(ConditionPropertyUp::E_Property property) const {
  int32_t sum = 0;
  Verdicts verdicts;
  for (auto& condition : _conditions.Items()) {
    if (condition->Property != property) continue;
    bool holds = IsActive(*condition);
    if (holds) sum += GetPropertyUpValue(*condition);
    verdicts.Add(condition, holds);
  }
  verdicts.Tell(_target, true);
  verdicts.Tell(_target, false);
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
    case Prob: return Random::Shared().Range(0, 1001) >= value;  // unlike other chances: the higher, the rarer
  }
  return false;
}

int32_t ConditionJudge::GetPropertyUpValue(const ConditionPropertyUp& condition) const {
  if (condition.Property != ConditionPropertyUp::E_Property::ElasedTimeDamageUp) return condition.PropertyUpValue;
  float full = DataCharacterExtension::ConvertIntToTime(condition.ConditionValue);
  return RoundEven(InverseLerp(0, full, _attack.ElapsedTimeForMissile) * float(condition.PropertyUpValue));
}
