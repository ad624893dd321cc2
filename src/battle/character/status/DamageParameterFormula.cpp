/*
 * Works out one hit in a fixed order: plain damage, critical bonus, the multiplier of all summed
 * bonuses, the super critical rate, and last the reductions of supporters and of the target.
 * Amounts are rounded along the way, so a change of order changes results. One ConditionJudge
 * serves the whole hit, and each step asks it only for the property that it needs.
 */
#include <algorithm>

#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/ConditionJudge.h"
#include "battle/character/status/DamageParameter.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "master/companion/SupporterMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

namespace {
using HitProperty = ConditionPropertyUp::E_Property;

int64_t Times(float rate, int64_t amount) { return RoundEven64(rate * float(amount)); }
float RateOf(int64_t thousandths) { return DataCharacterExtension::ConvertIntToRate(thousandths); }
int32_t RollOfHit() { return Random::Shared().Range(0, 1001); }
// Without the first test, a chance of 0 would succeed on a roll of 0.
bool Succeeds(int32_t chance, int32_t roll) { return chance >= 1 && roll <= chance; }

// The grade must fit and at least one type must match, so a bonus that lists no types applies to
// nobody.
bool IsBonusAgainst(const DataMonsterDamageBonus& bonus, const DataCharacterEnemy& enemy) {
  return bonus.IsMonsterGrade(enemy.Grade()) && std::ranges::any_of(bonus.MonsterTypes().Items(), [&](auto type) {
           return type == E_MonsterType::All || enemy.MonsterTypes().Contains(type);
         });
}
}  // namespace

DamageResult DamageParameter::ResultDamage(IDamageTarget& target) const {
  Ref<DamageParameter> keep(const_cast<DamageParameter*>(this));  // a condition's callback may end its missile
  ConditionJudge conditions(*this, _conditionPropertyUp, target);
  int64_t damage = PlainDamage(target);

  DamageResult result = RollCritical(conditions);
  if (result.IsCritical || result.IsSuperCritical) {
    // Asked only for a critical hit, so other hits don't judge these conditions or tell them
    // anything.
    int32_t bonus =
        conditions.BonusFor(IsNormalAttack() ? HitProperty::CriticalDamage : HitProperty::CriticalDamageSkill);
    // With a CriticalDamageRate of 0.5 and a bonus of 200, 100 becomes 170.
    damage += Times(CriticalDamageRate + RateOf(bonus), damage);
  }
  float multiplier = Multiplier(target, conditions);
  damage = multiplier > 0 ? Times(multiplier, damage) : 0;
  // Comes on top of the critical bonus: a rate of 1500 turns 170 into 255.
  if (result.IsSuperCritical) damage = PerMille(SuperCriticalRate(), damage);

  result.Damage = CalculateDamage(target, _damageTypes, SoftenedForSupporter(target, damage));
  return result;
}

int64_t DamageParameter::PlainDamage(const IDamageTarget& target) const {
  int64_t attack = _attack;
  if (ReduceAttack > 0) attack -= Times(ReduceAttack, attack);
  // The fixed attack replaces the one that piercing has lowered, so that loss doesn't count
  // against this team. AttackRate and the splash rate still do.
  if (auto fixed = _extensionAttackByTeam.at(size_t(target.MyTeam()))) attack = *fixed;

  int64_t damage = Times(AttackRate, attack);
  if (IsSplashReduce && TargetForSplashReduce.get() != &target) damage = Times(SplashRate, damage);
  // Up to here the amount was thousandths: 50 against a maximum of 4000 HP gives 200.
  if (_damageCalculateType == DamageCalculateType::PercentHp) damage = PerMille(damage, target.Status()->MaxHp());
  return damage;
}

