/*
 * Checks how damage is booked while a battle runs: the sum that a boss has lost, and the wounds of
 * the hero under the name of whoever caused them. The tests let blows and time effects act on the
 * field and play on until their damage shows. The booked numbers are then held against the health
 * before and after.
 */
#include "battle/rules/BattleTally.h"

#include <gtest/gtest.h>

#include "battle/Field.h"
#include "battle/character/Sparring.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileShooter.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/session/SceneParam.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/stage/WorldMaster.h"

TEST(BattleTally, TheUndyingBossPaysForAllThatItLosesAlsoToFire) {
  Field field{{.prepare = [](SceneParam& param) {
    param.InitializeSpecialAsync(WorldMaster::By<&WorldMaster::WorldType>("NoDieBoss").First()).Forget();
  }}};
  int64_t score = 0;
  // The event carries the running sum, so the callback replaces the score instead of adding to it.
  Subscription counting = field->Tally().OnBossDamage().Subscribe([&](int64_t sum) { score = sum; });
  Handle<GoCharacterEnemy> boss;
  field.PlayUntil([&] {
    for (auto& enemy : field->EnemyManager()->Characters()) boss = dynamic_cast<GoCharacterEnemy*>(enemy.get());
    return boss && boss->IsBoss();
  });
  auto burn = New<DataTimeEffect>(TimeEffectMaster::Get("Burn"), 1, nullptr, 0);
  burn->SetParent(100, E_Team::Player);
  boss->ApplyTimeEffect(burn);
  field.Play(5);
  EXPECT_GT(score, 0);
  // Equality holds only if the ticks of the fire are booked as well as the direct blows.
  EXPECT_EQ(score, boss->Status()->MaxHp() - boss->CurrentHp());
}

TEST(BattleTally, WhoHasHurtTheHeroIsCountedAlsoWhereTheBlowStillBurns) {
  Field field{{.waves = false}};
  field.Hero()->StopLogic();
  auto goblin = field.Spawn("Goblin", field.Hero()->Position() + Forward);
  // A reference to the live map, while the copy taken in each round below keeps the earlier
  // numbers for comparison.
  const auto& wounds = field->Tally().Wounds();
  field.PlayUntil([&] { return wounds.contains(goblin->Data()->Name()); });
  // The goblin strikes no more, so what its entry gains later comes from the effect that names it
  // as shooter.
  goblin->StopLogic();
  for (const char* kind : {"Burn", "TimeBomb"}) {
    const auto before = wounds;
    TestBlow trap(1);
    trap.Param->Executor = &*trap.Place;
    EXPECT_GT(trap.Hit(field.Hero()), 0);
    auto effect = New<DataTimeEffect>(TimeEffectMaster::Get(kind), 1, nullptr, 0);
    effect->SetParent(100, E_Team::Enemy);
    effect->SetShooter(goblin->MissileShooter());
    field.Hero()->ApplyTimeEffect(effect);
    // Read after the trap's blow, so the loss waited for next is the effect's.
    const int64_t health = field.Hero()->CurrentHp();
    field.PlayUntil([&] { return field.Hero()->CurrentHp() < health; });
    EXPECT_GT(wounds.at(goblin->Data()->Name()), before.at(goblin->Data()->Name())) << kind;
    // The trap of the second round is booked under the same name as the first, so the size stays 2
    // in both rounds.
    EXPECT_EQ(wounds.size(), 2) << "the goblin's and the trap's";
  }
}

TEST(BattleTally, ItNamesWhoHasHurtTheHeroAlsoByWhatABombLeaves) {
  for (const char* key : {"Goblin", "GoblinBomber", "Croaker"}) {
    Field field({.waves = false});
    field.Hero()->StopLogic();
    auto monster = field.Spawn(key, field.Hero()->Position() + Vec3(0, 0, 3));
    const int64_t health = field.Hero()->CurrentHp();
    field.PlayUntil([&] { return field.Hero()->CurrentHp() < health; }, 30);
    const auto wound = field->Tally().Wounds().find(monster->Data()->Name());
    ASSERT_NE(wound, field->Tally().Wounds().end()) << key;
    EXPECT_EQ(wound->second, health - field.Hero()->CurrentHp());
  }
}
