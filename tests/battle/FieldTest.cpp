/*
 * Plays whole battles without a screen and checks that they can be repeated, give their memory
 * back, obey touch input and pay coins correctly. Each test builds a Field, plays simulated
 * seconds and reads the hero, the tally or the coins.
 */
#include "battle/Field.h"

#include "base/device/OptionSaveData.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/rules/BattleTally.h"
#include "engine/core/Memory.h"

namespace {
/// When the boss fell, and what the fight has brought.
auto FightFirstBoss(int32_t seed, int32_t stepsPerSecond) {
  Field field{{.boss = true, .sample = E_SamplePlayer::FirstWorld, .seed = seed, .stepsPerSecond = stepsPerSecond}};
  field.PlayUntil([&] { return field.IsComplete() || field.IsLost(); }, 600);
  EXPECT_TRUE(field.IsComplete());
  field.Play(10);
  EXPECT_FALSE(field->Tally().GetDropItems().empty());
  Vec3 place = field.Hero()->GetNode().Position();
  return std::tuple{field->MonsterKill(), field.Coins(), place.x, place.z};
}
}  // namespace

TEST(Field, TheSameSeedGivesTheSameBattle) {
  for (int32_t steps : {60, 12}) {
    // Results are compared only within one step rate. The tuple holds exact positions, so the
    // smallest deviation between two runs shows.
    auto first = FightFirstBoss(5, steps);
    EXPECT_EQ(FightFirstBoss(5, steps), first);
    EXPECT_NE(FightFirstBoss(6, steps), first);
  }
}

// The sanitizers keep a heap of their own, and look for leaks themselves.
TEST(Field, AHundredBattlesLeftInTheMiddleLeaveMemoryWhereTheFirstLeftIt) {
  Field field{{.sample = E_SamplePlayer::FirstWorld}};
  auto bytesAfterEachWorld = [&] {
    for (int32_t world = 1; world <= 10; ++world) {
      field.Open({.World = world, .Stage = 10, .Boss = true, .Overlay = true, .StepsPerSecond = 12});
      field.Hero()->Status()->SetNoDieMode();
      field.Play(30);
    }
    field.Close();
    field.Play(3);
    return Memory::Used();
  };
  // The first round is the baseline, as it also fills whatever is loaded once and kept. Ten rounds
  // of ten worlds make the hundred battles.
  const int64_t first = bytesAfterEachWorld();
  int64_t last = first;
  for (int32_t round = 1; round < 10; ++round) last = bytesAfterEachWorld();
  EXPECT_LT(last - first, 1'000'000);
}

TEST(Field, ADragSteersAndADoubleTapDashes) {
  Field field{{.waves = false, .prepare = [](SceneParam&) { OptionSaveData::Instance()->TouchMove = false; }}};
  Vec3 start = field.Hero()->GetNode().Position();
  field.Drag({1, 0}, 0.5);
  Vec3 way = field.Hero()->GetNode().Position() - start;
  EXPECT_GT(way.x, 1);
  EXPECT_NEAR(way.z, 0, 0.1);
  field.DoubleTap();
  EXPECT_TRUE(field.Hero()->IsDash());
}

TEST(Field, BonusCoinsArePaidOnceTheyAddUpToOne) {
  Field field{{.waves = false}};
  // Each call is worth 1.3 coins, so the sums are 1.3, 2.6, 3.9 and 5.2. Only whole coins are paid
  // and the rest is carried on.
  for (int64_t total : {1, 2, 3, 5}) {
    field->AddCoin(1, 0.3f);
    EXPECT_EQ(field.Coins(), total);
  }
}
