/*
 * Follows the hard difficulty from the question after an ascension to its end by choice, by defeat
 * or by the next ascension, and checks what an ascension saves. The tests start late in the game,
 * ascend, and let DismissUntil carry them through the boss rush until the question shows.
 * LastDifficulty tells what is chosen, with 0 for normal and 1 for hard. Several tests shorten the
 * rush or weaken the enemies through SetConfig, which has to happen before Ascend.
 */
#include "BattleGame.h"
#include "domain/TestRows.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/net/Network.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "tools/driver/Starts.h"
#include "ui/main/PanelManager.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"

namespace {
int32_t Stage(const BattleGame& game) { return game.Battle().DataWorld()->CurrentStage(); }

bool TitleTellsOfHard(BattleGame& game) {
  auto& world = *game.Battle().DataWorld();
  return game.Shows(Localize::GetWithArgs(E_Localize::SurvivorWorldTextFormatWithDifficulty, world.World(),
                                          world.StageIndex(), Localize::Get("WorldDifficulty_1")));
}

/// The answer leaves the player what the night has paid.
void ClaimTheNightAndChooseHard(BattleGame& game) {
  game.Tap("claim");
  game.DismissUntil([&] { return game.Shows("hard"); });
  // Read once the question is up. From here until the answer the count has to stand still, so 20 s
  // of fighting behind the question must add nothing, and the answer must take nothing.
  const int64_t coins = game.User().Coin();
  EXPECT_GT(coins, 0);
  game.Wait(20);  // the idle stage goes on behind the question
  game.Tap("hard");
  game.Tap("yes");
  EXPECT_EQ(game.User().Coin(), coins);
}
}  // namespace

TEST(HardDifficulty, IsOfferedUntilTheAnswerAlsoWhereTheGameIsClosedDuringTheRush) {
  BattleGame game(Starts::LateBattle);
  game.Ascend();
  game.DismissUntil([] { return BattleManager::IsExist() && BattleGame::Battle().IsBossRushMode(); }, 60);
  const int32_t first = Stage(game);
  game.User().AddCoin(1000);  // such as another device or a coupon has paid meanwhile
  // Saved on the device alone, so the restart has to find the 1000 coins there.
  game.Battle().SaveRepositoryWithoutServer();
  game.CloseAndRestart(TimeSpan::FromHours(8));
  game.WaitUntil([&] { return game.Battle().IsBossRushMode(); }, 20, "the same rush");
  // Eight hours have passed, yet the rush goes on at the stage where it was closed.
  EXPECT_EQ(Stage(game), first);
  game.DismissUntil([&] { return game.Shows("claim"); }, 300);
  EXPECT_FALSE(game.Battle().IsBossRushMode());
  EXPECT_GE(Stage(game), first);
  EXPECT_GE(game.User().Coin(), 1000);
  ClaimTheNightAndChooseHard(game);
  game.Restart();
  EXPECT_EQ(game.User().LastDifficulty(), 1);
  game.Wait(5);
  // Once answered, the question must not return, even after a kill.
  EXPECT_FALSE(game.Shows("hard"));
}

TEST(Ascending, SavesWhatComesWhileTheRewardsShow) {
  BattleGame game(Starts::LateBattle);
  const int32_t ascensions = game.User().AscendCount();
  game.Ascend();
  // The rising count shows that the ascension itself is done; the coins that follow are therefore
  // not part of it and need a save of their own.
  game.WaitUntil([&] { return game.User().AscendCount() > ascensions; });
  game.Wait(1);
  game.User().AddCoin(1000);
  game.DismissUntil([] { return BattleManager::IsExist() && BattleGame::Battle().IsBossRushMode(); }, 60);
  // Read from the device's store and not from memory, since memory would hold the coins even if
  // nothing had been saved.
  EXPECT_GE(RepositoryStoreLocal::Load()->UserData->Coin, 1000);
}

