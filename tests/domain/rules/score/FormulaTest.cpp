/*
 * Checks combat power and league score against sums that can be followed by hand. The fixture sets
 * the config weights on which the sums rest, and HeroRows supplies a hero with round stats; the
 * tests add abilities and skills to that hero and compare the result term by term. The league test
 * sends one table of cases through two scoring rules, between which a config value and the present
 * week decide.
 */
#include "domain/rules/score/Formula.h"

#include <gmock/gmock.h>

#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/HeroRows.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/ISkillPower.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/mode/PvpDifficultyMaster.h"

namespace {
struct Scores : testing::Test, Player, HeroRows {
  Scores() {
    for (auto [weight, value] : {std::pair{"BattleRateStatusAtk", 1.0},
                                 {"BattleRateStatusAtkSkill", 1.5},
                                 {"BattleRateStatusHp", 1.0},
                                 {"BattleRateStatusRecoverHp", 5.0},
                                 {"BattleRateStatusMana", 0.1},
                                 {"BattleRateStatusResult", 0.5},
                                 {"BattleRateSkill", 1.0},
                                 {"BattleRateSkillGrade", 0.01},
                                 {"BattleRateSkillAwake", 0.015},
                                 {"PVP_TIME_MIN", 10},
                                 {"PVP_TIME_MAX", 60},
                                 {"PVP_BONUS_MAX_RATE", 0.2},
                                 {"PVP_BONUS_BATTLE_RATE", 0.4},
                                 {"PVP_BONUS_BATTLE_RATE_CHECK_MAX", 999'999},
                                 {"PVP_BONUS_KILL", 0.3},
                                 {"PVP_BONUS_KILL_NEW", 2},
                                 {"PvpKillRateMax", 2}}) {
      SetConfig(weight, value);
    }
  }
  // The power source is set globally and would otherwise outlive the test that set it.
  ~Scores() override { ISkillPower::Set(nullptr); }

  Formula formula;
};

// The fixed 438 makes the share of the passive skill easy to find in the sum; the 4000 of the
// active one doesn't come from here.
struct FlatSkillPower : ISkillPower {
  int64_t GetBattleRate(const Ref<DataHeroSkill>&, const Ref<DataCharacterHero>&) override { return 438; }
};
}  // namespace

TEST_F(Scores, CombatPowerAddsStatsSkillsAndTheBonusOfCards) {
  // Attack 1,000, skill attack 1,500, HP 1,000, mana 62.5 rounded to even; half of that.
  auto hero = HeroRows::Hero();
  EXPECT_EQ(formula.GetBattleRate(hero), 1781);

  // The values are thousandths: 0.2 × 0.5 × 1000 attack adds 100 for critical hits, and 0.1 × 1000
  // HP adds 100 for evasion. Recovery adds 40 × 5.0 = 200.
  hero->UpdateLabAbility(Abilities({Status("Critical", "Default", 200), Status("CriticalDamage", "Default", 500),
                                    Status("Evasion", "Default", 100), Status("HpRecoveryPure", "Default", 40)}));
  EXPECT_EQ(formula.GetBattleRate(hero), (3562 + 100 + 100 + 200) / 2);

  AddRows(&HeroActiveSkillMaster::id, R"([{"id": 9001, "SkillValue": 12000, "Mana": 10, "Cooltime": 3}])");
  // Format fills in {0} and {1}, so the braces that belong to the JSON are doubled.
  AddRows(&MainSkillMaster::pId,
          Format(R"([
    {{"pId": 9001, "Key": 901, "Grade": 3, "SkillSlot": "ActiveSkill", "EquipSkill": {0}}},
    {{"pId": 9002, "Key": 902, "Grade": 1, "SkillSlot": "Attack", "EquipSkill": {1}}}])",
                 HeroSkill("ActiveSkillAdd", 0, R"("SkillId": "9001")"), HeroSkill("Thorns", 1)));
  ISkillPower::Set(New<FlatSkillPower>());
  auto active = New<DataMainSkill>(901, 1, 2), passive = New<DataMainSkill>(902, 1, 0);
  hero->UpdateMainAbility({active, passive}, {});
  // 12,000 thousandths of 1000 attack are 12,000 per cast; with one cast in 3 seconds that is
  // 4000.
  EXPECT_EQ(formula.GetBattleRate(active, hero), 4000);
  EXPECT_EQ(formula.GetBattleRate(passive, hero), 438);
  // The mana pays half of a minute's casts; grade and awakenings add 5 %.
  EXPECT_EQ(formula.GetBattleRate(hero), (3962 + 2000 + 438 + 320) / 2);

  // Several heroes score their mean, here 5141 / 2 = 2570 in whole numbers. An empty list gives 0
  // and must not lead to a division by its size.
  EXPECT_EQ(formula.GetBattleRate(List{hero, HeroRows::Hero()}), (3360 + 1781) / 2);
  EXPECT_EQ(formula.GetBattleRate(List<Ref<DataCharacterHero>>()), 0);
}