// In mode 0 one roll decides both: with chances of 300 and 100, a roll of 80 is super critical and
// one of 200 plain critical. In mode 1 only a critical hit rolls again for super. Any other mode
// gives no super criticals. Conditions raise the critical chance alone.
DamageResult DamageParameter::RollCritical(const ConditionJudge& conditions) const {
  constexpr int32_t oneRollForBoth = 0, superAmongCriticals = 1;
  int32_t roll = RollOfHit();
  int32_t bonus = conditions.BonusFor(IsNormalAttack() ? HitProperty::Critical : HitProperty::CriticalSkill);
  bool isCritical = Succeeds(Critical + bonus, roll), isSuper = false;

  int32_t mode = GlobalConfigMaster::GetInt(E_GlobalConfig::SuperCriticalCalMode);
  if (mode == oneRollForBoth) isSuper = Succeeds(SuperCritical, roll);
  if (mode == superAmongCriticals && isCritical) isSuper = Succeeds(SuperCritical, RollOfHit());
  return {.IsCritical = isCritical && !isSuper, .IsSuperCritical = isSuper};
}

// Bonuses add up instead of multiplying: 200 and 100 thousandths give 1.3. Those for a broken
// shield and against monsters need an enemy as target.
float DamageParameter::Multiplier(const IDamageTarget& target, const ConditionJudge& conditions) const {
  float multiplier = 1;
  if (const DataCharacterEnemy* enemy = target.EnemyData()) {
    if (target.IsShieldDown()) multiplier += RateOf(conditions.BonusFor(HitProperty::DamageUpByNoShield));
    if (_monsterDamageBonusList) {
      for (auto& bonus : _monsterDamageBonusList.Items()) {
        if (bonus && IsBonusAgainst(*bonus, *enemy)) multiplier += RateOf(bonus->SkillValue());
      }
    }
  }
  multiplier += RateOf(conditions.BonusFor(HitProperty::DamageUp));
  multiplier += RateOf(conditions.BonusFor(HitProperty::ElasedTimeDamageUp));

  if (target.IsFreeze()) {
    multiplier += RateOf(std::max(0, GlobalConfigMaster::GetInt(E_GlobalConfig::FreezeBonusDamageRate)));
    if (_damageTypes.Contains(E_DamageType::WeaponAttack)) {
      multiplier += RateOf(std::max(0, GlobalConfigMaster::GetInt(E_GlobalConfig::FreezeBonusDamageRateWeapon)));
    }
  }
  return multiplier;
}

int32_t DamageParameter::SuperCriticalRate() const {
  bool isOfSkills = !IsNormalAttack() && GlobalConfigMaster::GetInt(E_GlobalConfig::UnionSuperCritical) == 0;
  return GlobalConfigMaster::GetInt(isOfSkills ? E_GlobalConfig::SuperCrticalSkillDamage
                                               : E_GlobalConfig::SuperCrticalDamage);
}

int64_t DamageParameter::SoftenedForSupporter(const IDamageTarget& target, int64_t damage) const {
  const SupporterMaster* supporter = target.SupporterRow();
  if (!supporter) return damage;
  // Boss goes before ReinforceMon where an attack has both. A rate below 1 leaves the damage whole
  // rather than removing it.
  int32_t rate = _damageTypes.Contains(E_DamageType::Boss)           ? supporter->BossHitRate
                 : _damageTypes.Contains(E_DamageType::ReinforceMon) ? supporter->ReinforceHitRate
                                                                     : 0;
  return rate >= 1 ? PerMille(rate, damage) : damage;
}

int64_t DamageParameter::CalculateDamage(const IDamageTarget& target, const DamageTypeSet& damageTypes,
                                         int64_t damage) {
  const CharacterStatus& status = *target.Status();
  damage -= Times(status.DamageReduceRate(), damage);
  damage = std::max<int64_t>(0, damage - std::max(0, status.DamageReduceCut()));

  float limit = GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDamageReduce);
  float share = std::clamp(1 - std::min(limit, target.GetDamageReduce(damageTypes)), 0.0f, 1.0f);
  share += status.DamageIncreaseRate();
  // A share of 1 returns the whole number as it is, since a float can't hold large amounts
  // exactly.
  return AboutEqual(share, 1) ? damage : Times(std::max(0.0f, share), damage);
}