TEST(HardDifficulty, IsAskedForOnceHoweverOftenTheHeroFallsMeanwhile) {
  BattleGame game(Starts::LateBattle);
  SetConfig("AscendBossTime", 10);
  game.Ascend();
  game.DismissUntil([&] { return game.Shows("hard"); }, 300);
  int32_t starts = 0;
  // Counts the battles that begin while the question stands open. The subscription is bound to the
  // UI and lasts as long as the link is kept.
  Link count = game.Battle().OnGameStart().Subscribe(&game.Ui(), [&] { ++starts; });
  for (int32_t falls = 0; falls < 2; ++falls) {
    // Ten times the full health, so that no armour is likely to let the hero survive the blow.
    game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
    game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 10, "the fall");
    game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 10, "the next waves");
    game.Wait(2);
  }
  // Two falls have started the waves anew, and neither may have put a second question over the
  // first.
  EXPECT_EQ(Scenes::FindAll<WorldDifficultySelectPopup>().size(), 1u);
  game.Ui().ShowScreenSaver(0);
  game.Wait(1);
  EXPECT_TRUE(game.Shows(Localize::Get("NoCoinsBeforeDifficulty")));
  game.Ui().HideScreenSaver();
  game.Tap("hard");
  game.Tap("yes");
  game.Wait(2);
  EXPECT_FALSE(game.Shows("hard"));
  EXPECT_EQ(game.User().LastDifficulty(), 1);
  EXPECT_EQ(starts, 2) << "one for the waves after each fall";
}

TEST(HardDifficulty, CostsTheCoinsOfTheRushButNoneThatCameOtherwiseMeanwhile) {
  BattleGame game(Starts::LateBattle);
  SetConfig("AscendBossTime", 10);
  game.Ascend();
  game.DismissUntil([] { return BattleManager::IsExist() && BattleGame::Battle().IsBossRushMode(); }, 60);
  game.Wait(3);
  // Two kinds of coins: these 1000 come through the battle and belong to the rush, the single one
  // below goes straight to the player.
  game.Battle().AddCoin(1000, 0);
  game.User().AddCoin(1);  // such as a gift pays
  game.Leave(TimeSpan::FromHours(8));
  game.DismissUntil([&] { return game.Shows("claim"); }, 300);
  EXPECT_FALSE(game.Battle().IsBossRushMode());
  // Exactly 1: the 1000 of the rush are gone, the one that came otherwise is left, and the night
  // isn't claimed yet.
  EXPECT_EQ(game.User().Coin(), 1);
  ClaimTheNightAndChooseHard(game);
}

