#include "battle/Field.h"

#include "base/device/OptionSaveData.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/rules/BattleTally.h"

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
    auto first = FightFirstBoss(5, steps);
    EXPECT_EQ(FightFirstBoss(5, steps), first);
    EXPECT_NE(FightFirstBoss(6, steps), first);
  }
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
  for (int64_t total : {1, 2, 3, 5}) {
    field->AddCoin(1, 0.3f);
    EXPECT_EQ(field.Coins(), total);
  }
}
