#include "tools/testplayer/Diary.h"

#include "app/flow/BattleGame.h"
#include "domain/TestRows.h"
#include "tools/driver/Starts.h"

TEST(Diary, OnHardAStageIsReachedByAVictoryOnly) {
  BattleGame game(Starts::LateBattle);
  for (auto key : {"EnemyPowHp", "EnemyPowAttack"}) SetConfig(key, 1);  // so that this hero beats them on hard too
  auto diary = New<Diary>();
  auto best = [&] {
    diary->Look();
    return diary->Read().Stages.back().Number;
  };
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
