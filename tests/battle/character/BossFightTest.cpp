/*
 * Plays fights against a boss in simulated seconds and checks what its health bar shows while
 * damage, guard and rage run their course. The fixture spawns one boss with its logic stopped. A
 * test then deals damage, moves time on with Play and reads the named parts below the bar's node.
 * The checks at 12 and 12.5 seconds frame the moment when a beaten boss may fall, so the lengths
 * of the Play calls belong together and can't be changed one by one.
 */
#include "battle/character/Sparring.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "master/text/Localize.h"

namespace {
/// A boss who does nothing but guard itself, and later rage.
struct BossFight : Sparring {
  BossFight() : Sparring(true) {
    Boss->StopLogic();
    Hero()->Status()->SetNoDieMode();
  }

  Handle<Node> Part(const char* name) const { return Boss->HpBar()->GetNode().Find(name); }
  // std::stod throws when the text doesn't start with a number, so this can't be called while the
  // bar shows GuardText.
  double ShownHealth() const { return std::stod(Part("hp")->Get<Text>()->GetText()); }
  /// How full the top layer of the gauge is.
  double ShownLayer() const { return Part("fore")->Get<Slider>()->Value(); }

  // Spawn can be called here because the Sparring base is built before the members, and Boss is
  // set before the constructor's body uses it.
  Handle<GoCharacterEnemy> Boss = Spawn("GoblinBrute", {0, 0, 4});
};
}  // namespace

TEST(BossFight, HoweverStrongTheHeroItsGaugeSinksEvenlyUntilItCanFall) {
  constexpr double look = 0.25, secondsToSink = 4.3, layers = 10;
  BossFight fight;
  TestBlow blow(10 * fight.Boss->Status()->MaxHp());
  fight.Play(8);
  blow.Hit(fight.Boss);
  fight.Play(look);
  int32_t looks = 0;
  for (double shown = fight.ShownLayer();; ++looks) {
    fight.Play(look);
    if (fight.Boss->IsDie()) break;
    EXPECT_EQ(fight.Part("hp")->Get<Text>()->GetText(), Localize::Get("GuardText"));
    // The top layer refills whenever one is used up, so a value that rose means one wrap: from 0.3
    // to 0.72 the loss is 0.3 + 1 - 0.72 = 0.58. That matches the expected 10 * 0.25 / 4.3, and
    // being below 1 it can't hide a second wrap between two looks.
    const double now = fight.ShownLayer(), lost = shown >= now ? shown - now : shown + 1 - now;
    EXPECT_NEAR(lost, layers * look / secondsToSink, 0.05);
    shown = now;
  }
  EXPECT_NEAR(looks * look, 4, 0.5);
}

TEST(BossFight, EachBossThatIsBeatenFallsAsSoonAsItMayAndNeverStandsThereWithOneHitPoint) {
  BossFight fight;
  std::vector<Handle<GoCharacterEnemy>> bosses;
  for (auto& row : EnemyMaster::GetList()) {
    if (row->SpecialSkill1.ends_with("Guard") || row->SpecialSkill2.ends_with("Guard"))
      bosses.push_back(fight.Spawn(row->Key, {0, 0, 4}));
  }
  // Without a minimum, a filter that matches no rows would let the loops below pass without
  // checking a boss.
  ASSERT_GT(bosses.size(), 20);
  for (auto& boss : bosses) {
    boss->StopLogic();
    boss->Status()->Damaged(10 * boss->Status()->MaxHp());
  }
  for (int32_t frame = 0; frame < 12 * 60; ++frame) {
    fight.Play(1.0f / 60);
    for (auto& boss : bosses) {
      if (boss->IsDie()) continue;
      ASSERT_NE(boss->HpBar()->GetNode().Find("hp")->Get<Text>()->GetText(), "1") << boss->Data()->Name();
    }
  }
  fight.Play(0.5);
  for (auto& boss : bosses) EXPECT_TRUE(boss->IsDie()) << boss->Data()->Name();
}