TEST(HardDifficulty, IsChosenAfterAnAscensionAndEndsByChoiceOrDefeat) {
  BattleGame game(Starts::LateBattle);
  // To enemies that this hero beats on hard too.
  SetConfig("AscendBackStageRate", 0.2);
  SetConfig("AscendJumpStage", 5);
  SetConfig("AscendBossTime", 30);  // or the rush would leave no two stages to play
  for (auto key : {"EnemyPowHp", "EnemyPowAttack"}) SetConfig(key, 1);
  game.Ascend();
  game.DismissUntil([&] { return game.Shows("hard"); }, 300);
  game.Tap("hard");
  game.Tap("yes");
  EXPECT_EQ(game.User().LastDifficulty(), 1);

  const int32_t first = Stage(game), record = game.User().BestRecordStageTotal();
  // Two stages in a row, so that the second one also shows that a victory keeps the difficulty and
  // leads one stage on.
  for (int32_t stage : {first, first + 1}) {
    game.GoToBoss();
    EXPECT_EQ(game.Battle().DataWorld()->Difficulty(), 1);
    EXPECT_TRUE(TitleTellsOfHard(game));
    game.Ui().ShowScreenSaver(0);
    const WorldStage place = DataWorld::GetStageToWorld(stage);
    EXPECT_TRUE(game.Shows(Format("Fighting the boss of stage {0}-{1} (Hard)", place.World, place.StageIndex)));
    game.Ui().HideScreenSaver();
    game.Hero()->Status()->SetNoDieMode();
    game.DismissUntilIdle();
    // The victory goes into the record of difficulty 1; the overall record is checked after the
    // loop and must not have moved.
    EXPECT_EQ(game.User().GetBestStageByDifficulty(1), stage);
    EXPECT_EQ(Stage(game), stage + 1);
  }
  EXPECT_EQ(game.User().BestRecordStageTotal(), record);

  const int64_t coins = game.User().Coin();
  game.CloseAndRestart(TimeSpan::FromHours(2));
  game.WaitUntil([&] { return game.Shows("claim"); }, 20, "what the time away has brought");
  EXPECT_FALSE(game.Shows("coinCount"));
  game.Tap("claim");
  EXPECT_EQ(game.User().LastDifficulty(), 1);
  // The gain stays below the worth of a single coin, so the two hours have paid none. Equality
  // would be too strict, as the claim may be followed by play.
  EXPECT_LT(game.User().Coin(), coins + game.Battle().DataWorld()->BaseCoin());

  // The button may already be there beneath a story or a reward, where a tap wouldn't reach it.
  game.DismissUntil([&] {
    auto& panels = *game.Ui().Panel();
    return game.Shows("easier") && !panels.IsStoryShow() && !panels.IsShowRewardPanel();
  });
  game.Tap("easier");
  game.Tap("yes");
  EXPECT_FALSE(game.Shows("easier"));
  game.GoToBoss();
  EXPECT_EQ(game.Battle().DataWorld()->Difficulty(), 0);
  game.DismissUntilIdle();

  game.User().SetDifficulty(1);
  game.GoToBoss();
  game.WaitUntil([&] { return game.Shows("clockNote"); }, 10, "word that its time runs faster");
  // Read while the hard stage still stands, because the defeat sets the difficulty back to 0
  // before its message is compared.
  const std::string hard = game.Battle().DataWorld()->WorldName();
  // Far beyond the time of a fight, so the clock ends it as a defeat.
  game.Battle().SetPlayTime(10'000);
  const std::string word =
      Format("{0}\n{1}\n{2}", hard, Localize::Get("BattleTimeUp"), Localize::Get(E_Localize::GameOverToDifficultyZero));
  game.DismissUntil([&] { return game.Shows(word); });
  EXPECT_EQ(game.User().LastDifficulty(), 0);
}

TEST(HardDifficulty, EndsWithADefeatAlsoWhereTheGameIsKilledBeforeItsResult) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.User().SetDifficulty(1);
  game.GoToBoss();
  game.Battle().SetPlayTime(10'000);
  // Stops between the defeat and its result, the moment in which a kill could save the hard
  // difficulty.
  game.WaitUntil([] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, 10, "the defeat");
  game.Restart();
  EXPECT_EQ(game.User().LastDifficulty(), 0);
  // The difficulty is already back at 0, but the player hasn't read why, so the next start still
  // has to tell it.
  game.DismissUntil([&] { return game.Shows(Localize::Get(E_Localize::GameOverToDifficultyZero)); });
}

TEST(HardDifficulty, EndsWithAnAscensionAndWithoutWordOfADefeat) {
  BattleGame game(Starts::LateBattle);
  SetConfig("AscendBossTime", 10);
  game.User().SetDifficulty(1);
  game.Ascend();
  // DismissUntil asks this condition anew in each frame, so the message is looked for during the
  // whole way to the question and not only at its end.
  game.DismissUntil(
      [&] {
        EXPECT_FALSE(game.Shows(Localize::Get(E_Localize::GameOverToDifficultyZero)));
        return game.Shows("hard");
      },
      300);
}

TEST(Ascending, IsNotUndoneByABossThatWasCalledOnASlowLineBefore) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntil([&] { return !game.Ui().Panel()->IsStoryShow() && game.Shows("ascend"); });
  game.Wait(2);
  Network::SetSignal(Network::Signal::Silent);
  // By code and on a silent line, so that the call for the boss stays unanswered while the player
  // goes on to ascend.
  game.Ui().StageProgress()->InvokeBossButton();
  game.Wait(0.2);
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();  // lets the player tap again
  game.Wait(0.5);
  for (const char* button : {"ok", "ascend", "ascend", "yes"}) {
    game.TapAndGo(button);
    game.Wait(0.8);
    Starts::SkipStory(game);
  }
  auto stage = [&] { return std::pair(game.User().LastWorld(), game.User().LastStageIndex()); };
  const auto start = stage();
  // Guards the comparison below: without an ascension the stage would also stay the same.
  ASSERT_LT(start.first, 10) << "nobody has ascended";
  Network::SetSignal(Network::Signal::Good);
  game.Wait(5);
  // The line has been back for 5 s, time for the late call to go through. It must not move the
  // player away from where the ascension has led.
  EXPECT_EQ(stage(), start);
  game.TakeErrors();
}
