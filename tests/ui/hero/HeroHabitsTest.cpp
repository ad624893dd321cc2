/*
 * Lets the automatic player run a prepared game and checks the habits named in the test from the
 * models it leaves behind. The test first stocks a second hero, a pet, points and items, then
 * plays in phases, each ending when its goal is reached or its rounds run out. The phases build on
 * each other: the growth checks come after the first ascension, and the last phases need it too.
 */
#include "base/App.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/hero/HeroGame.h"

TEST(HeroHabits, TheTestPlayerGrowsTrainsTakesAPetAlongAndAscendsWhenItIsStuck) {
  constexpr int32_t points = 7, growItem = 30, otherHero = 21, pet = 2;
  AscensionGame game;
  auto stores = App::Repository();
  auto heroes = New<UserCharacterUseCase>();
  auto second = New<UserCharacterEntity>(*stores->Character()->Get(game.Model()->Uid()));
  second->HeroId = otherHero;
  // The copy starts without growth, so a level above 0 later can only have been bought during
  // play.
  second->GrowLevel = 0;
  heroes->AddCharacter(second);
  New<UserPetUseCase>()->Add(pet, 500);
  game.User()->AddPetSlot();
  game.User()->AddAscendPoint(300);
  game.SetHeld(points, 100'000);
  game.SetHeld(growItem, 100'000);
  const int32_t growLevel = game.Model()->GrowLevel();
  game.Battle().SaveRepositoryWithoutServer();  // the player may go to another fight first

  TestPlayer player(game);
  bool hasSeenTheRush = false;
  auto playUntil = [&](auto isReached) {
    auto look = [&] { hasSeenTheRush |= BattleManager::IsExist() && game.Battle().IsBossRushMode(); };
    // The goal is asked before each round, so one that already holds costs no play.
    for (int32_t rounds = 0; rounds < 200 && !isReached(); ++rounds) player.Play(5, look);
    return isReached();
  };
  ASSERT_TRUE(playUntil([&] { return game.Model()->PetIds().Contains(pet); }));
  ASSERT_TRUE(playUntil([&] {
    player.TriesAtTheBoss = 4;
    return game.User()->AscendCount() == 1;
  }));
  EXPECT_GT(game.Model()->GrowLevel(), growLevel);
  EXPECT_GT(heroes->GetModelByHeroId(otherHero)->GrowLevel(), 0);
  for (auto& line : New<UserVarkelUpgradeUseCase>()->GetAll()) EXPECT_GT(line->Level(), 0) << line->Id();
  auto upgrades = New<UserAscendUpgradeUseCase>();
  EXPECT_GT(upgrades->GetModel(1)->Level(), 0);
  for (auto& status : upgrades->GetAllStatus()) EXPECT_GT(status->Level(), 0) << status->Id();

  // The flag is never cleared, so a rush seen in an earlier phase counts as well.
  ASSERT_TRUE(playUntil([&] { return hasSeenTheRush; }));
  EXPECT_TRUE(playUntil([&] { return player.IsHome(); }));
  EXPECT_EQ(game.User()->AscendCount(), 1);
}