TEST(BossFight, TheHeroOutlivesABossThatIsBeatenAndFallsWhenItsGuardEnds) {
  for (const bool isBeaten : {true, false}) {
    BossFight fight;
    fight.Hero()->Status()->ApplyEndurance(-1);
    fight.Play(5);
    const int64_t health = fight.Boss->Status()->MaxHp();
    // One hit point decides the case: full damage beats the boss, while health - 1 leaves it
    // alive, and only then may the hero die.
    fight.Boss->Status()->Damaged(isBeaten ? health : health - 1);
    for (int32_t blow = 0; blow < 2; ++blow) TestBlow(10 * fight.Hero()->Status()->MaxHp()).Hit(fight.Hero());
    EXPECT_EQ(fight.Hero()->IsDie(), !isBeaten);
    fight.Boss->StopLogic();
    fight.Play(8);
    EXPECT_EQ(fight.Boss->IsDie(), isBeaten);
  }
}

TEST(BossFight, NothingHealsABossThatIsBeaten) {
  BossFight fight;
  fight.Boss->Status()->Damaged(fight.Boss->Status()->MaxHp());
  // The heal comes at 11 seconds, within the guard. The bar must still show the guard at 12 and
  // the boss must be dead at 12.5, so the heal neither saves it nor moves its end.
  fight.Play(11);
  fight.Boss->HealByRate(0.5f);
  fight.Play(1);
  EXPECT_EQ(fight.Part("hp")->Get<Text>()->GetText(), Localize::Get("GuardText"));
  fight.Play(0.5);
  EXPECT_TRUE(fight.Boss->IsDie());
}

TEST(BossFight, TheGaugeOfABossThatComesBackWoundedShowsItsWounds) {
  BossFight fight;
  auto wounded = New<DataCharacterEnemy>(EnemyMaster::Get("Ogre"), 1);
  wounded->SetRemainHp(wounded->Hp() / 2);
  auto boss = fight.Run(fight->EnemyManager()->CreateEnemy(wounded, {0, 0, 6}));
  fight.Play(1);
  EXPECT_EQ(boss->HpBar()->GetNode().Find("hp")->Get<Text>()->GetText(), std::to_string(wounded->RemainHp()));
}

TEST(BossFight, WhatAWeakHeroTakesShowsWithinAMoment) {
  BossFight fight;
  fight.Play(7.5);
  const auto full = double(fight.Boss->Status()->MaxHp());
  // The bar is compared with the damage that Hit reports, as this need not equal the tenth of the
  // health that was asked for.
  const int64_t lost = TestBlow(ToInt64(0.1 * full)).Hit(fight.Boss);
  EXPECT_GT(lost, 0);
  fight.Play(0.3);
  EXPECT_EQ(fight.ShownHealth(), full - double(lost));
}

TEST(BossFight, ItsRageIsCalledOutFiveSecondsBefore) {
  BossFight fight;
  const int64_t attack = fight.Boss->Status()->Atk();
  // The extra half second keeps the checks away from the changes of the countdown: 5 is read at
  // 23.5 seconds, 1 at 27.5 and the rage itself at 28.5.
  fight.Play(22.5);
  EXPECT_TRUE(fight.Part("rage")->IsActive());
  EXPECT_FALSE(fight.Part("rageCall")->IsActive());
  for (int32_t second = 5; second > 0; --second) {
    fight.Play(1);
    EXPECT_EQ(fight.Part("rageWords")->Get<Text>()->GetText(), Format(Localize::Get("BossRageFormat"), second));
    EXPECT_EQ(fight.Boss->Status()->Atk(), attack);
  }
  fight.Play(1);
  EXPECT_EQ(fight.Part("rageWords")->Get<Text>()->GetText(), Localize::Get("BossRage"));
  EXPECT_GT(fight.Boss->Status()->Atk(), attack);
  EXPECT_TRUE(fight.Boss->IsRaging());
}
