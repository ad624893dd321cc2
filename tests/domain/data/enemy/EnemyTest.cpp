/*
 * Checks how an enemy's stats come from its row, its level, a reinforcement and the world, and how
 * enemies are listed for summons and stages. The fixture sets up an ogre on a curve from level 1
 * to 99 and an elite reinforcement with round numbers. Level, reinforcement and world can be
 * changed after an enemy is made, so many tests change one and then read the stats again, on the
 * enemy itself or on a clone.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/enemy/DataEnemySummon.h"
#include "domain/data/enemy/StageMasterExtension.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/stage/EnemySummonMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {
struct Enemy : testing::Test {
  Player player;
  Ref<EnemyMaster> ogre = AddRow<EnemyMaster>("Ogre");
  Ref<EnemyReinforceMaster> elite = New<EnemyReinforceMaster>();

  Enemy() {
    for (auto exponent : {"EnemyPow", "EnemyPowHp", "EnemyPowAttack"}) SetConfig(exponent, 1.5);
    SetConfig("EnemyPowMaxLevel", 99);
    ogre->Scale = 1.5f;
    ogre->Attack1 = "Club";
    ogre->HpMin = 1000, ogre->HpMax = 99'000;
    ogre->AttackMin = 100, ogre->AttackMax = 900;
    ogre->AttackSpeedMin = 50, ogre->AttackSpeedMax = 90;
    ogre->MoveSpeedMin = 200, ogre->MoveSpeedMax = 300;
    ogre->KnockbackResist = 10;
    // This is the ogre's Attack1 with "_Giant" added, there for the giants that look up a skill of
    // their own.
    AddRow<MissileScriptMaster>()->Key = "Club_Giant";
    AddRow<EnemySpecialSkillMaster>("Rage");
    elite->Scale = 1;
    // These are thousandths on top of the base: hit points double, attack gains half, and speed
    // gains a tenth.
    elite->Hp = 1000, elite->Attack = 500, elite->MoveSpeed = 100;
    elite->AddKnockbackResist = 300;
    elite->SpecialSkill1 = "Rage";
  }

  Ref<DataCharacterEnemy> At(int32_t level) { return New<DataCharacterEnemy>(ogre, level); }
};

TEST_F(Enemy, StatsFollowTheCurveAndOnlySpeedsStopAtItsEnd) {
  struct Row {
    int32_t level, hp, attack, attackSpeed, moveSpeed;
  };
  // Level 50 is halfway, and 0.5 to the power of 1.5 is about 0.354, so hit points are 1000 +
  // 98,000 * 0.354, or 35,648. At 150 the same curve runs on for hit points and attack, while both
  // speeds stay at their maximum.
  for (auto row : {Row{1, 1000, 100, 50, 200},
                   {50, 35'648, 383, 64, 235},
                   {99, 99'000, 900, 90, 300},
                   {150, 184'724, 1600, 90, 300}}) {
    SCOPED_TRACE(row.level);
    auto enemy = At(row.level);
    EXPECT_EQ(enemy->Hp(), row.hp);
    EXPECT_EQ(enemy->Atk(), row.attack);
    EXPECT_EQ(enemy->AtkSpeed(), row.attackSpeed);
    EXPECT_EQ(enemy->MoveSpeed(), row.moveSpeed);
  }
}

TEST_F(Enemy, AReinforcementCountsOnceHoweverOftenTheLevelIsSet) {
  elite->AddLevel = 5;
  auto enemy = At(30);
  enemy->Reinforce(elite);
  EXPECT_EQ(enemy->Hp(), 2 * At(35)->Hp());

  // The five added levels are counted from the level given, 94 + 5 = 99, and not from the one
  // reached before. Adding to the current stats instead would make each call raise them further.
  for (int firing = 0; firing < 3; ++firing) enemy->ApplyLevel(94);
  EXPECT_EQ(enemy->Level(), 99);
  EXPECT_EQ(enemy->Hp(), 198'000);
  EXPECT_EQ(enemy->RemainHp(), 198'000);
  EXPECT_EQ(enemy->Atk(), 1350);
  EXPECT_EQ(enemy->MoveSpeed(), 330);
  EXPECT_EQ(enemy->KnockbackResist(), 310);
  EXPECT_EQ(enemy->SpecialSkills().Count(), 1);

  // A plain clone keeps the level reached, 99, but drops the doubling and the skill. A reinforced
  // clone adds the five levels to that level once more and stands at 104.
  auto plain = enemy->Clone(false);
  EXPECT_EQ(plain->Hp(), 99'000);
  EXPECT_FALSE(plain->IsReinforce());
  EXPECT_TRUE(plain->SpecialSkills().empty());
  EXPECT_EQ(enemy->Clone(true)->Level(), 104);
}

TEST_F(Enemy, AReinforcementDoublesHitPointsBeyond32Bits) {
  // At level 1 only HpMin counts, so the smaller HpMax does not matter.
  ogre->HpMin = int64_t(1) << 34;
  auto enemy = At(1);
  enemy->Reinforce(elite);
  EXPECT_EQ(enemy->Hp(), int64_t(1) << 35);
}

TEST_F(Enemy, ReinforcementsTintAndMakeGiants) {
  struct Row {
    float scale;
    const char* colorType;
    bool isGiant;
    std::optional<Color> color;
  };
  // The reinforcement's own scale decides: 2 makes a giant, while 1.99 does not, although the ogre
  // then stands at 1.5 * 1.99, almost 3. A color that cannot be read leaves the enemy without a
  // tint.
  for (auto row : {Row{2, "#00FF00", true, Color{0, 1, 0, 1}},
                   {1.99f, "Red", false, Color{1, 0, 0, 1}},
                   {1, "Pink", false, {}},
                   {1, "#nothing", false, {}},
                   {1, "", false, {}}}) {
    SCOPED_TRACE(row.colorType);
    elite->Scale = row.scale;
    elite->ColorType = row.colorType;
    auto enemy = At(1);
    enemy->Reinforce(elite);
    EXPECT_EQ(enemy->Scale(), 1.5f * row.scale);
    EXPECT_EQ(enemy->IsGiant(), row.isGiant);
    EXPECT_EQ(bool(enemy->SkillForGiant()), row.isGiant);
    EXPECT_EQ(enemy->IsReinforceColor() ? std::optional(enemy->ReinforceColor()) : std::nullopt, row.color);
  }
}

TEST_F(Enemy, TheWorldScalesAllButFixedHitPoints) {
  auto enemy = At(1);
  // Zero and negative factors are ignored. Otherwise they are thousandths: 1500 turns 1000 hit
  // points into 1500, and 800 turns 100 attack into 80.
  enemy->SetWorldStatus(0, -5);
  EXPECT_EQ(std::pair(enemy->Hp(), enemy->Atk()), std::pair(1000L, 100L));
  enemy->SetWorldStatus(1500, 800);
  EXPECT_EQ(std::pair(enemy->Clone(false)->Hp(), enemy->Clone(false)->Atk()), std::pair(1500L, 80L));

  // From here on neither reinforcement, level nor cloning may touch the hit points, total or
  // remaining.
  enemy->SetCustomHp(5000, 1200);
  enemy->Reinforce(elite);
  enemy->ApplyLevel(80);
  for (auto each : {enemy, enemy->Clone(true)}) {
    EXPECT_EQ(std::pair(each->Hp(), each->RemainHp()), std::pair(5000L, 1200L));
  }
  enemy->SetRemainHp(0);
  // Setting the remainder to zero leaves one hit point.
  EXPECT_EQ(enemy->RemainHp(), 1);
}

TEST_F(Enemy, SummonsFollowItsLevelEvenWhereTheySummonItAgain) {
  ogre->SummonKey = "Kin";
  auto kin = AddRow<EnemySummonMaster>("Kin");
  // The ogre summons ogres, which have summons themselves. These can only be made when asked for,
  // or building the first would never end.
  kin->Monster1 = kin->Monster10 = "Ogre";
  kin->Monster2 = "Nobody";

  auto enemy = At(7);
  auto summoned = enemy->Summon()->Enemies();
  ASSERT_EQ(summoned.Count(), 2);
  EXPECT_EQ(summoned[0]->Summon()->Enemies()[0]->Level(), 7);
  enemy->ApplyLevel(99);
  // The list was fetched before the level changed, so the summoned enemies themselves must be
  // updated, not just the next list.
  EXPECT_EQ(summoned[1]->Hp(), 99'000);
}

TEST_F(Enemy, ColumnsKeepTheirPlaces) {
  auto stage = New<StageBattleMaster>();
  stage->Monster2 = stage->Monster10 = "Ogre";
  stage->Monster7 = "Nobody";
  std::vector<int32_t> columns;
  for (auto& enemy : StageMasterExtension::GetEnemyDatas(stage, 3)) {
    columns.push_back(enemy ? enemy->IndexForBattle() : 0);
  }
  // Unknown and empty columns stay as gaps here, while the summons above leave them out. The index
  // is the column's number, counted from 1.
  EXPECT_EQ(columns, (std::vector{0, 2, 0, 0, 0, 0, 0, 0, 0, 10}));
}

TEST_F(Enemy, ASeedDecidesTheReinforcements) {
  for (int32_t weight : {1, 0, 3}) {
    auto row = AddRow<EnemyReinforceMaster>();
    row->Key = "Mixed";
    row->ProbWeight = weight;
  }
  DataEnemyReinforce mine("Mixed", 77), theirs("Mixed", 77);
  std::map<int32_t, int32_t> picksByWeight;
  for (int i = 0; i < 1000; ++i) {
    auto pick = mine.Pick();
    // Both were made with the same key and seed, so they must agree at each step and not just in
    // their totals.
    ASSERT_EQ(pick, theirs.Pick());
    ++picksByWeight[pick->ProbWeight];
  }
  EXPECT_EQ(picksByWeight[0], 0);
  // A weight of 3 out of 1 + 0 + 3 means three quarters of 1000 picks.
  EXPECT_NEAR(picksByWeight[3], 750, 50);
  EXPECT_FALSE(DataEnemyReinforce("Unknown", 1).Pick());
}
}  // namespace
