/*
 * Checks the number that DamageParameter::ResultDamage gives for an attack of 1000, so that a
 * factor can be read straight off the result. Scarecrow plays the target: its public fields set
 * team, states and reductions, and it records which conditions it is told about. The tests take
 * modifiers one by one, replay the critical rolls with a second generator of the same seed, probe
 * bonus conditions at their limits, and look at what Copy carries over.
 */
#include <gmock/gmock.h>

#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "engine/scene/Node.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"

namespace {
using When = ConditionPropertyUp::E_Condition;
using Raises = ConditionPropertyUp::E_Property;

/// An undead monster of 20,000 HP that stands 3 from the hero, in whatever state a test needs.
struct Scarecrow : Object, IDamageTarget {
  Ref<DataCharacterEnemy> data;
  Ref<CharacterStatus> status = New<CharacterStatus>();
  Ref<SupporterMaster> supporter;
  E_Team team = E_Team::Enemy;
  float reduction = 0;
  bool isFrozen = false, isShieldDown = false;
  std::string heard;

  Scarecrow() {
    // Equal minimum and maximum leave no room for a random HP, which the percentage and HP
    // conditions below rely on.
    auto row = New<EnemyMaster>();
    row->HpMin = row->HpMax = 20'000;
    row->MonType1 = "Undead";
    data = New<DataCharacterEnemy>(row, 1);
    status->Init(data, this);
  }
  E_Team MyTeam() const override { return team; }
  const Ref<CharacterStatus>& Status() const override { return status; }
  // The height of 4 tells two ways of measuring apart: 3 from the origin along the ground, 5 in a
  // straight line.
  Vec3 Position() const override { return {3, 4, 0}; }
  float GetDamageReduce(const DamageTypeSet&) const override { return reduction; }
  bool IsFreeze() const override { return isFrozen; }
  bool IsStun() const override { return false; }
  bool IsCCState() const override { return isFrozen; }
  bool IsExistDotDamage(E_DotDamageType type) const override { return type == E_DotDamageType::Poison; }
  bool CanOverlapAttack(const Node&) const override { return true; }
  std::optional<Vec3> ControlHeroPosition() const override { return Vec3(0); }
  // Writes the verdict as a sign and the bonus by its value, such as "+2" or "-5", so one string
  // shows who was told and in which order.
  void OnConditionJudged(const ConditionPropertyUp& condition, bool holds) override {
    heard += (holds ? "+" : "-") + std::to_string(condition.PropertyUpValue);
  }
  const DataCharacterEnemy* EnemyData() const override { return data.get(); }
  bool IsShieldDown() const override { return isShieldDown; }
  const SupporterMaster* SupporterRow() const override { return supporter.get(); }
};

Ref<DamageParameter> Thousand() { return New<DamageParameter>(E_DamageType::Missile, 1000, nullptr); }
// Rates are in thousandths: the default of 500 turns 1000 damage into 1500.
Ref<ConditionPropertyUp> Bonus(When when, int32_t value, Raises raises = Raises::DamageUp, int32_t up = 500) {
  return New<ConditionPropertyUp>(when, value, raises, up);
}

TEST(DamageFormula, EachModifierTakesItsShare) {
  Player player;
  SetConfig("SuperCrticalSkillDamage", 2000);
  struct Case {
    const char* name;
    int64_t damage;
    // A plain function pointer, so the lambdas in the table can't capture anything and must work
    // on their two arguments.
    void (*prepare)(DamageParameter& attack, Scarecrow& target);
  };
  // Some results show how factors combine. "critical" is 1000 × (1 + 1.5), and "super" is three
  // times that. "least piercing" loses 200 although only 0.1 was asked for. "both limits" leaves
  // 90 although a reduction of 2 would take more than everything. "tender" adds its shares, 1 +
  // 0.5 - 0.2, where multiplying 1.5 by 0.8 would give 1200. "huge" needs 64 bits from end to end.
  const Case cases[] = {
      {"critical", 2500, [](auto& a, auto&) { a.UpdateStatus(1000, 1000, 1.5f, 0); }},
      {"super", 7500, [](auto& a, auto&) { a.UpdateStatus(1000, 0, 1.5f, 1000); }},
      {"super skill", 2000,
       [](auto& a, auto&) { a.SuperCritical = 1000, a.SetHeroAttackType(E_HeroAttackType::Dash); }},
      {"least piercing", 800, [](auto& a, auto&) { a.SetReduceAttack(0.1f); }},
      {"spent", 0, [](auto& a, auto&) { a.UpdateAttack(1LL << 40), a.SetReduceAttack(1); }},
      {"fixed", 77, [](auto& a, auto&) { a.SetReduceAttack(0.5f), a.SetExtensionAttackByTeam(E_Team::Enemy, 77); }},
      {"fixed for others", 1000, [](auto& a, auto&) { a.SetExtensionAttackByTeam(E_Team::Player, 77); }},
      {"main target", 1000, [](auto& a, auto& t) { a.SetSplashSetting(&t, 0.3f); }},
      {"bystander", 300, [](auto& a, auto&) { a.SetSplashSetting(nullptr, 0.3f); }},
      {"frozen", 1000, [](auto&, auto& t) { t.isFrozen = true; }},
      {"frozen, weapon", 1150,
       [](auto& a, auto& t) { t.isFrozen = true, a.AddDamageType(E_DamageType::WeaponAttack); }},
      {"both limits", 90, [](auto&, auto& t) { t.status->ApplyDamageReduce(2), t.reduction = 0.9f; }},
      {"huge", 1LL << 39, [](auto& a, auto& t) { a.UpdateAttack(1LL << 40), t.status->ApplyDamageReduce(0.5f); }},
      {"tender", 1300, [](auto&, auto& t) { t.status->ApplyDamageIncrease(0.5f), t.reduction = 0.2f; }},
      {"never heals", 0, [](auto&, auto& t) { t.status->ApplyDamageIncrease(-2); }},
      {"boss before champion", 200,
       [](auto& a, auto& t) {
         t.supporter = New<SupporterMaster>();
         t.supporter->BossHitRate = 200, t.supporter->ReinforceHitRate = 500;
         // With both kinds present the boss rate decides, 1000 × 200 / 1000, although the champion
         // kind was added first.
         a.AddDamageType(E_DamageType::ReinforceMon), a.AddDamageType(E_DamageType::Boss);
       }},
      {"monster kinds", 1200,
       [](auto& a, auto&) {
         auto against = [](const char* grade, const char* type) {
           auto row = New<MonsterDamageBonusMaster>();
           row->MonsterGrade = grade, row->MonsterType1 = type, row->SkillValue = 100;
           return New<DataMonsterDamageBonus>(row, 1, 0, 1, "");
         };
         // The first two match this undead target of normal grade and add 100 thousandths each,
         // giving 1200. The boss and plant rows don't match, and a null entry is passed over.
         a.SetMonsterDamageBonus({against("All", "Undead"), against("Normal", "All"), against("Boss", "All"), nullptr,
                                  against("All", "Plant")});
       }},
  };
  for (auto& [name, damage, prepare] : cases) {
    auto attack = Thousand();
    auto target = New<Scarecrow>();
    prepare(*attack, *target);
    // The second hit must equal the first: working out a result may not alter the attack or the
    // target.
    for (int hit = 0; hit < 2; ++hit) EXPECT_EQ(attack->ResultDamage(*target).Damage, damage) << name;
  }
  // In this mode the 50 is thousandths of the target's HP: 20,000 × 50 / 1000 = 1000.
  DamageParameter share(E_DamageType::Trap, 50, nullptr, 1, DamageParameter::DamageCalculateType::PercentHp);
  EXPECT_EQ(share.ResultDamage(*New<Scarecrow>()).Damage, 1000);
}

TEST(DamageFormula, CriticalsFollowTheRollsOfTheirMode) {
  Player player;
  auto target = New<Scarecrow>();
  auto attack = Thousand();
  // A critical chance of 600 and a super critical chance of 200, both in thousandths.
  attack->UpdateStatus(1000, 600, 1, 200);
  for (int32_t mode : {0, 1, 2}) {
    SetConfig("SuperCriticalCalMode", mode);
    Random::Shared().Reset(mode);
    // Follows the formula's generator draw by draw. One draw more or less in the formula would put
    // the later hits out of step.
    Random same(mode);
    for (int hit = 0; hit < 5000; ++hit) {
      int32_t roll = same.Range(0, 1001);
      // Mode 0 uses one roll for both: up to 200 is super, 201 to 600 a plain critical. Mode 1
      // rolls again, but only after a critical, and the short circuit of && keeps the second draw
      // from happening otherwise. Mode 2 gives no super criticals.
      bool isSuper = mode == 0 ? roll <= 200 : mode == 1 && roll <= 600 && same.Range(0, 1001) <= 200;
      auto result = attack->ResultDamage(*target);
      ASSERT_EQ(result.IsSuperCritical, isSuper) << mode;
      ASSERT_EQ(result.IsCritical, roll <= 600 && !isSuper) << mode;
    }
  }
  // A roll of 0 would pass a bare "roll <= 0", so a chance of zero needs its own check. 10,000
  // hits are enough to meet that roll.
  attack->Critical = attack->SuperCritical = 0;
  for (int hit = 0; hit < 10'000; ++hit) ASSERT_EQ(attack->ResultDamage(*target).Damage, 1000);
}

TEST(DamageFormula, BonusesCountUnderTheirConditions) {
  Player player;
  auto target = New<Scarecrow>();
  // 5000 of 20,000 HP is 250 thousandths, the value at which both HP conditions are tried below.
  target->status->SetHp(5000);
  auto attack = Thousand();
  attack->AddDamageType(E_DamageType::DotDamage_Fire);
  attack->ElapsedTimeForMissile = 1;
  auto damageWith = [&](Ref<ConditionPropertyUp> bonus) {
    attack->SetConditionPropertyUp({bonus});
    return attack->ResultDamage(*target).Damage;
  };
  using enum When;
  // Limits belong to the range: at 250 both TargetHpUnder and TargetHpOver hold, and one step
  // further neither does. Distances are in hundredths, so the 3 along the ground counts as 300.
  // Prob is tried only at its ends, where the roll can't change the outcome.
  for (auto [when, value, holds] : {std::tuple{TargetHpUnder, 250, true},
                                    {TargetHpUnder, 249, false},
                                    {TargetHpOver, 250, true},
                                    {TargetHpOver, 251, false},
                                    {DistanceUnder, 300, true},
                                    {DistanceOver, 301, false},
                                    {CCDotDamageFire, 0, true},
                                    {CCDotDamagePoison, 0, false},
                                    {CCHasDotPoison, 0, true},
                                    {CCHasDotFire, 0, false},
                                    {CCState, 0, false},
                                    {OverlapAttack, 0, false},
                                    {Champion, 0, false},
                                    {Prob, 0, true},
                                    {Prob, 1001, false}}) {
    EXPECT_EQ(damageWith(Bonus(when, value)), holds ? 1500 : 1000) << int(when) << " " << value;
  }
  // The bonus grows with flight time and is full after the given milliseconds: 1 second of 2000
  // gives half of 500, hence 1250. With 500 the time is long past, yet the bonus stops at its full
  // 500.
  EXPECT_EQ(damageWith(Bonus(Always, 2000, Raises::ElasedTimeDamageUp)), 1250);
  EXPECT_EQ(damageWith(Bonus(Always, 500, Raises::ElasedTimeDamageUp)), 1500);
  EXPECT_EQ(damageWith(Bonus(Always, 0, Raises::DamageUpByNoShield)), 1000);
  target->isShieldDown = true;
  EXPECT_EQ(damageWith(Bonus(Always, 0, Raises::DamageUpByNoShield)), 1500);

  target->team = E_Team::Player;  // is measured from its attacker, heights included
  // Without an Executor there is nothing to measure from, so even a limit of 9999 isn't met.
  EXPECT_EQ(damageWith(Bonus(DistanceUnder, 9999)), 1000);
  // The new node stands at the origin, so the distance is the root of 3² + 4², which is 5 or 500
  // hundredths, just over 499.
  attack->Executor = Node::Create("Archer");
  EXPECT_EQ(damageWith(Bonus(DistanceOver, 499)), 1500);
}

TEST(DamageFormula, OnlyConditionsThatWereAskedHearOfItAndThoseThatHeldFirst) {
  Player player;
  auto target = New<Scarecrow>();
  List<Ref<ConditionPropertyUp>> bonuses{
      Bonus(When::CCStun, 0, Raises::DamageUp, 1), Bonus(When::Always, 0, Raises::DamageUp, 2),
      Bonus(When::Always, 0, Raises::CriticalDamage, 3), Bonus(When::Always, 0, Raises::CriticalSkill, 4),
      Bonus(When::CCStun, 0, Raises::Critical, 5)};
  for (auto& bonus : bonuses) bonus->OnAfterSuccessed = bonus->OnFailedSuccessed = [](GoCharacterBase&) {};
  auto attack = Thousand();
  attack->SetConditionPropertyUp(bonuses);
  // Of the bonuses only the one worth 2 is both for damage and fulfilled: 1000 × 1.002.
  EXPECT_EQ(attack->ResultDamage(*target).Damage, 1002);
  // The critical chance is asked about first, so 5 fails before damage is looked at. Among the
  // damage bonuses 2 is told before 1, against their order in the list. 3 and 4 hold but stay
  // unheard, because this hit isn't critical.
  EXPECT_EQ(target->heard, "-5+2-1");
}

TEST(DamageFormula, ACopyKeepsTheKindsButNotWhatAMissileSetsForItself) {
  Player player;
  using enum E_DamageType;
  auto attack = Thousand();
  attack->AttackRate = 0.8f;
  attack->AddDamageType(WeaponAttack);
  attack->SetHeroAttackType(E_HeroAttackType::Normal, E_ActiveSkillCategory::Other, E_WeaponType::Hammer);
  attack->SetConditionPropertyUp({Bonus(When::Always, 0)});
  attack->SetReduceAttack(0.5f);

  auto copy = attack->Copy(0.5f);
  auto types = copy->DamageTypes().Items();
  // The order counts here: WeaponAttack comes last although it was added before the two kinds that
  // SetHeroAttackType brings.
  EXPECT_THAT(std::vector(types.begin(), types.end()),
              testing::ElementsAre(Missile, AttackNormal, WeaponHammer, WeaponAttack));
  EXPECT_TRUE(copy->IsHeroWeaponMelee());
  // 1000 × 0.8 × 0.5: the copy's rate multiplies the one already there. Keeping the bonus would
  // give 600, keeping the reduction 200.
  EXPECT_EQ(copy->ResultDamage(*New<Scarecrow>()).Damage, 400);
}
}  // namespace
