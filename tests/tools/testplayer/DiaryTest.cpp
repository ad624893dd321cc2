/*
 * Plays stretches of real battles and checks what a Diary has noted of them. Most checks call Look
 * first, so that Read reflects the present state. The boss tests share a fixture whose reference
 * into the diary's bosses lets them watch the list as it changes.
 */
#include "tools/testplayer/Diary.h"

#include "app/flow/BattleGame.h"
#include "battle/missions/MissionField.h"
#include "domain/TestRows.h"
#include "master/mission/MissionMaster.h"
#include "tools/driver/Starts.h"

TEST(Diary, OnHardAStageIsReachedByAVictoryOnly) {
  BattleGame game(Starts::LateBattle);
  for (auto key : {"EnemyPowHp", "EnemyPowAttack"}) SetConfig(key, 1);  // so that this hero beats them on hard too
  auto diary = New<Diary>();
  // Needs at least one stage in the diary, since back() on an empty list is undefined.
  auto best = [&] {
    diary->Look();
    return diary->Read().Stages.back().Number;
  };
  // Taken once, before both rounds. The defeat has to come first: a victory raises the best stage,
  // and the comparison would then be true for a defeat too.
  const int32_t before = best();

  for (bool wins : {false, true}) {
    game.User().SetDifficulty(1);
    game.GoToBoss();
    diary->Look();
    wins ? game.Hero()->Status()->SetNoDieMode() : game.Battle().SetPlayTime(10'000);
    game.DismissUntilIdle();
    EXPECT_EQ(best() > before, wins);
  }
}

/// A newcomer's first boss, in a fight that the hero can't lose.
class DiaryOfABoss : public testing::Test {
protected:
  DiaryOfABoss() {
    diary->Look();
    game.PassTutorial();
    game.GoToBoss();
    game.Hero()->Status()->SetNoDieMode();
  }

  BattleGame game{Starts::NewBattle};
  Ref<Diary> diary = New<Diary>();
  // Stands after diary because members are set up in the order of their declaration, and it stays
  // current only while Read refers to the same object.
  const std::vector<Journey::Boss>& bosses = diary->Read().Bosses;
};

TEST_F(DiaryOfABoss, TellsWhichAttacksOfItsTreeItHasComeTo) {
  auto attacks = [&](bool seen) {
    diary->Look();
    // Gives 0 until a boss is listed, so the waits can call it before the boss has come.
    return bosses.empty() ? 0
                          : std::ranges::count(bosses[0].Attacks, seen, &std::pair<const std::string, bool>::second);
  };
  game.WaitUntil([&] { return attacks(false) > 0; });  // the boss has come, and not yet attacked
  // Nothing has been seen yet, so the unseen ones are the whole tree; later both counts must still
  // add up to it.
  const auto all = attacks(false);
  EXPECT_EQ(attacks(true), 0);
  game.WaitUntil([&] { return attacks(true) > 1; });
  EXPECT_EQ(attacks(true) + attacks(false), all);
}

TEST_F(DiaryOfABoss, TellsHowMuchHealthItHasLeftTheHero) {
  game.WaitUntil([&] {
    diary->Look();
    return !bosses.empty();
  });
  game.Hero()->Status()->SetHp(game.Hero()->Status()->MaxHp() / 4);
  // No Look is called in this wait. A quarter of the full health lies well under the 0.5 that ends
  // it.
  game.WaitUntil([&] { return bosses[0].LeastHealth < 0.5; });
  EXPECT_GT(bosses[0].LeastHealth, 0);
}

TEST(Diary, SeesThatAQuestAsksForWhatWasDoneThoughTheMissionsHaveForgotten) {
  MissionField field;
  ReplaceRows<MissionMaster>(
      &MissionMaster::MissionId,
      R"([{"MissionId":1,"Category":"Quest","index":1,"MissionType":"MonsterKill","TargetValue":1},
          {"MissionId":2,"Category":"Quest","index":2,"MissionType":"VarkelUpgrade","TargetValue":2}])");
  field.BeginMissions();
  auto diary = New<Diary>();
  diary->Look();
  // Both upgrades happen while the first quest is still the current one; the second quest, which
  // asks for two, comes up only after that.
  for (int32_t training : {1, 2}) field->SendVarkelUpgrade(training);
  field.KillSlime();
  field.Run(field.Missions().CompleteAsync(field.Missions().CurrentQuest()->Model()));
  diary->Look();
  ASSERT_EQ(diary->Read().Quests.size(), 2u);
  EXPECT_FALSE(diary->Read().Quests[0].IsOld);
  EXPECT_TRUE(diary->Read().Quests[1].IsOld);
}