TEST_F(Scores, CombatPowerKeepsPaceWithHeroesOfBillions) {
  auto hero = HeroRows::Hero();
  hero->UpdateLabAbility(Abilities({Status("AttackPure", "Default", 1'000'000'000), Status("Critical", "Default", 1000),
                                    Status("CriticalDamage", "Default", 10'000)}));
  // The bound is (1 + 10) × 1,000,000,000 / 2, more than 32 bits can hold.
  EXPECT_GT(formula.GetBattleRate(hero), 5'500'000'000);  // half of the attack and of ten times that in critical hits
}

TEST_F(Scores, TheLeagueScoreFollowsTheRuleOfTheWeek) {
  AddRows(&PvpDifficultyMaster::Id, R"([{"Id": 90, "score": 100, "lose_score": 20}])");
  int32_t week = ProjectUtil::GetWeekOfYear(App::Ntp()->UtcNow());
  struct Case {
    int32_t newFrom;
    bool isWin;
    int32_t myKills, theirKills;
    PvpScore score;
  };
  // 1000 and the present week select one rule, 0 and a week still to come the other. Under the
  // first the last number is the plain sum: 100 + 100 + 60 = 260. Under the second the third
  // number still shows 60 % of the base, but the total takes in 40 %: 100 + 15 + 40 = 155, and for
  // a defeat 20 + 3 + 8 = 31.
  for (auto [newFrom, isWin, myKills, theirKills, score] : {Case{1000, true, 5, 5, {100, 100, 60, 260}},
                                                            {1000, false, 5, 5, {20, 40, 12, 72}},
                                                            {1000, false, 1, 3, {20, 20, 12, 52}},
                                                            {week, true, 0, 0, {100, 100, 60, 260}},
                                                            {week + 1, true, 3, 2, {100, 15, 60, 155}},
                                                            {0, true, 3, 0, {100, 30, 60, 170}},
                                                            {0, true, 0, 0, {100, 0, 60, 140}},
                                                            {0, false, 3, 4, {20, 3, 12, 31}}}) {
    SetConfig("LeagueScoreNew", float(newFrom));
    EXPECT_EQ(formula.CaculatePvpScore(isWin, 90, myKills, theirKills, 2'000'000, 500'000), score)
        << newFrom << ": " << myKills << " to " << theirKills;
  }
  // A winner gains by being quick: (60 - 20) / (60 - 10) × 0.2 = 0.16. A loser gains by holding
  // out, and 90, though past the maximum of 60, brings no more than the full 0.2.
  EXPECT_FLOAT_EQ(formula.GetPVP_TimeBonus(20, true), 0.16f);
  EXPECT_FLOAT_EQ(formula.GetPVP_TimeBonus(90, false), 0.2f);
}
