/*
 * Checks what a player keeps when play breaks off: by a kill, by closing the window, on the way to
 * the title, through time away, on a bad line or by going on on another device. A typical test
 * notes coins, gems, experience or points, brings the break about, starts again and compares.
 * Restart alone stands for a kill, PutAway before it for an orderly close, and TakeDevice changes
 * the device that the next start runs on. Network::SetSignal spoils the game's line as a whole,
 * FaultyLine only the requests that match a text.
 */
#include "../FaultyLine.h"
#include "../KillBeforeSave.h"
#include "BattleGame.h"
#include "Folder.h"
#include "app/battle/BattleStartUseCase.h"
#include "app/battle/OfflineRewardManager.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/start/Game.h"
#include "app/title/ScTitlePresenter.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/rules/BattleClock.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/TestRows.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/rules/reward/CouponUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/store/ReceiptCheck.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/fader/ScreenFader.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"
#include "platform/Platform.h"
#include "services/Client.h"
#include "services/Services.h"
#include "services/http/HttpServer.h"
#include "tools/driver/Screen.h"
#include "tools/playtest/Ledger.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/mission/PatrolRewardView.h"
#include "ui/modes/ModeGame.h"
#include "ui/reward/result/GameResultPanel.h"

TEST(Leaving, AfterAKillDuringTheBossThePlayerIsBackOnTheIdleStage) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Wait(3);
  // Three seconds into the fight there is a record of the broken battle. The restart must still
  // not lead back into the fight, but to the idle waves of stage 1, and without a question.
  EXPECT_TRUE(BattleBreakSaveData::IsExist());
  game.Restart();
  EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));
  EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 1);
  EXPECT_FALSE(App::Popup()->IsPopup());
}

/// Gems come only with the first clear, so they show whether it was paid, and how often.
TEST(Leaving, AClearIsKeptFromTheFallOfTheBossOnHoweverTheGameIsLeft) {
  // IsPaid says whether the gems are already counted when the moment comes, IsTold whether the
  // news of the unlocked shop has been shown by then and must not come again.
  struct Moment {
    const char* Name;
    std::function<bool()> HasCome;
    bool IsPaid, IsTold;
  };
  // In the order in which a victory runs. At the fall nothing is paid; once the rewards show the
  // gems are there, but the news is still due; when the scene is left both are done.
  const Moment moments[] = {
      {"the boss has fallen", [] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, false, false},
      {"the rewards show", BattleGame::IsUp<GameClearPanel>, true, false},
      {"the scene is left", [] { return BattleGame::Battle().Phase() == BattlePhase::Moving; }, true, true}};
  const std::pair<const char*, void (*)(BattleGame&)> ways[] = {
      {"killed", [](BattleGame& game) { game.Restart(); }},
      {"closed", [](BattleGame& game) { game.CloseAndRestart(); }},
      {"sent to the title", [](BattleGame& game) {
         IScenes::Current().ToTitle();
         game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
         // Gives the title time to settle before the tap.
         game.Wait(3);
         game.TapAndGo("start");
         Starts::WaitForBattle(game);
       }}};
  for (auto& [moment, hasCome, isPaid, isTold] : moments) {
    // Each pair of moment and way gets a new game, because the first clear can be paid only once
    // in a save.
    for (auto& [way, leave] : ways) {
      SCOPED_TRACE(Format("{0}, {1}", moment, way));
      BattleGame game(Starts::NewBattle);
      game.PassTutorial();
      game.GoToBoss();
      game.Hero()->Status()->SetNoDieMode();
      int32_t prize = 0;
      for (auto& reward : game.Battle().DataWorld()->FirstClearReward()->Rewards()) {
        if (reward->ItemType() == E_ItemType::Gem) prize += int32_t(reward->ItemValue());
      }
      // With a prize of 0 the paid and the unpaid case would look the same.
      ASSERT_GT(prize, 0);
      const int32_t gems = game.User().Gem();
      game.DismissUntil(hasCome, 180);
      // Checks the moment itself: it has to lie on the expected side of the payment, or the way
      // out would be tested at the wrong time.
      EXPECT_EQ(game.User().Gem(), gems + (isPaid ? prize : 0));
      const int64_t coins = game.User().Coin();
      const uint32_t experience = PlaySession::CurrentHero()->Exp();

      leave(game);
      EXPECT_TRUE(game.Battle().DataWorld()->IsParkingStage());
      EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 2);
      EXPECT_EQ(game.User().BestRecordStageTotal(), 1);
      // Equal and not at least, so neither a lost prize nor one paid twice passes. Coins and
      // experience are compared with "at least", since the idle waves may have added some.
      EXPECT_EQ(game.User().Gem(), gems + prize);
      EXPECT_GE(game.User().Coin(), coins);
      EXPECT_GE(PlaySession::CurrentHero()->Exp(), experience);
      game.Wait(1);
      // The news has to show exactly where it wasn't told before. NotEqual says so: untold means
      // shown, told means not shown.
      EXPECT_NE(game.Shows(Localize::Get("ContentsUnlockFormatShop")), isTold);
    }
  }
}

TEST(Leaving, AQuestThatIsClaimedDuringTheFanfareTakesNothingOfTheVictory) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil([] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, 180, "the end");
  const auto quest = game.Battle().Mission()->CurrentQuest()->Model();
  // Lifts the quest to its target, so that it can be claimed at this very moment.
  quest->Set(quest->Data()->TargetValue());
  game.Ui().QuestView()->GetNode().Get<Button>()->Click();  // by code: its card makes way there
  game.Wait(0.5);
  EXPECT_TRUE(quest->IsRewarded());
  // The quest has paid while the victory isn't in the record yet. The kill that follows must not
  // leave a save with the quest alone: afterwards the record is 1 and the stage 2.
  EXPECT_EQ(game.User().BestRecordStageTotal(), 0);
  game.Restart();
  EXPECT_EQ(game.User().BestRecordStageTotal(), 1);
  EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 2);
}

TEST(Leaving, AFightStandsStillBehindTheQuestionAndGoesOnWithANo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Hero()->Status()->SetNoDieMode();
  game.Wait(2);
  game.Back();
  game.Wait(1);
  float asked = game.Battle().PlayTime();
  game.Wait(3);
  // The play time has to stand exactly still. Three seconds of waiting would show a fight that
  // merely runs slower.
  EXPECT_EQ(game.Battle().PlayTime(), asked);
  game.Tap("no");
  game.Wait(2);
  // Two seconds have passed since the answer; asking for more than one leaves room for the window
  // to close.
  EXPECT_GT(game.Battle().PlayTime(), asked + 1);

  // The automatic battle doesn't wait for who has gone.
  SetConfig("ScreenSaverTime", 8);
  App::FlashMemory()->AutoBattle = true;
  game.Back();
  game.Wait(1);
  asked = game.Battle().PlayTime();
  game.Wait(3);
  EXPECT_EQ(game.Battle().PlayTime(), asked);
  game.Wait(3);
  // Counted from the tap on "no", the check above comes after about 2 + 1 + 3 = 6 s, below the 8
  // of the setting, and this one after 9 s, beyond it.
  EXPECT_GT(game.Battle().PlayTime(), asked);
}

TEST(Leaving, AFightStandsStillBehindWindowsThatOpenByThemselves) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Hero()->Status()->SetNoDieMode();
  // Each row has a name for the trace, the way the window opens, and the control that both proves
  // it is there and closes it.
  const std::tuple<const char*, std::function<void()>, const char*> windows[] = {
      {"the reward for the time away", [&] { game.Leave(TimeSpan::FromHours(1)); }, "claim"},
      {"word of a dead line", [] { PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget(); },
       "ok"}};
  for (auto& [name, open, answer] : windows) {
    SCOPED_TRACE(name);
    game.Wait(1);
    open();
    game.WaitUntil([&] { return game.Shows(answer); }, 10, name);
    game.Wait(1);
    const float covered = game.Battle().PlayTime();
    game.Wait(3);
    // As behind the player's own question, the clock of the fight must not move at all.
    EXPECT_EQ(game.Battle().PlayTime(), covered);
    game.Tap(answer);
    // Further windows may follow the answer, such as the rewards, so they are dismissed until the
    // fight has gone on for more than a second.
    game.DismissUntil([&] { return game.Battle().PlayTime() > covered + 1; }, 10);
    // The window must have interrupted the boss fight, not ended it.
    EXPECT_TRUE(game.IsOn(&DataWorld::IsBossStage));
  }
}

TEST(Leaving, AFightsMusicComesInAlsoBehindAWindow) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  // Opened right at the beginning of the fight, while the music is still on its way in.
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
  game.Wait(2);
  const auto& music = *App::Sound()->GetBgmAudioSources().at(0);
  EXPECT_EQ(music.Clip()->Name(), "Sound/Bgm/" + game.Battle().DataWorld()->Bgm());
  // Equal to the full volume, so the fade has not only begun behind the window but also come to
  // its end.
  EXPECT_EQ(music.Volume(), App::Sound()->GetBgmVolume());
}

TEST(Leaving, AFightBeginsOnceTheWindowHasGoneThatOpenedWhileItWasMade) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.DismissUntil([&] { return game.Ui().StageProgress()->IsBossReady() && !App::Popup()->IsPopup(); }, 600);
  game.Wait(1);
  game.Tap("boss");
  // The window has to open while the battle is still being prepared; later it would be the case of
  // a running fight that is covered.
  game.WaitUntil([] { return BattleManager::IsExist() && BattleGame::Battle().Phase() == BattlePhase::Preparing; });
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
  // Both at once: the battle counts as begun, and the window is still over it.
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage) && game.Shows("ok"); });
  game.Wait(1);
  const float covered = game.Battle().PlayTime();
  game.Wait(2);
  // The fight has reached its phase, but its clock waits until the window is answered.
  EXPECT_EQ(game.Battle().PlayTime(), covered);
  game.Tap("ok");
  game.Wait(2);
  EXPECT_GT(game.Battle().PlayTime(), covered + 1);
}

/// One that had been left open while the player was away may lead from a victory's fanfare into a dungeon.
TEST(Leaving, AVictoryCountsWhereThePlayerGoesOnToAnotherBattleDuringItsFanfare) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil([] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, 180, "the end");
  const auto isDungeon = [](auto& row) { return row->WorldType == "FarmingDungeon"; };
  // The entry is paid by hand, since the move below doesn't go through the dungeon's own menu.
  BattleEntry::PaidWithPoint(E_RecoveryType::FarmingDungeon);
  // The move starts during the fanfare, so the boss's battle is left before its rewards have been
  // shown.
  IScreenMoves::Current().MoveToSceneForSpecialWorld(WorldMaster::GetList().Find(isDungeon)->World).Forget();
  game.WaitUntil(
      [&] { return game.IsOn([](auto& world) { return world.WorldType() == E_WorldType::FarmingDungeon; }); });
  // The record already counts the victory while the dungeon is running, not only after the return.
  EXPECT_EQ(game.User().BestRecordStageTotal(), 1);
  EXPECT_FALSE(OpenClaim::Find(OpenClaim::BattleEntry).empty()) << "a kill would cost it";
  // Giving up ends the dungeon; the idle stage that follows has to be the one after the beaten
  // boss.
  IScreenMoves::Current().GiveUpAsync().Forget();
  game.DismissUntilIdle();
  EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 2);
}

TEST(Leaving, TheTitleIsReachedAlsoWhereTheNextBattleHasBegunBehindTheQuestion) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Back();
  // Kept only to be compared, never followed: the battle it points to is gone once the next one
  // has begun.
  const BattleManager* before = &game.Battle();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  // The question was opened over the former battle. It has to be still there, and its "yes" still
  // has to lead to the title, when another battle runs behind it.
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage) && &game.Battle() != before; });
  game.TapAndGo("yes");
  game.WaitUntil(game.IsUp<ScTitlePresenter>, 10, "the title");
}

TEST(Leaving, WhatIsBoughtUntilTheScreenIsCoveredIsKept) {
  BattleGame game(Starts::LateBattle);
  // Three moves that all end the present flow, but prepare different battles. Each is started from
  // the flow that the previous one has left behind.
  const std::pair<const char*, std::function<Task<>(SceneMoves&)>> ways[] = {
      {"the boss", [](SceneMoves& moves) { return moves.MoveToSceneForBossStage(0, false); }},
      {"the idle stage", [](SceneMoves& moves) { return moves.MoveToSceneForNormalStage(false, E_StartPanel::None); }},
      {"a dungeon", [](SceneMoves& moves) {
         const auto isDungeon = [](auto& row) { return row->WorldType == "FarmingDungeon"; };
         return moves.MoveToSceneForSpecialWorld(WorldMaster::GetList().Find(isDungeon)->World);
       }}};
  for (auto& [name, leave] : ways) {
    SCOPED_TRACE(name);
    // A handle becomes empty when its object goes, which is how the wait below notices that the
    // old flow has ended.
    const Handle<BattleFlow> before = BattleFlow::Current();
    const int32_t counted = ModeGame::Counted(E_Mission::UseGem), owned = game.User().FreeGem();
    // Not awaited, so that the spending below happens while the screen is still going dark.
    leave(before->Scenes()).Forget();
    const auto cover = App::ScreenFader()->GetNode().GetBelow<CanvasGroup>(true);
    int32_t gems = 0;
    // Spends one gem at each check until the cover is opaque. The last count is noted after each
    // payment, so it is the state at the moment the player can no longer tap.
    game.WaitUntil([&] {
      if (cover->Alpha() >= 1) return true;
      game.User().RemoveGem(1);
      gems = game.User().FreeGem();
      return false;
    });
    game.WaitUntil([&] { return !before && game.IsOn([](auto&) { return true; }); });
    EXPECT_EQ(RepositoryStoreLocal::Load()->UserData->FreeGem, gems);
    // What was spent has to appear in the mission's count too: from 50 gems down to 45, it rises
    // by 5.
    EXPECT_EQ(ModeGame::Counted(E_Mission::UseGem), counted + owned - gems);
  }
}

TEST(Leaving, WhatFallsUntilTheScreenIsCoveredCountsForMissions) {
  BattleGame game(Starts::LateBattle);
  game.WaitUntil([&] { return game.Battle().EnemyManager()->IsExistEnemy(); }, 20);
  const Handle<BattleFlow> before = BattleFlow::Current();
  // The move begins first, and the enemies fall while the screen is still going dark.
  before->Scenes().MoveToSceneForBossStage(0, false).Forget();
  const int32_t saved = ModeGame::Counted(E_Mission::MonsterKill);
  game.Wait(0.1);
  // The loop runs over a copy, because a felled enemy may leave the list of the field while it is
  // being walked.
  for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) game.Fell(*enemy);
  // Once the handle is empty the old flow is gone, and what it had counted has to be in the
  // missions.
  game.WaitUntil([&] { return !before; });
  EXPECT_GT(ModeGame::Counted(E_Mission::MonsterKill), saved);
}

TEST(Leaving, CoinsThatReachTheHeroAfterTheLastSaveDoNotCount) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // LeaveBattle makes the last save. Coins that arrive afterwards must not raise the player's
  // count, or the screen would show more than the device holds.
  IScenes::Current().LeaveBattle();
  game.Battle().AddCoin(1000, 0);
  EXPECT_EQ(game.User().Coin(), RepositoryStoreLocal::Load()->UserData->Coin);
}

/// Still on its way to the hero.
static void DropChest(BattleGame& game) {
  auto chest = New<UserTreasureEntity>();
  chest->ItemType = int32_t(E_ItemType::Item), chest->ItemId = 7, chest->ItemValue = 1;
  // Not awaited: the chest is meant to be in the air when the caller goes on.
  game.Battle().FieldDrop()->DropTreasureAsync(game.Hero()->Position(), chest).Forget();
  game.Wait(0.1);
}

TEST(Leaving, ClosingTheWindowKeepsExperienceAndCoinsOnTheIdleStageAndDuringTheBoss) {
  for (bool isBoss : {false, true}) {
    SCOPED_TRACE(isBoss);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    if (isBoss) game.GoToBoss();
    const uint32_t before = PlaySession::CurrentHero()->Exp();
    // Waits for experience that this battle has brought, so that there is something newer than the
    // state it began with.
    game.WaitUntil([&] { return PlaySession::CurrentHero()->Exp() > before; }, 30, "a fallen enemy");
    game.Battle().AddCoin(1000, 0);
    const uint32_t experience = PlaySession::CurrentHero()->Exp();
    const int64_t coins = game.User().Coin();
    const int32_t chests = App::Repository()->Treasure()->GetAll().Count();
    // The chest and the coins are dropped last, right before the close, and are still in the air
    // then.
    DropChest(game);
    constexpr int32_t flying = 20;
    for (int32_t i = 0; i < flying; ++i) game.Battle().FieldDrop()->DropCoin(game.Hero()->Position());
    game.CloseAndRestart();
    EXPECT_GE(PlaySession::CurrentHero()->Exp(), experience);
    // On the idle stage 20 flying coins bring at least 20. During the boss fight they are not
    // counted, and just what the player already had must be kept.
    EXPECT_GE(game.User().Coin(), coins + (isBoss ? 0 : flying));
    // The negated flag counts as a number: one more chest on the idle stage, none during the boss.
    EXPECT_EQ(App::Repository()->Treasure()->GetAll().Count(), chests + !isBoss);
  }
}

TEST(Leaving, AKillRightAfterAVictoryTakesNoCoinsOutOfTheAir) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.WaitUntil([&] { return game.Battle().EnemyManager()->IsExistEnemy(); }, 30, "the boss");
  constexpr int32_t flying = 20;
  // Dropped at some distance from the hero, so that they are still flying when the boss falls.
  for (int32_t i = 0; i < flying; ++i) game.Battle().FieldDrop()->DropCoin(game.Hero()->Position() + Forward * 8.0f);
  const int64_t coins = game.User().Coin();
  game.WaitUntil(
      [&] {
        // The phase is asked before the blows and in each frame, so the field is struck again
        // until the victory has really begun.
        if (game.Battle().Phase() >= BattlePhase::Ending) return true;
        for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) game.Fell(*enemy);
        return false;
      },
      60, "the victory");
  // Read from the device's store at the beginning of the end, as a kill would find it. With a base
  // coin of 3, the 20 coins would have to be in it with 60.
  EXPECT_GE(RepositoryStoreLocal::Load()->UserData->Coin, coins + flying * game.Battle().DataWorld()->BaseCoin());
  EXPECT_TRUE(game.Battle().FieldDrop()->IsExistFieldDrop()) << "they still fly";
  const int64_t paid = game.User().Coin();
  game.WaitUntil([&] { return !game.Battle().FieldDrop()->IsExistFieldDrop(); }, 10, "their arrival");
  // The coins were paid at the victory. When they reach the hero afterwards, the count must not
  // rise a second time.
  EXPECT_EQ(game.User().Coin(), paid) << "each counts once";
}

TEST(Leaving, TheHeroDoesNotWaitForEverUntilTheTimeAwayIsPaid) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.CloseAndRestart(TimeSpan::FromHours(8));
  game.Wait(60);
  // After a minute the battle still waits in its preparation, with the reward on the screen.
  EXPECT_EQ(game.Battle().Phase(), BattlePhase::Preparing);
  game.Wait(300);
  // Five minutes later the hero has begun without the player. The reward is still open, and its
  // claim still pays.
  EXPECT_GT(game.Battle().MonsterKill(), 0);
  const int64_t coins = game.User().Coin();
  game.Tap("claim");
  EXPECT_GT(game.User().Coin(), coins);
}

TEST(Leaving, TheTimeAwayIsPaidUpToItsCap) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // Minutes away and minutes that count: 4 are too few and bring no window, 60 count in full, and
  // 1200 are cut to 720.
  for (auto [minutes, counted] : {std::pair{4, 0}, {60, 60}, {20 * 60, 12 * 60}}) {
    game.CloseAndRestart(TimeSpan::FromMinutes(minutes));
    game.Wait(1);
    ASSERT_EQ(game.Shows("claim"), counted > 0) << minutes;
    if (counted == 0) continue;
    EXPECT_EQ(game.Battle().Phase(), BattlePhase::Preparing);
    // Five kills are reckoned for each minute, so an hour gives 300 and the capped 12 hours give
    // 3600.
    const int64_t before = game.User().Coin(), kills = counted * 5;
    // The factors are multiplied before the division, which comes last. For 300 kills, a base coin
    // of 1 and a coin drop of 1000, that is 300 * 1000 * 3 / 2000 = 450.
    const int64_t coins =
        kills * game.Battle().DataWorld()->BaseCoin() * game.Hero()->StatusHero()->CoinDrop() * 3 / 2000;
    game.TapAndGo("claim");
    game.WaitUntil([&] { return game.User().Coin() > before; }, 5);
    EXPECT_NEAR(game.User().Coin() - before, coins, coins * 0.01) << minutes;
    // The next round needs a running fight without a reward panel, or its absence would begin
    // behind the old window.
    game.DismissUntil(
        [&] { return game.Battle().Phase() == BattlePhase::Fighting && !game.Ui().Panel()->IsShowRewardPanel(); });
  }
}

TEST(Leaving, OnHardTheTimeAwayIsPaidWithoutCoins) {
  BattleGame game(Starts::LateBattle);
  game.User().SetDifficulty(1);
  game.CloseAndRestart(TimeSpan::FromMinutes(20));
  game.Wait(1);
  // On hard no coins are paid, and 20 minutes don't yet bring a chest. An empty reward must not
  // open a window.
  EXPECT_FALSE(game.Shows("claim")) << "no coins, and no chest yet";
  game.CloseAndRestart(TimeSpan::FromHours(1));
  game.Wait(1);
  // The 300 in the text are the kills of the hour: 60 minutes at five each.
  EXPECT_TRUE(game.Shows(Localize::GetWithArgs(E_Localize::OfflineRewardDescNoCoin, 300)));
  game.TapAndGo("claim");
  Ref<UserLogItemEntity> reward;
  auto isReward = [](auto& record) { return record->Ev == int32_t(E_LogEvent::OfflineReward); };
  // The record is written some time after the tap, so the log is searched until it appears. The
  // assignment inside the condition keeps what was found.
  game.WaitUntil([&] { return bool(reward = App::LogRepository()->GetItemAll().Find(isReward)); }, 10);
  EXPECT_GT(reward->It.Count(), 0);
  // Coins that weren't paid must not stand in the list with a count of 0 either.
  EXPECT_FALSE(reward->It.Find([](auto& item) { return item->Cnt < 1; })) << "an icon for nothing";
  game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 5, "what the chest held");
}

TEST(Leaving, ANightThatBeginsBetweenTwoBattlesIsPaidToo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  // The old battle is gone and the next one isn't there yet; in this gap nothing could note an
  // absence on behalf of a battle.
  game.WaitUntil([&] { return !before; }, 20, "the moment without a battle");
  game.Leave(TimeSpan::FromHours(8));
  game.WaitUntil([&] { return game.Shows("claim"); }, 20, "the reward");
}

TEST(Leaving, ANightInWhichTheDeviceSleepsUnderTheOpenGameIsPaidToo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // Moves the clock without a pause, as the game wouldn't be told. The pause and the return then
  // come together, so the time between these two is no measure of the absence.
  Calendar::Skip(TimeSpan::FromHours(8));
  for (const bool isPaused : {true, false}) Scenes::Pause(isPaused);  // of which it hears only now
  game.WaitUntil([&] { return game.Shows("claim"); }, 20, "the reward");
  // The full 480 minutes have to be told.
  EXPECT_EQ(game.TextOf("time"), Localize::GetWithArgs(E_Localize::OfflineRewardTimeFormat, TimeOut(8 * 60)));
}

TEST(Leaving, ANightIsPaidHoweverTheOperatorCountsIt) {
  // Two switches in different sections of the server's settings. Each is turned on alone, in a
  // game of its own.
  for (auto [section, name] : {std::pair{"single", "use_offline_db"}, {"global_int", "UseOfflineFootPrint"}}) {
    SCOPED_TRACE(name);
    BattleGame game([&](Driver& driver) {
      JsonValue settings = JsonValue::Read(*Content::Read("Service/Settings.json"));
      settings.Ensure(section).Ensure(name) = 1;
      // Written before the start, because the game has to find the setting when it begins.
      ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/settings.json", settings.Write()));
      Starts::NewBattle(driver);
    });
    game.PassTutorial();
    const auto expectNight = [&](const char* how) {
      SCOPED_TRACE(how);
      // The time is long enough for answers from the server too, since the absence may be counted
      // there.
      game.Wait(15);
      ASSERT_TRUE(game.Shows("claim"));
      EXPECT_EQ(game.TextOf("time"), Localize::GetWithArgs(E_Localize::OfflineRewardTimeFormat, TimeOut(8 * 60)));
    };
    game.CloseAndRestart(TimeSpan::FromHours(8));
    expectNight("closed");
    game.CloseAndRestart();
    // Closing a second time without taking the reward must neither lose the 8 hours nor begin the
    // count anew.
    expectNight("closed again before it was taken");
    game.Tap("claim");
    game.DismissUntilIdle();
    game.Leave(TimeSpan::FromHours(8));
    expectNight("left open");
    game.Tap("claim");
    game.DismissUntilIdle();
    Calendar::Skip(TimeSpan::FromHours(8));
    // Here, too, the game hears of pause and return only after the clock has moved.
    for (const bool isPaused : {true, false}) Scenes::Pause(isPaused);
    expectNight("slept under the open game");
  }
}

TEST(Leaving, NobodyIsPaidForTheTimeThatAFormerPlayerWasAway) {
  BattleGame game(Starts::NewBattle);
  // Signing out comes before the close, so the absence is noted on a device that no longer belongs
  // to the former player.
  App::Firebase()->Auth()->SignOut();
  game.PutAway();
  game.Restart(TimeSpan::FromHours(5), [](Driver& title) {
    Starts::Title(title);
    Starts::SignUp(title, "Rowena");
    Starts::WaitForBattle(title);
  });
  EXPECT_EQ(game.User().NickName(), "Rowena");
  // The ticks are in milliseconds, so the absence of the new player lasts less than a minute,
  // although 5 hours have gone by.
  EXPECT_LT(OfflineSaveData::Load()->ReturnTick - OfflineSaveData::Load()->LastTick, 60'000);
}

TEST(Leaving, TheOfflineRewardWaitsUntilItIsTakenAndThenNeverComesAgain) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.CloseAndRestart(TimeSpan::FromHours(3));
  game.Wait(1);
  // Closed again without taking the reward, which therefore has to be offered a second time.
  game.CloseAndRestart();
  game.Wait(1);
  game.TapAndGo("claim");
  // The count of paid absences rises in memory first. The kill follows at once, and still the
  // device must know that the reward was taken.
  game.WaitUntil([&] { return game.User().OfflineCount() == 1; }, 5);
  game.Restart();  // while the cloud's save is under way
  game.Wait(1);
  EXPECT_FALSE(game.Shows("claim"));
  EXPECT_EQ(game.User().OfflineCount(), 1);
}

TEST(Leaving, AKillRightBeforeTheOfflineRewardIsSavedLeavesItToBeTaken) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.CloseAndRestart(TimeSpan::FromHours(3));
  game.Wait(1);
  // Made before the tap, so that it is already watching when the count becomes 1 in memory and is
  // due to be written.
  const KillBeforeSave kill([] { return PlaySession::CurrentUser()->OfflineCount() == 1; });
  game.TapAndGo("claim");
  kill.Come(game);
  game.Wait(1);
  // The save wasn't reached, so the count is back at 0. Payment and count have to fall together:
  // the reward is open again and not half taken.
  EXPECT_EQ(game.User().OfflineCount(), 0);
  EXPECT_TRUE(game.Shows("claim"));
}

TEST(Leaving, TheOfflineRewardStaysTheSameUntilItIsTaken) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.CloseAndRestart(TimeSpan::FromHours(13));
  game.Wait(1);
  const std::string chests = game.TextOf("chestCount");
  // Three kills with the reward still open. If its chests were drawn anew at each start, a player
  // could restart until the number pleased.
  for (int visit = 0; visit < 3; ++visit) {
    game.Restart();
    game.Wait(1);
    EXPECT_EQ(game.TextOf("chestCount"), chests) << visit;
  }
}

// The step keeps a reference to the caller's optional and fills it when it runs. The optional
// therefore has to be declared before the game and live longer than it.
static Driver::Step NewBattleOver(std::optional<FaultyLine>& line) {
  return [&line](Driver& driver) {
    // Only now, since the server's address is known only once the driver exists.
    line.emplace(driver.Server());
    // The closure owns the game through its shared pointer, so the game lives until the driver
    // closes.
    driver.AtClose([game = std::make_shared<Game>(line->Address())] {});
    driver.WaitUntil([&] { return App::Popup() && driver.Shows("guest"); });
    driver.Wait(3);
    Starts::SignUp(driver, "Tester");
    Starts::WaitForBattle(driver);
  };
}

/// After an hour.
static void ReturnWithoutANetwork(BattleGame& game, FaultyLine& line) {
  // The order counts: the hour passes while the game is paused, and the line is spoilt before the
  // return, so that the first request after it already fails.
  Scenes::Pause(true);
  game.Skip(TimeSpan::FromHours(1));
  line.Spoil(" HTTP");
  Scenes::Pause(false);
}

TEST(Leaving, AReturnBeforeTheNetworkIsBackStillBringsTheClockAndTheReward) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  ReturnWithoutANetwork(game, *line);
  game.Wait(2);
  // Proves that the return has found no clock. Otherwise the reward below would say nothing about
  // the line's recovery.
  ASSERT_FALSE(App::Ntp()->IsCached());
  line->Spoil("");
  // Nobody taps or leaves again: the game has to ask for the time by itself until it gets it.
  game.WaitUntil([&] { return game.Shows("claim"); }, 12, "the reward");
}

TEST(Leaving, WordOfAMissingClockGoesWithTheNetworksReturnAlsoWhereItHoldsAFight) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  game.GoToBoss();
  // The fight lasts through the long waits below, so the hero must not fall in them.
  game.Hero()->Status()->SetNoDieMode();
  ReturnWithoutANetwork(game, *line);
  const std::string word = Localize::Get(E_Localize::InvalidTime);
  game.WaitUntil([&] { return game.Shows(word); }, 20, "word of the clock");
  game.Wait(1);
  line->Spoil("");
  // The message isn't tapped away. It has to close by itself, for it holds the fight behind it.
  game.WaitUntil([&] { return !game.Shows(word); }, 12, "the end of the word");
  EXPECT_TRUE(App::Ntp()->IsCached());
}

TEST(Leaving, AnAbsenceThatASlowLineKeepsFromBeingPaidEndsWithTheReturn) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  ReturnWithoutANetwork(game, *line);
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::InvalidTime)); }, 20, "word of the clock");
  // The player goes on playing without a clock; from here on the time is no absence any more.
  game.Tap("ok");
  game.Skip(TimeSpan::FromHours(8));  // in which the squad earns its own
  line->Spoil("");
  game.WaitUntil([&] { return game.Shows("claim"); }, 40, "the reward");
  // Only the 60 minutes before the return count. With the 8 hours of play that follow it would be
  // 9 hours.
  EXPECT_EQ(game.TextOf("time"), Localize::GetWithArgs(E_Localize::OfflineRewardTimeFormat, TimeOut(60)));
  game.TakeErrors();
}

TEST(Leaving, WhoLeavesAgainBeforeTakingTheRewardGetsASecondOne) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Leave(TimeSpan::FromHours(1));
  game.WaitUntil([&] { return game.Shows("claim"); }, 5, "the reward");
  // The second absence begins while the first reward is still on the screen.
  game.Leave(TimeSpan::FromHours(2));
  // The two are paid one after the other, the older first, and neither is added to the other: 60
  // minutes, then 120.
  for (const int32_t hours : {1, 2}) {
    game.WaitUntil([&] { return game.Shows("claim"); }, 15, "the reward");
    EXPECT_EQ(game.TextOf("time"), Localize::GetWithArgs(E_Localize::OfflineRewardTimeFormat, TimeOut(hours * 60)));
    game.Tap("claim");
    game.DismissUntilIdle();
  }
  game.Wait(15);
  // After both claims no third one may follow, and the count has to be exactly 2.
  EXPECT_FALSE(game.Shows("claim"));
  EXPECT_EQ(game.User().OfflineCount(), 2);
}

TEST(Leaving, AClockThatWasAheadPaysForNoTimeThatHasNotBeen) {
  // In milliseconds: 24 * 60 * 60 * 1000.
  constexpr int64_t day = 86'400'000;
  for (const bool toldTheReturn : {false, true}) {
    SCOPED_TRACE(toldTheReturn ? "at the return" : "at the leaving");
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    auto absence = OfflineSaveData::Load();
    // Told at the leaving, the start of the absence lies a day ahead and its end is open. Told at
    // the return, the start is right and the end lies a day ahead.
    absence->LastTick = App::Ntp()->UnixTimeMs() + (toldTheReturn ? 0 : day);
    absence->ReturnTick = toldTheReturn ? absence->LastTick + day : 0;
    absence->Save();
    game.Restart();
    game.Wait(15);
    EXPECT_FALSE(game.Shows("claim"));
    // A short absence with a right clock follows, since the wrong times could also be left over
    // and be paid with the next return.
    game.Leave(TimeSpan::FromMinutes(1));
    game.Wait(15);
    EXPECT_FALSE(game.Shows("claim"));
  }
}

/// A login on another device, and its last save.
static void PlayElsewhereUntil(BattleGame& game, DateTime end) {
  Client client(game.Server());
  const std::string token = game.Await(App::Platform().Account->TokenAsync());
  const std::string header = "Authorization: Bearer " + token + "\r\n", uid = UserAccount::Load()->Uid;
  const char* login = R"({"Device":"phone","Common":{"Server":1}})";
  // The login takes the account over; only then are the fields of the save written as the other
  // device would write them.
  ASSERT_EQ(client.Ask("POST", "/game/live_qv/login", login, header).Status, 200);
  const std::string time = std::to_string(end.UnixMs());
  // A later time of saving, a login that this device doesn't know, and no open absence: with these
  // the cloud's save counts as played on elsewhere.
  for (auto& [name, value] :
       {std::pair<std::string, std::string>{"SaveTs", time}, {"Logins", R"(["the phone's"])"}, {"Away", "null"}}) {
    ASSERT_EQ(client.Ask("PUT", "/db/1/userinfo/" + uid + "/" + name + ".json?auth=" + token, value).Status, 200);
  }
}

TEST(Leaving, ANightIsPaidOnceWhicheverDeviceComesFirst) {
  const TimeSpan night = TimeSpan::FromHours(9);
  for (bool isClosed : {true, false}) {
    for (bool hasPlayedElsewhere : {false, true}) {
      SCOPED_TRACE(
          Format("{0}, {1}", isClosed ? "closed" : "a power cut", hasPlayedElsewhere ? "played elsewhere" : ""));
      BattleGame game(Starts::NewBattle);
      game.PassTutorial();
      // A power cut leaves what was last saved on the device, without the steps of an orderly
      // close.
      isClosed ? game.PutAway() : void(game.Battle().SaveRepositoryWithoutServer());
      if (hasPlayedElsewhere) PlayElsewhereUntil(game, DateTime::UtcNow() + night);
      game.Restart(night, [=](Driver& title) {
        Starts::Title(title);
        title.TapAndGo("start");
        // The question about the newer save comes only where another device has been at play;
        // waiting for it in the other case would never end well.
        if (hasPlayedElsewhere) {
          title.WaitUntil([&] { return title.Shows(Localize::Get(E_Localize::AskLatestDeviceDataLoad)); });
          title.TapAndGo("ok");
        }
        Starts::WaitForBattle(title);
      });
      game.Wait(1);
      // Whoever has played elsewhere wasn't away, so the night is open only in the case without
      // the other device.
      EXPECT_EQ(game.Shows("claim"), !hasPlayedElsewhere);
    }
  }
}

/// As a purchase does, whose receipt is being checked.
static Task<> EarnAtTheAnswer(BattleGame& game) {
  // The coins are added when the answer arrives. The task therefore goes on while the caller is
  // already closing the game.
  co_await HttpRequest{.Url = game.Server() + "/time"}.SendAsync();
  game.User().AddCoin(5);
  co_await game.Battle().SaveToCloud();
}

TEST(Leaving, WhatIsEarnedWhileTheGameClosesReachesTheCloud) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  EarnAtTheAnswer(game).Forget();
  // Closing has to wait for the task that is still under way, or its save would be cut off.
  game.PutAway();
  const std::string coins = "/db/1/userinfo/" + UserAccount::Load()->Uid + "/UserData/Coin.json?auth=";
  // Compares the cloud's count with the one in the device's store; both have to hold the 5 coins
  // or neither, and the second would be no success if the save had failed before them.
  EXPECT_EQ(Client(game.Server()).Ask("GET", coins + Driver::OperatorKey, "").Body,
            std::to_string(RepositoryStoreLocal::Load()->UserData->Coin));
}

TEST(Leaving, AfterAnotherDeviceHasTakenOverNothingIsAddedHereAndTheNewsIsOnTop) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.CloseAndRestart(TimeSpan::FromHours(3));
  game.WaitUntil([&] { return game.Shows("claim"); }, 5, "the reward");
  Client client(game.Server());
  const std::string uid = UserAccount::Load()->Uid, token = game.Await(App::Platform().Account->TokenAsync());
  game.Tap("claim");
  const char* login = R"({"Device":"phone","Common":{"Server":1}})";
  // The login comes right after the claim, so the reward's own save may still be on its way when
  // the account is taken over.
  ASSERT_EQ(client.Ask("POST", "/game/live_qv/login", login, "Authorization: Bearer " + token + "\r\n").Status, 200);
  const std::string news = Localize::Get(E_Localize::DeviceDiffentToTitle);
  game.WaitUntil([&] { return game.Shows(news); }, 20, news);
  // What this device has handed over is the last state that counts; the rest of the test is
  // measured against it.
  const auto handedOver = JsonValue::Read(
      client.Ask("GET", "/db/1/userinfo_manual/" + uid + "/Handover/UserData.json?auth=" + token, "").Body);
  // Another claim was under way: it pays, saves and shows its chest.
  auto chest = New<UserTreasureEntity>();
  chest->TreasureId = 1, chest->ItemType = int32_t(E_ItemType::Pet), chest->ItemId = 1, chest->ItemValue = 1;
  // Five coins that come after the handover. They may show on the screen, but must not reach the
  // save.
  game.User().AddCoin(5);
  game.Battle().SaveRepositoryWithoutServer();
  // The reward panel opens after the notice, and the notice still has to lie above it: the tap on
  // "ok" below depends on that.
  PanelManager::Instance()->ShowReward({New<DataRewardItem>(chest, true)}, "", true).Forget();
  game.Wait(2);
  // The phone starts once more.
  ASSERT_EQ(client.Ask("POST", "/game/live_qv/login", login, "Authorization: Bearer " + token + "\r\n").Status, 200);
  game.Wait(3);

  const auto kept = RepositoryStoreLocal::Load()->UserData;
  // The store holds just the coins that were handed over, without the late 5.
  EXPECT_EQ(kept->Coin, handedOver["Coin"].ToInteger(-1));
  game.TapAndGo("ok");
  game.WaitUntil([&] { return game.IsUp<ScTitlePresenter>(); }, 20, "the title");
}

static void Confirm(Driver& title, E_Localize notice) {
  // Waits for this very notice and not just for an "ok", as another window could offer one as
  // well.
  title.WaitUntil([&] { return title.Shows(Localize::Get(notice)); }, 20, "the notice");
  title.TapAndGo("ok");
}

// For a device whose save is older than the cloud's: it expects the notice of the newer save.
// Where both have unsent play the question of ChooseTheSave comes instead, and this wait would
// fail.
static void ComeBack(Driver& title) {
  Starts::Title(title);
  title.TapAndGo("start");
  Confirm(title, E_Localize::AskLatestDeviceDataLoad);
  Starts::WaitForBattle(title);
}

TEST(Leaving, WhoClosesTheGameGoesOnAtOnceOnAnotherDeviceWithAllThatWasSaved) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.LinkAccount();
  Ledger ledger;
  ledger.Look();
  uint32_t experience = 0;
  // To the tablet and back again, so that each of the two devices once hands over and once takes
  // over.
  for (auto& [device, start] : {std::pair<const char*, Driver::Step>("tablet", BattleGame::SignIn), {"", ComeBack}}) {
    game.Wait(40);
    if (*device == '\0') game.GoToBoss();  // whose fight is lost, but not what came before
    game.PutAway();
    ledger.ExpectTheSave();
    game.TakeDevice(device);
    game.Restart({}, start);
    ledger.Look();
    // The exchange returns the experience of the round before and stores the present one in the
    // same step. The first round compares with 0, the second with what the tablet had at its
    // start.
    EXPECT_GT(PlaySession::CurrentHero()->Exp(), std::exchange(experience, PlaySession::CurrentHero()->Exp()));
    // The change of device takes no time, so it must not be paid as an absence.
    EXPECT_FALSE(game.Shows("claim"));
  }
}

/// A clock that is set while the game stands in the background, and once more after the play.
static void PlayWithTheClockADayAhead(BattleGame& game, const std::function<void()>& play) {
  // Port 0 lets the system choose a free one. The server lives until the end of this function, so
  // it answers for as long as the game uses its address.
  HttpServer tomorrow("127.0.0.1", 0, {});
  tomorrow.Start([](auto exchange) {
    exchange->Answer({.Body = Calendar::UtcNow().AddDays(1).ToText("yyyy-MM-ddTHH:mm:ss.fffZ")});
  });
  // The exchange puts the false address in and keeps the right one, which is set back after the
  // play. A short absence follows each change, in which the game can take the new time.
  const std::string right =
      std::exchange(App::Platform().TimeAddress, Format("http://127.0.0.1:{0}/", int32_t(tomorrow.Port())));
  game.Leave(TimeSpan::FromMinutes(1));
  play();
  App::Platform().TimeAddress = right;
  game.Leave(TimeSpan::FromMinutes(1));
}

TEST(Leaving, WhatCouldNotBeSentIsStillThereAfterALookAtTheOtherDevice) {
  // The second round first lets the game save while its clock is a day ahead. Such a save bears a
  // later time than those after it, and still must not beat them.
  for (const bool isClockSetBack : {false, true}) {
    SCOPED_TRACE(isClockSetBack);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.LinkAccount();
    if (isClockSetBack) {
      PlayWithTheClockADayAhead(game, [&] { game.Wait(15); });
      game.Wait(2);
    }
    Network::SetSignal(Network::Signal::None);
    game.Wait(60);
    Ledger ledger;
    ledger.Look();
    game.PutAway();
    ledger.ExpectAfterClosing();
    const uint32_t experience = PlaySession::CurrentHero()->Exp();

    game.TakeDevice("tablet");
    game.Restart({}, BattleGame::SignIn);
    // The tablet knows nothing of the play without a line. If it did, the return would prove
    // nothing.
    ASSERT_LT(PlaySession::CurrentHero()->Exp(), experience);
    game.TakeDevice("");
    // The plain start is enough here: it expects no question, since the tablet was merely looked
    // at. The experience has to be exactly what it was at the close.
    game.Restart({}, Starts::NewBattle);
    ledger.Look();
    EXPECT_EQ(PlaySession::CurrentHero()->Exp(), experience);
  }
}

TEST(Leaving, ANightThatIsStillToBePaidGoesAlongToTheOtherDevice) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.LinkAccount();
  game.CloseAndRestart(TimeSpan::FromHours(8));
  game.Wait(1);
  ASSERT_TRUE(game.Shows("claim"));
  // Closed without taking the reward, so the absence is still open when the account changes the
  // device.
  game.PutAway();
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  game.Wait(1);
  ASSERT_TRUE(game.Shows("claim"));
  // The tablet offers the same 8 hours, although it has never been away itself.
  EXPECT_EQ(game.TextOf("time"), Localize::GetWithArgs(E_Localize::OfflineRewardTimeFormat, TimeOut(8 * 60)));
}

TEST(Leaving, CouponsOfWhichOnlyTheDeviceHasHeardArePaidAgainAfterAnotherDeviceHasPlayedOn) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  ASSERT_TRUE(
      Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"WELCOME1":{"Gem":60},"WELCOME2":{"Gem":40}})"));
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  const int32_t gems = game.User().Gem();
  game.Battle().SetDisableSave();  // a kill comes before the cloud's
  for (const char* code : {"WELCOME1", "WELCOME2"})
    ASSERT_EQ(game.Await(New<CouponUseCase>()->RedeemAsync(code)).size(), 1);
  // The device holds both coupons, 60 + 40 = 100, while the cloud's last save still has none of
  // them.
  ASSERT_EQ(RepositoryStoreLocal::Load()->UserData->FreeGem, gems + 100);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  EXPECT_EQ(game.User().Gem(), gems);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  // The first device comes back to the tablet's save, which lacks the coupons, and pays them into
  // it from what it remembers.
  EXPECT_EQ(game.User().Gem(), gems + 100);
  game.Restart({}, Starts::NewBattle);
  // A further start must not pay the same coupons again.
  EXPECT_EQ(game.User().Gem(), gems + 100);
}

TEST(Leaving, WhatHadNoAnswerIsFinishedOnTheOtherDevice) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"WELCOME1":{"Gem":60}})"));
  game.LinkAccount();
  const int32_t gems = game.User().Gem();
  auto request = New<Api::User::Coupon::Request>();
  request->Coupon = "WELCOME1";
  request->Attempt = 5;
  // The server has already paid this attempt out, but the request was made by hand, so the
  // player's count knows nothing of it.
  ASSERT_EQ(game.Await(request->ConnectAsync())->Gem, 60);
  const std::string victory = "5 1 1 300 rival";
  // The note carries the same attempt and code as the request above. With them the other device
  // can ask again and be given the same answer instead of a refusal.
  OpenClaim::Note(OpenClaim::Coupon, "5 WELCOME1");
  OpenClaim::Note(OpenClaim::LeagueResult, victory);
  PurchaseDelivery::NoteOpen(New<DataShop>(3001)->PurchaseKey(), "paid", true);
  game.PutAway();
  game.TakeDevice("tablet");
  game.Restart({}, [](Driver& title) {
    BattleGame::GiveAccount(title);
    Confirm(title, E_Localize::PurchasePendingProcess);
    Starts::WaitForBattle(title);
  });
  EXPECT_GT(game.User().PayGem(), 0);
  // The 60 of the coupon and the bought gems, each counted once.
  EXPECT_EQ(game.User().Gem(), gems + 60 + game.User().PayGem());
  // The note of the league's victory isn't finished at this start, but it must not be lost on the
  // way to the tablet.
  EXPECT_EQ(OpenClaim::Find(OpenClaim::LeagueResult), victory);
}

TEST(Leaving, ACouponWhoseAnswerWasLostBeforeAKillIsPaidOnTheOtherDeviceToo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"WELCOME1":{"Gem":60}})"));
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  const int32_t gems = game.User().Gem();
  // The server hears the request and pays, but its answer doesn't arrive: the device can't tell
  // whether the coupon is used up.
  Network::SetSignal(Network::Signal::LosesAnswers);
  New<CouponUseCase>()->RedeemAsync("WELCOME1").Forget();
  game.Wait(1);
  game.Battle().SetDisableSave();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  // The tablet gets the 60 although it never entered the code itself.
  EXPECT_EQ(game.User().Gem(), gems + 60);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  // The first device still has its own note of the coupon and must not add a second 60 to the save
  // that already holds them.
  EXPECT_EQ(game.User().Gem(), gems + 60);
  game.TakeErrors();
}

static int32_t PointsOf(E_RecoveryType type, int32_t used = 0) {
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(type);
  // Spends points first if asked to, and returns what is left. Without a second argument it spends
  // none.
  if (used > 0) points->UsePoint(used);
  counters->Update(points);
  return points->GetPointByTimeElapsed();
}

TEST(Leaving, ARaidsOpenPointsBelongToTheSaveThatTheyWereOpenIn) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  // Killed while a room was made for a point, and another one was entered without.
  for (auto claim : {OpenClaim::RaidCreation, OpenClaim::RaidEntry}) ASSERT_TRUE(OpenClaim::NoteNow(claim, "open"));
  game.Battle().SetDisableSave();
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  // The tablet spends a point of each kind itself. If the first device gave its open points back
  // now, they would go into a save that never paid them.
  const int32_t creations = PointsOf(E_RecoveryType::RaidCreate, 1), entries = PointsOf(E_RecoveryType::Raid, 1);
  ASSERT_GT(entries, 0);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  game.Wait(3);
  // Unchanged after 3 s, time enough for the open notes to be looked at.
  EXPECT_EQ(PointsOf(E_RecoveryType::RaidCreate), creations);
  EXPECT_EQ(PointsOf(E_RecoveryType::Raid), entries);
}

TEST(Leaving, ARaidThatWasJustMadeGoesOnOnTheOtherDeviceAndHasBeenPaid) {
  ModeGame game;
  game.LinkAccount();
  // The cloud is saved before the raid is made, so it still holds the point that the raid costs
  // unless the creation tells it on its own.
  game.Await(game.Battle().SaveToCloud());
  game.Calm();
  game.CreateRaid();
  const int32_t creations = PointsOf(E_RecoveryType::RaidCreate);
  // Without PutAway, as after a kill: nothing but what was sent at the creation can have reached
  // the tablet.
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  EXPECT_TRUE(App::Raid()->IsRaidEntered());
  // Neither given back nor taken a second time.
  EXPECT_EQ(PointsOf(E_RecoveryType::RaidCreate), creations);
}

TEST(Leaving, AVictoryInARaidIsStillToldAfterAnotherDeviceHasPlayedOn) {
  ModeGame game;
  game.LinkAccount();
  game.Calm();
  game.CreateRaid();
  game.Await(game.Battle().SaveToCloud());
  Network::SetSignal(Network::Signal::None);
  // The result is reported while there is no line, so it can only be kept on the device.
  game.Await(App::Raid()->BattleResult(1, true, 0, 60));
  game.Wait(1);
  EXPECT_TRUE(game.Shows(Localize::Get("RaidResultKept")));
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  game.Wait(10);
  const auto isWon = [] { return App::Raid()->CurrentRoomInfo()->FindBattleRoom(1)->IsClear(); };
  // The tablet sees the raid but not the victory, since the report lies on the other device. This
  // also shows that nothing has been sent in the meantime.
  EXPECT_FALSE(isWon());
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  // The first device takes the tablet's newer save and still has to send its own old report.
  game.WaitUntil(isWon, 10, "the victory");
}

TEST(Leaving, TheEntryOfABattleThatWasKilledComesBackOnTheOtherDevice) {
  ModeGame game;
  game.LinkAccount();
  game.Calm();
  const int32_t entries = PointsOf(E_RecoveryType::FarmingDungeon);
  game.OpenMode("MenuFarmingDungeon");
  game.Enter(E_WorldType::FarmingDungeon);
  // This save holds the point as spent and the battle as running, which is how a kill leaves it.
  game.Await(game.Battle().SaveToCloud());
  EXPECT_EQ(PointsOf(E_RecoveryType::FarmingDungeon), entries - 1);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  // The battle can't be gone on with on the tablet, so its point has to come back: from entries -
  // 1 to entries.
  EXPECT_EQ(PointsOf(E_RecoveryType::FarmingDungeon), entries);
}

TEST(Leaving, ANameThatWasPaidForIsPaidOnTheOtherDeviceToo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.User().AddGem(1500, false);
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  const int32_t gems = game.User().Gem();
  auto change = New<NickChangeUseCase>();
  // Asking for the name and taking it are two steps; the 1000 gems are paid with the second.
  ASSERT_TRUE(game.Await(change->AskAsync(game.User().NickName(), "Wilma", 1000)));
  ASSERT_TRUE(game.Await(change->TakeAsync("Wilma", 1000)));
  game.Wait(1);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  EXPECT_EQ(game.User().NickName(), "Wilma");
  // With 1500 gems added, a second payment wouldn't be possible in full, but any other sum would
  // show here as well.
  EXPECT_EQ(game.User().Gem(), gems - 1000);
}

/// Whoever is killed once more, or goes on elsewhere, would else have it for nothing.
TEST(Leaving, WhatAKillHasInterruptedIsInTheCloudAsSoonAsTheNextStartHasFinishedIt) {
  // Happen brings the broken state about, and Gems is how the player's count has to differ once
  // the next start has finished it.
  struct Interruption {
    const char* Name;
    std::function<void(BattleGame&)> Happen;
    int32_t Gems;
  };
  // Only the first step of the change: the name is asked for, but not yet taken and paid.
  const auto rename = [](BattleGame& game) {
    return New<NickChangeUseCase>()->AskAsync(game.User().NickName(), "Wilma", 1000);
  };
  const Interruption interruptions[] = {{"a name whose answer was lost",
                                         [&](BattleGame& game) {
                                           Network::SetSignal(Network::Signal::LosesAnswers);
                                           rename(game).Forget();
                                           game.Wait(1);
                                         },
                                         -1000},
                                        {"a name whose payment the cloud hasn't heard of",
                                         [&](BattleGame& game) {
                                           ASSERT_TRUE(game.Await(rename(game)));
                                           Network::SetSignal(Network::Signal::Silent);
                                           ASSERT_TRUE(game.Await(New<NickChangeUseCase>()->TakeAsync("Wilma", 1000)));
                                         },
                                         -1000},
                                        {"a coupon whose answer was lost",
                                         [](BattleGame& game) {
                                           const std::string file = Files::HomeFolder() + "/server/coupons.json";
                                           ASSERT_TRUE(Files::Write(file, R"({"WELCOME1":{"Gem":100}})"));
                                           Network::SetSignal(Network::Signal::LosesAnswers);
                                           New<CouponUseCase>()->RedeemAsync("WELCOME1").Forget();
                                           game.Wait(1);
                                         },
                                         100}};
  // Each case gets a new game, as the name and the coupon can be had only once.
  for (auto& [name, happen, price] : interruptions) {
    SCOPED_TRACE(name);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.User().AddGem(1500, false);
    game.Await(game.Battle().SaveToCloud());
    const int32_t gems = game.User().Gem();
    happen(game);
    // The line is mended before the start, so that this one start can both finish the work and
    // send it.
    Network::SetSignal(Network::Signal::Good);
    game.Restart();
    EXPECT_EQ(game.User().Gem(), gems + price);
    // Read from the cloud right after the start, without waiting for the next regular save.
    // Whoever goes on elsewhere at this moment has to find the payment there.
    const auto known = game.Await(New<DB_UserDataUseCase>()->GetAsync())->UserData;
    // The cloud keeps free and bought gems apart, and the player's count is the sum of both.
    EXPECT_EQ(known->FreeGem + known->PayGem, game.User().Gem());
    EXPECT_EQ(known->Nickname, game.User().NickName());
    game.TakeErrors();
  }
}

TEST(Leaving, ANameOfWhichNoAnswerCameIsNotHadForNothingOnTheOtherDevice) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.User().AddGem(1500, false);
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  const std::string nick = game.User().NickName();
  const int32_t gems = game.User().Gem();
  Network::SetSignal(Network::Signal::LosesAnswers);
  // The server may have given the new name, but the device gets no answer and so has paid nothing.
  New<NickChangeUseCase>()->AskAsync(nick, "Wilma", 1000).Forget();
  game.Wait(1);
  Network::SetSignal(Network::Signal::Good);
  // First the tablet, which knows nothing of the question, then the device that had asked. Neither
  // may end with the new name unpaid.
  for (const char* device : {"tablet", ""}) {
    SCOPED_TRACE(device);
    game.TakeDevice(device);
    game.Restart({}, *device ? BattleGame::SignIn : ComeBack);
    game.Wait(30);
    EXPECT_EQ(game.User().NickName(), nick);
    EXPECT_EQ(game.User().Gem(), gems);
    // The name has to be the old one on the server as well, or the new one would be had for
    // nothing there.
    EXPECT_EQ(game.Await(New<DB_UserDataUseCase>()->GetServerAccounts()).First().Nick, nick) << "on the server";
    game.PutAway();
  }
  game.TakeErrors();
}

// Returns just the status of the answer, so the caller has to compare it with 200 itself. The
// operator's key goes along in the header.
static int AsOperator(BattleGame& game, const char* method, const std::string& place, const std::string& value = "") {
  const std::string header = Format("Authorization: Bearer {0}\r\n", Driver::OperatorKey);
  return Client(game.Server()).Ask(method, "/db/" + place + ".json", value, header).Status;
}

/// A hosted database may tell of the name before it tells of the login.
TEST(Leaving, ANameThatWasPaidForOnAnotherDeviceIsNotChangedBackHere) {
  // With and without the check for a single login, since without it nothing sends the device away
  // when the phone logs in.
  for (const bool isOneLoginOnly : {true, false}) {
    SCOPED_TRACE(isOneLoginOnly);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    SetConfig("DeviceCheckSystem", isOneLoginOnly);
    const std::string token = game.Await(App::Platform().Account->TokenAsync()), uid = UserAccount::Load()->Uid;
    const std::string header = "Authorization: Bearer " + token + "\r\n";
    const std::string saved = Format("1/userinfo/{0}/UserData/Nickname", uid);
    const auto call = [&](const char* name, const char* body) {
      return Client(game.Server()).Ask("POST", Format("/game/live_qv/{0}", name), body, header).Status;
    };
    ASSERT_EQ(call("change_nick", R"({"TargetNick":"Wilma","Common":{"Server":1}})"), 200);
    // The pause keeps the order: the new name is there first and the login of the other device
    // follows a second later.
    game.Wait(1);
    ASSERT_EQ(AsOperator(game, "PUT", saved, "\"Wilma\""), 200);
    ASSERT_EQ(call("login", R"({"Device":"phone","Common":{"Server":1}})"), 200);
    game.Wait(1);
    // Time for this device to write the name that it still remembers, which it must not do.
    game.Wait(30);
    const std::string place = "/db/account/" + uid + "/1.json?auth=" + token;
    // The answer is JSON, so the name stands in quotation marks.
    EXPECT_EQ(Client(game.Server()).Ask("GET", place, "").Body, "\"Wilma\"");
  }
}

TEST(Leaving, WhoIsSentAwayInRestModeReadsWhy) {
  // Where the operator writes, what, and the notice it leads to: a login from elsewhere, and a
  // status that closes the server to the player.
  for (auto [place, value, notice] :
       {std::tuple{"1/device/{0}/Login", R"({"Device":"tablet","Session":"later"})", E_Localize::DeviceDiffentToTitle},
        {"account/{0}/server_status/1", "1", E_Localize::MoveTitleByAdmin}}) {
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.Ui().ShowScreenSaver(0);
    ASSERT_EQ(AsOperator(game, "PUT", Format(place, UserAccount::Load()->Uid), value), 200);
    game.WaitUntil([&] { return game.Shows(Localize::Get(notice)); }, 20, "the notice");
    // The rest screen has to go when the notice comes, as it would lie over it.
    EXPECT_FALSE(App::ScreenSaver()->IsShow());
    game.TapAndGo("ok");
    game.WaitUntil(game.IsUp<ScTitlePresenter>, 10, "the title");
  }
}

/// 100 gems, of which the other device knows nothing. Returns how many both have.
static int32_t GainGemsWithoutALineAndGoOnElsewhere(BattleGame& game) {
  game.PassTutorial();
  game.LinkAccount();
  // Both devices start from this save. What follows without a line is known to the first one
  // alone.
  game.Await(game.Battle().SaveToCloud());
  const int32_t gems = game.User().Gem();
  Network::SetSignal(Network::Signal::None);
  game.User().AddGem(100, false);
  // Ninety seconds of play give the first device a share of its own, which the question later
  // tells as "1m of play".
  game.Wait(90);
  // The line is still down here, so closing saves on the device only.
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  return gems;
}

/// The question tells of both saves.
static void ChooseTheSave(Driver& title, const char* answer, std::initializer_list<std::string> tells = {}) {
  Starts::Title(title);
  title.TapAndGo("start");
  title.WaitUntil([&] { return title.Shows("no"); }, 20, "the question");
  for (auto& fact : tells) {
    // A fact may stand in any of the visible texts, and each is checked by itself, so the trace
    // names the one that is missing.
    const auto tellsIt = [&](auto& item) { return item.Words && item.Words->GetText().contains(fact); };
    EXPECT_TRUE(std::ranges::any_of(title.Sight().Items(), tellsIt)) << fact;
  }
  // The back key must not count as a choice, since one of the two saves would be lost by it.
  title.Back();
  title.Wait(1);
  EXPECT_TRUE(title.Shows("no")) << "the back key has chosen";
  // Without an answer the question stays open, and the caller can disturb the line before it taps.
  if (*answer) title.TapAndGo(answer);
}

static Driver::Step GoOnWith(const char* answer) {
  // Copies the pointer and not the text, so the answer has to outlive the step, as a literal does.
  return [=](Driver& title) {
    ChooseTheSave(title, answer);
    Starts::WaitForBattle(title);
  };
}

/// As a purchase leaves the device of which the cloud hasn't heard yet.
static int64_t Buy(BattleGame& game, const std::string& transaction) {
  const int64_t before = game.User().PayGem();
  PurchaseDelivery::Give(New<DataShop>(3001)->PurchaseKey(), transaction, false);
  // The difference, so that a purchase that was given before yields 0 and not its price.
  return game.User().PayGem() - before;
}

TEST(Leaving, WhoHasPlayedWithoutALineAndThenElsewhereChoosesTheSaveToGoOnWith) {
  for (bool keepsThisOne : {false, true}) {
    SCOPED_TRACE(keepsThisOne);
    BattleGame game(Starts::NewBattle);
    ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"WELCOME":{"Gem":60}})"));
    // Two purchases of which one is removed later from the cloud's save. The count of the list
    // then tells which save was chosen.
    for (const char* purchase : {"refunded", "kept"}) game.User().AddIAP(purchase, "", 0);
    const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
    EXPECT_EQ(game.User().Gem(), gems);
    game.Await(New<CouponUseCase>()->RedeemAsync("WELCOME"));  // whose gems count with either save
    const UserRecoveryUseCase counters;
    // A point is paid for the room in the tablet's save only. The number left has to hold with
    // either choice, because the raid goes on in both.
    ASSERT_TRUE(counters.Take(counters.GetModel(E_RecoveryType::RaidCreate), 1));
    const int32_t roomsLeft = ModeGame::Points(E_RecoveryType::RaidCreate);
    ASSERT_TRUE(
        game.Await(App::Raid()->CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, false, 0)));
    const std::string raid = App::Raid()->CurrentRoomInfo()->RoomId();
    // Longer than the 90 s of the other device, so that the question can show two different
    // lengths: "3m of play" against "1m of play".
    game.Wait(200);
    game.PutAway();
    // An operator's work leaves a hole in the list.
    ASSERT_EQ(AsOperator(game, "DELETE", "1/userinfo/" + UserAccount::Load()->Uid + "/UserData/IAP/0"), 200);
    const std::string coins = Format("{0:N0} coins", RepositoryStoreLocal::Load()->UserData->Coin);
    game.TakeDevice("");
    game.Restart({}, [=](Driver& title) {
      ChooseTheSave(title, keepsThisOne ? "yes" : "no", {coins, "1m of play", "3m of play"});
      Starts::WaitForBattle(title);
    });
    // With its own save the device has its 100 gems and the 60 of the coupon. With the other one
    // only the coupon's 60 are left.
    EXPECT_EQ(game.User().Gem(), gems + (keepsThisOne ? 160 : 60));
    // The save of this device still lists both purchases; in the cloud's one of them was deleted.
    EXPECT_EQ(game.User().IAP().Count(), keepsThisOne ? 2 : 1);
    ASSERT_TRUE(App::Raid()->IsRaidEntered());
    EXPECT_EQ(App::Raid()->CurrentRoomInfo()->RoomId(), raid);
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), roomsLeft);
    game.PutAway();
    // A second start must not ask again, nor add the coupon once more.
    game.Restart({}, Starts::NewBattle);
    EXPECT_EQ(game.User().Gem(), gems + (keepsThisOne ? 160 : 60));
  }
}

TEST(Leaving, ARaidThatGoesOnWithTheOtherSaveCostsNoMoreThanItsEntry) {
  BattleGame game(Starts::NewBattle);
  GainGemsWithoutALineAndGoOnElsewhere(game);
  const int32_t entries = ModeGame::Points(E_RecoveryType::Raid);
  const UserRecoveryUseCase counters;
  // Takes all that are left, so the tablet's save has no entry any more while the first device
  // still has its full number.
  ASSERT_TRUE(counters.Take(counters.GetModel(E_RecoveryType::Raid), entries));  // all but one for raids that are over
  ASSERT_TRUE(game.Await(App::Raid()->CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, false, 0)));
  const auto room = RaidLocalCacheSaveData::Load();
  // Marks the player as a guest of the room, whose raid costs an entry and not a creation.
  room->IsOwner = 0;
  room->Save();
  game.PutAway();
  // An operator's work leaves a hole in the list.
  ASSERT_EQ(AsOperator(game, "DELETE", "1/userinfo/" + UserAccount::Load()->Uid + "/Recovery/0"), 200);
  game.TakeDevice("");
  game.Restart({}, GoOnWith("yes"));
  EXPECT_TRUE(App::Raid()->IsRaidEntered());
  // The chosen save has spent nothing yet. It pays for the one raid that goes on, and not for the
  // others that the tablet's save has paid.
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), entries - 1);
}

TEST(Leaving, WhatWasPaidForIsThereOnceWhicheverSaveIsChosen) {
  // Both choices, each followed by a start on either of the two devices first.
  for (auto [choice, first, second] :
       {std::tuple{"yes", "", "tablet"}, {"no", "", "tablet"}, {"yes", "tablet", ""}, {"no", "tablet", ""}}) {
    SCOPED_TRACE(Format("{0}, then on \"{1}\"", choice, first));
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.LinkAccount();
    game.Await(game.Battle().SaveToCloud());
    Network::SetSignal(Network::Signal::None);
    game.Wait(90);
    // Two purchases that the cloud hasn't heard of when the device is closed.
    int64_t paid = Buy(game, "here") + Buy(game, "unconfirmed");
    game.PutAway();
    // The store still holds the second one as open, so it is offered again at a later start and
    // must be recognised as already given.
    const JsonValue open(JsonValue::Members{{New<DataShop>(3001)->PurchaseKey(), "unconfirmed"}});
    ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/platform/receipts.json", open.Write()));
    Network::SetSignal(Network::Signal::Good);
    game.TakeDevice("tablet");
    game.Restart({}, BattleGame::SignIn);
    paid += Buy(game, "there");
    game.PutAway();

    game.TakeDevice("");
    // The step ends as soon as the title is gone, so the choice is made, but the battle that would
    // finish it never begins.
    game.Restart({}, [=](Driver& title) {  // killed before anything is handed over
      ChooseTheSave(title, choice, {Localize::Get("PurchasesAreKept")});
      title.WaitUntil([] { return !Scenes::FindFirst<ScTitlePresenter>(); }, 20, "the downloads");
    });
    std::string last;
    // The first device starts twice, which shows that the first start leaves nothing behind that
    // is paid again.
    for (std::string device : {first, first, second}) {
      game.TakeDevice(device);
      // ComeBack expects the notice of a newer save, which comes only after a change of device.
      // The same device starting again goes straight into the battle.
      game.Restart({}, device == std::exchange(last, device) ? Driver::Step(Starts::NewBattle) : ComeBack);
      EXPECT_EQ(game.User().PayGem(), paid);
      // The three purchases "here", "unconfirmed" and "there", each listed once.
      EXPECT_EQ(game.User().IAP().size(), 3u);
      game.PutAway();
    }
  }
}

TEST(Leaving, WhereBothDevicesHavePlayedWithoutALineTheSecondAsksTooAndLosesNoPurchase) {
  for (const bool isFirstKilled : {true, false}) {
    SCOPED_TRACE(isFirstKilled);
    BattleGame game(Starts::NewBattle);
    const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
    // From here on the tablet plays without a line as well, so each device now has something that
    // the cloud lacks.
    Network::SetSignal(Network::Signal::None);
    game.Wait(30);
    const int64_t paid = Buy(game, "there");
    game.Wait(30);
    game.PutAway();
    Network::SetSignal(Network::Signal::Good);
    game.TakeDevice("");
    // The cloud holds nothing newer than the common save at this time, so the first device sends
    // its own without a question.
    game.Restart({}, Starts::NewBattle);
    EXPECT_EQ(game.User().Gem(), gems + 100);
    // The kill leaves out the orderly close; what the start itself has sent then has to be enough.
    if (!isFirstKilled) game.PutAway();
    game.TakeDevice("tablet");
    game.Restart({}, GoOnWith("no"));
    // The tablet gives its own play up for the other save with its 100 gems, but the purchase made
    // on it is added to that.
    EXPECT_EQ(game.User().Gem(), gems + 100 + paid);
  }
}

TEST(Leaving, WhoClosesTheGameOnceTheSaveIsChosenGoesOnWithThatElsewhereToo) {
  BattleGame game(Starts::NewBattle);
  const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
  // The save that isn't chosen is the longer one, so the choice must not be overruled by the
  // length of play.
  game.Wait(200);  // longer than there
  PurchaseDelivery::NoteOpen(New<DataShop>(3001)->PurchaseKey(), "paid", true);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, [=](Driver& title) {
    ChooseTheSave(title, "yes");
    // The title is gone, which means that the choice has been made; the game is closed before the
    // player has done anything with it.
    title.WaitUntil([] { return !Scenes::FindFirst<ScTitlePresenter>(); }, 20, "the downloads");
  });
  game.PutAway();
  game.TakeDevice("tablet");
  game.Restart({}, [](Driver& title) {
    Starts::Title(title);
    title.TapAndGo("start");
    Confirm(title, E_Localize::AskLatestDeviceDataLoad);
    // The purchase was noted on the tablet and is still open there, so it is finished with the
    // chosen save.
    Confirm(title, E_Localize::PurchasePendingProcess);
    Starts::WaitForBattle(title);
  });
  EXPECT_GT(game.User().PayGem(), 0);
  EXPECT_EQ(game.User().Gem(), gems + 100 + game.User().PayGem());
  // Changes to and fro twice more. The same sum on each device shows that the choice holds and
  // that nothing is paid again.
  for (const char* device : {"", "tablet"}) {
    game.Wait(30);
    game.PutAway();
    game.TakeDevice(device);
    game.Restart({}, ComeBack);
    EXPECT_EQ(game.User().Gem(), gems + 100 + game.User().PayGem());
  }
}

TEST(Leaving, AChoiceOfWhichTheCloudHasNotHeardIsOfferedAgainAfterPlayElsewhere) {
  BattleGame game(Starts::NewBattle);
  const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
  game.Wait(200);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, [](Driver& title) {
    ChooseTheSave(title, "");
    // The line goes down between the question and the answer, so the cloud can't hear of the
    // choice.
    Network::SetSignal(Network::Signal::None);
    title.TapAndGo("yes");
    title.Wait(20);
  });
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  // The tablet goes on without a notice, since the cloud still has its own save as the latest.
  game.Restart({}, Starts::NewBattle);
  game.Wait(20);
  game.PutAway();
  game.TakeDevice("");
  // The unsent choice doesn't stand against the new play on the tablet: the question comes again
  // and has to be answered again.
  game.Restart({}, GoOnWith("yes"));
  EXPECT_EQ(game.User().Gem(), gems + 100);
  game.TakeErrors();
}

TEST(Leaving, AChoiceOfWhichTheCloudHasHeardIsNotOfferedAgainThoughTheGameWasKilled) {
  // Folder, server and line are declared before the game, so they are destroyed after it and the
  // game can still close over them.
  const Folder folder;
  Services server({.DataFolder = folder / "server"});
  FaultyLine line(server.Address());
  BattleGame game(Starts::NewBattle, line.Address());
  const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
  game.Wait(60);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, [&](Driver& title) {
    ChooseTheSave(title, "");
    // Spoilt only once the question is open. The save reaches the server, but its answer is lost,
    // so the device doesn't know that its choice has arrived.
    line.Spoil("PUT /db/1/userinfo/", FaultyLine::Fault::LoseAnswer);
    title.TapAndGo("yes");
    title.WaitUntil([&] { return line.SpoiledCount() > 0; }, 20, "the save");
  });
  line.Spoil("");
  // The start after the kill has to recognise its own save in the cloud and go on without a
  // question.
  game.Restart({}, Starts::NewBattle);
  EXPECT_EQ(game.User().Gem(), gems + 100);
  game.TakeErrors();
}

/// The device hears of the next login only when it has a line again.
static std::function<void()> PrepareHandover(BattleGame& game) {
  // Takes the save as it is now. The returned function writes this old state later, when the
  // player has already chosen on the other device.
  std::string save = Json::Write(RepositoryStoreLocal::Load());
  // Position 1 lies right behind the opening brace, so the session becomes the first member of the
  // save's object.
  save.insert(1, Format(R"("Session":"{0}",)", App::Device()->SessionToken()));
  const std::string place = "1/userinfo_manual/" + UserAccount::Load()->Uid + "/Handover";
  return [=, &game] { EXPECT_EQ(AsOperator(game, "PUT", place, save), 200); };
}

TEST(Leaving, AChoiceStandsAlsoWhereTheOtherDeviceHandsItsSaveOverOnlyThen) {
  const Folder folder;
  Services server({.DataFolder = folder / "server", .OperatorKey = Driver::OperatorKey});
  FaultyLine line(server.Address());
  BattleGame game(Starts::NewBattle, line.Address());
  const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
  game.Await(game.Battle().SaveToCloud());
  Network::SetSignal(Network::Signal::None);
  game.Wait(60);
  game.PutAway();
  // Prepared while the tablet is still the current device, because save and session have to be its
  // own.
  const auto handOver = PrepareHandover(game);
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("");
  game.Restart({}, [&](Driver& title) {
    ChooseTheSave(title, "");
    // Stops the choice at the ranking, a later step than the question, and the kill comes while
    // that request hangs.
    line.Spoil("ranked_stage", FaultyLine::Fault::Hang);
    title.TapAndGo("yes");
    title.WaitUntil([&] { return line.SpoiledCount() > 0; }, 20, "the ranking");
  });
  line.Spoil("");
  // Only now does the tablet's save arrive at the server, after the choice has been made against
  // it.
  handOver();
  game.Restart({}, Starts::NewBattle);
  EXPECT_EQ(game.User().Gem(), gems + 100);
  game.PutAway();
  game.TakeDevice("tablet");  // which still offers what it has played since
  game.Restart({}, GoOnWith("yes"));
  // The tablet's own save has never had the 100 gems, so the count without them shows that its
  // play was still on offer.
  EXPECT_EQ(game.User().Gem(), gems);
  game.TakeErrors();
}

/// A save lists only its latest logins.
static void LogInOften(const BattleGame& game, int32_t times) {
  auto& device = *App::Device();
  const std::string session = device.SessionToken();
  // Counts down to 1. For three logins the sessions are "3", "2" and at last the real one, so the
  // device ends under the session it is logged in with.
  for (int32_t login = times; login > 0; --login) {
    device.SetSessionToken(login > 1 ? std::to_string(login) : session);
    device.GoOnFrom(device.Logins(), game.User().PlayTime());
  }
}

TEST(Leaving, WhatTheOtherDeviceHasNotSentIsOfferedThereAlsoAfterTheChoiceOfThisOne) {
  for (const bool isEquallyLong : {true, false}) {
    SCOPED_TRACE(isEquallyLong);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.LinkAccount();
    // So many logins push the earlier ones out of the list; the saves then have to be told apart
    // without the whole history.
    if (!isEquallyLong) LogInOften(game, 1100);
    game.Await(game.Battle().SaveToCloud());
    Network::SetSignal(Network::Signal::None);
    game.Wait(60);
    game.PutAway();
    const int32_t played = game.User().PlayTime();
    Network::SetSignal(Network::Signal::Good);
    game.TakeDevice("tablet");
    game.Restart({}, BattleGame::SignIn);
    // Sets the play time of the tablet to that of the first device. With equal lengths the time
    // can't tell which save has something unsent.
    if (isEquallyLong) game.User().Saved().PlayTime = played;
    game.Await(game.Battle().SaveToCloud());
    Network::SetSignal(Network::Signal::None);
    game.User().AddGem(100, false);
    const int32_t gems = game.User().Gem();
    game.Wait(30);
    game.PutAway();
    Network::SetSignal(Network::Signal::Good);
    // The first device is asked and keeps its own save. The tablet must then be asked too, though
    // the cloud has already gone on with the other one.
    for (const char* device : {"", "tablet"}) {
      game.TakeDevice(device);
      game.Restart({}, GoOnWith("yes"));
      game.PutAway();
    }
    // The tablet has kept its own save, with the 100 gems that it never sent.
    EXPECT_EQ(game.User().Gem(), gems);
  }
}

TEST(Leaving, TheChosenSaveStillTellsItsOwnPlayWhereItHasLessThanTheOtherOne) {
  BattleGame game(Starts::NewBattle);
  GainGemsWithoutALineAndGoOnElsewhere(game);
  game.Wait(400);
  game.Await(game.Battle().SaveToCloud());
  Network::SetSignal(Network::Signal::None);
  // The cloud knows of 400 s on the tablet; these 60 are on the device alone.
  game.Wait(60);  // of which the choice doesn't know
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("");
  game.Restart({}, GoOnWith("yes"));
  game.Wait(30);
  game.PutAway();
  game.TakeDevice("tablet");
  game.Restart({}, [](Driver& title) {
    // On one side 90 s without a line and 30 s after the choice make 120 s, or 2m. On the other
    // 400 s and 60 s make 460 s, or 7m. The chosen save therefore keeps its own count and doesn't
    // take over the longer one.
    ChooseTheSave(title, "no", {"2m of play", "7m of play"});
    Starts::WaitForBattle(title);
  });
}

TEST(Leaving, WhatADeviceHasNotSentIsStillOfferedAfterMonthsOnAnotherOne) {
  BattleGame game(Starts::NewBattle);
  const int32_t gems = GainGemsWithoutALineAndGoOnElsewhere(game);
  // Stands for many days of play: the list of logins grows by 900, and still the first device's
  // unsent play must be recognised.
  LogInOften(game, 900);
  game.Wait(200);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, GoOnWith("yes"));
  EXPECT_EQ(game.User().Gem(), gems + 100);
}

/// As with the game's folder on a second computer: both are the same device to the server.
TEST(Leaving, WhereACopyOfTheDeviceHasPlayedOnTheSaveIsChosenToo) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.PutAway();
  // Copied after the close, so both folders begin with the same save and the same device identity.
  CopyDevice("copy");
  game.Restart();
  Network::SetSignal(Network::Signal::None);
  game.Wait(30);
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("copy");
  // The copy starts without any notice, as the server can't tell it from the device that has
  // played on without a line.
  game.Restart();
  game.User().AddGem(100, false);
  const int32_t gems = game.User().Gem();
  game.PutAway();
  game.TakeDevice("");
  // Both have gone on from the same save, so the return has to ask. "no" takes the copy's save
  // with its 100 gems.
  game.Restart({}, GoOnWith("no"));
  EXPECT_EQ(game.User().Gem(), gems);
}

TEST(Leaving, ASaveThatHangsOnItsWayHoldsNoStartUpForLong) {
  const Folder folder;
  Services server({.DataFolder = folder / "server"});
  FaultyLine line(server.Address());
  BattleGame game(Starts::NewBattle, line.Address());
  game.PassTutorial();
  line.Spoil("PUT /db/1/userinfo/", FaultyLine::Fault::Hang);
  game.User().AddGem(1, false);
  // Leaves a save on the device that the cloud doesn't have, so the next start has something to
  // send, which then hangs.
  game.Battle().SaveRepositoryWithoutServer();
  // Stops at the title, so that the time measured below begins with the tap and leaves the start
  // of the program out.
  game.Restart({}, Starts::Title);
  const double start = Time::Now(Clock::Real);
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
  // Without a request that really hung, the short time would prove nothing.
  EXPECT_GT(line.SpoiledCount(), 0);
  EXPECT_LT(Time::Now(Clock::Real) - start, 10);
  game.TakeErrors();
}

/// What the player has on the device at this moment, and how it is set back to that.
static Driver::Step ReturnTo(const std::vector<std::string>& keys) {
  std::vector<std::pair<std::string, std::string>> old;
  // The texts are read when the step is made and written back when it runs, at the title and
  // before the save is chosen.
  for (auto& key : keys) old.emplace_back(key, SaveDataManager::Store().GetText(key));
  return [old](Driver& title) {
    for (auto& [key, text] : old) SaveDataManager::Store().SetText(key, text);
    ComeBack(title);
  };
}

TEST(Leaving, ADeviceThatABackupHasSetBackGetsTheNewerSaveOfTheCloud) {
  // With one login the backup's own login is still in the cloud's list; after 1100 it has dropped
  // out and the two saves seem to have nothing in common.
  for (const int32_t loginsSince : {1, 1100}) {
    SCOPED_TRACE(loginsSince);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.PutAway();
    // Save and account are taken together, as a backup would hold both from the same time.
    const auto returnToBackup = ReturnTo({RepositoryStoreLocal::SaveKey(), UserAccount::SaveKey()});
    game.Restart();
    game.Wait(2);
    LogInOften(game, loginsSince);
    game.Wait(60);
    game.PutAway();
    const uint32_t experience = PlaySession::CurrentHero()->Exp();
    game.Restart({}, returnToBackup);
    // All of the 60 s of play come back, though the device itself has an older save now.
    EXPECT_EQ(PlaySession::CurrentHero()->Exp(), experience);
  }
}

TEST(Leaving, ADeviceThatABackupHasSetBackGetsNoOlderSaveThatAnotherOneHasHandedOverSince) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.LinkAccount();
  game.PutAway();
  const auto returnToBackup = ReturnTo({RepositoryStoreLocal::SaveKey(), UserAccount::SaveKey()});
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  game.Await(game.Battle().SaveToCloud());
  // The tablet's state at this time: newer than the backup, but older than what the first device
  // goes on to play.
  const auto handOver = PrepareHandover(game);
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  game.Wait(60);
  game.PutAway();
  const uint32_t experience = PlaySession::CurrentHero()->Exp();
  // Arrives last although it is the older one. The order of arrival must not decide, but the play
  // that each save contains.
  handOver();
  game.Restart({}, returnToBackup);
  EXPECT_EQ(PlaySession::CurrentHero()->Exp(), experience);
}

TEST(Leaving, WhatAFullDiskHasNotTakenComesBackFromTheCloud) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Battle().SaveRepositoryWithoutServer();
  const std::string lastSave = SaveDataManager::Store().GetText(RepositoryStoreLocal::SaveKey());
  game.Wait(60);
  game.PutAway();
  const uint32_t experience = PlaySession::CurrentHero()->Exp();
  game.Restart({}, [&](Driver& title) {
    // Only the save is set back, the account stays as it was: the disk has refused the one text
    // and taken the other.
    SaveDataManager::Store().SetText(RepositoryStoreLocal::SaveKey(), lastSave);
    Starts::Title(title);
    // No notice is awaited here, unlike in ComeBack: the device gets its own newer save back and
    // no other device was at play.
    title.TapAndGo("start");
    Starts::WaitForBattle(title);
  });
  EXPECT_EQ(PlaySession::CurrentHero()->Exp(), experience);
}

TEST(Leaving, ARaidAndTheQuestionAfterAnAscensionGoAlongToTheOtherDevice) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.LinkAccount();
  ASSERT_TRUE(game.Await(App::Raid()->CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, false, 0)));
  const std::string raid = App::Raid()->CurrentRoomInfo()->RoomId();
  // The note makes the question for hard due, as an ascension does whose answer was never given.
  OpenClaim::Note(OpenClaim::Ascension, std::to_string(game.User().AscendCount()));  // closed before the answer
  game.PutAway();
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  ASSERT_TRUE(App::Raid()->IsRaidEntered());
  EXPECT_EQ(App::Raid()->CurrentRoomInfo()->RoomId(), raid);
  game.DismissUntil([&] { return game.Shows("hard"); }, 30);
  game.Tap("hard");
  game.Tap("yes");
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ComeBack);
  EXPECT_EQ(game.User().LastDifficulty(), 1);
  game.Wait(5);
  // The answer was given on the tablet and has to count here as well, so the note must be gone
  // from the shared save.
  EXPECT_FALSE(game.Shows("hard"));
}

/// As the server's guide tells operators to do it, with or without a word to the running game.
static void RepairGems(BattleGame& game, int32_t gems) {
  const std::string uid = UserAccount::Load()->Uid;
  // The writes go out in this order, and each has to be accepted before the next one: the
  // account's code and status come before the gems, and the code is set once more after them.
  for (auto& [place, value] : {std::pair<std::string, int32_t>{"account/" + uid + "/login_code/1", 1060},
                               {"account/" + uid + "/server_status/1", 1},
                               {"1/userinfo/" + uid + "/UserData/FreeGem", gems},
                               {"account/" + uid + "/login_code/1", 2}}) {
    ASSERT_EQ(AsOperator(game, "PUT", place, std::to_string(value)), 200) << place;
  }
}

TEST(Leaving, WhatAnOperatorHasRepairedStaysSoWhateverTheDeviceHasSavedSince) {
  // The running game is told at once, or has no line and hears of it only at its next start, or
  // hears of it after another device has already started with the repaired save.
  enum Course { TheGameHears, TheLineIsLost, AnotherDeviceComesFirst };
  for (Course course : {TheGameHears, TheLineIsLost, AnotherDeviceComesFirst}) {
    SCOPED_TRACE(course);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.LinkAccount();
    // A number that the device can't reach by itself, so a save that overwrites the repair shows
    // at once.
    const int32_t gems = game.User().FreeGem() + 500;
    if (course != TheGameHears) Network::SetSignal(Network::Signal::None);
    RepairGems(game, gems);
    if (course == TheGameHears) {
      Confirm(game, E_Localize::MoveTitleByAdmin);
      game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
    } else {
      // The game goes on and saves in the meantime, with the old gems and a later time than the
      // repair. That save must not win.
      game.Wait(70);  // and saves on the device
      game.PutAway();
    }
    // The first start after the repair is told of it. Where the tablet has been first, this device
    // only reads that there is a newer save.
    auto notice = E_Localize::RepairUserData;
    if (course == AnotherDeviceComesFirst) {
      game.TakeDevice("tablet");
      game.Restart({}, [&](Driver& title) {
        BattleGame::GiveAccount(title);
        Confirm(title, notice);
        Starts::WaitForBattle(title);
      });
      EXPECT_EQ(game.User().FreeGem(), gems);
      game.TakeDevice("");  // before the other one has sent anything
      notice = E_Localize::AskLatestDeviceDataLoad;
    }
    if (course != TheGameHears) game.Restart({}, Starts::Title);
    game.TapAndGo("start");
    Confirm(game, notice);
    Starts::WaitForBattle(game);
    EXPECT_EQ(game.User().FreeGem(), gems);
    game.PutAway();
    // A plain start once more: the repair must be settled, without another notice and with the
    // same gems.
    game.Restart({}, Starts::NewBattle);
    EXPECT_EQ(game.User().FreeGem(), gems);
  }
}

TEST(Leaving, WithTheServerGoneTheBossIsFoughtAllTheSameAndNobodyIsSentAway) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  line->Spoil(" HTTP");
  const int32_t kills = game.Battle().MonsterKill();
  game.Wait(20);
  // The idle waves need no server, so the kills go on rising.
  EXPECT_GT(game.Battle().MonsterKill(), kills);

  game.Skip(TimeSpan::FromHours(1));  // the cloud's save is due
  // Windows about the line may have opened after the skipped hour; they have to be gone before the
  // boss can be tapped.
  game.DismissUntil([&] { return !App::Popup()->IsPopup(); });
  game.Tap("boss");
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 20, "the boss");
  game.Tap("pause");
  // The save has to give up by itself within 30 s and return false instead of hanging or sending
  // the player away.
  EXPECT_FALSE(game.Await(game.Battle().SaveToCloud(), 30));
  game.Wait(5);
  EXPECT_FALSE(App::Popup()->IsPopup());
  EXPECT_TRUE(game.IsOn(&DataWorld::IsBossStage));
  game.TakeErrors();
}

TEST(Leaving, NobodyIsSentAwayWhileOnlyTheProxyOfTheServerAnswers) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  game.Tap("more");  // or nobody would be there to be told
  line->Spoil(" HTTP", FaultyLine::Fault::ServerDown);
  auto save = game.Battle().SaveToCloud();
  // Waits for whichever comes first, the end of the save or a window, so that a wrong window isn't
  // missed by the check that follows.
  game.WaitUntil([&] { return save.IsDone() || App::Popup()->IsPopup(); }, 30, "its end");
  EXPECT_FALSE(App::Popup()->IsPopup());

  auto check = ReceiptCheck::SendAsync("hollow_gems_1", "paid");
  // A receipt that can't be checked leads to a question and not to the title. After "no" the check
  // ends as unanswered, neither accepted nor refused.
  game.WaitUntil([&] { return game.Shows(Localize::Get("AskNetworkRetry")); }, 30, "the question");
  game.Tap("no");
  EXPECT_EQ(game.Await(check), ReceiptCheck::Verdict::Unanswered);
  EXPECT_TRUE(BattleManager::IsExist());
  game.TakeErrors();
}

TEST(Leaving, WhoIsSentToTheTitleOnTheWayIntoABattleStaysThere) {
  BattleGame game(Starts::FirstWorldBattle);
  const auto dungeon = WorldMaster::By<&WorldMaster::WorldType>("FarmingDungeon").First();
  IScreenMoves::Current().MoveToSceneForSpecialWorld(dungeon->World).Forget();
  // The way into the dungeon has begun but isn't finished, so two changes of scene are under way
  // at once.
  game.Wait(0.2);
  IScenes::Current().ToTitle();
  game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
  // Time for the dungeon's loading to come to its end, which must not put a battle over the title.
  game.Wait(5);
  EXPECT_TRUE(game.Shows("start"));
  EXPECT_FALSE(BattleManager::IsExist());
}

TEST(Leaving, TheBattlesMusicDoesNotGoOnAtATitleThatWaitsForTheServer) {
  std::optional<FaultyLine> line;
  BattleGame game(NewBattleOver(line));
  game.PassTutorial();
  // If no music were playing here, the silence checked below would mean nothing.
  ASSERT_TRUE(App::Sound()->IsPlayingBGM());
  line->Spoil(" HTTP");
  IScenes::Current().ToTitle();
  // The title first tries to reach the server and gives up later, hence the long limit. Until then
  // the battle's music has to have ended.
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::RemoteConfigError)); }, 120, "word of it");
  game.Wait(3);
  EXPECT_FALSE(App::Sound()->IsPlayingBGM());

  line->Spoil("");
  game.TapAndGo("yes");
  // After the retry on a good line the title has what it needs, and music plays again.
  game.WaitUntil([] { return App::Sound()->IsPlayingBGM(); }, 30, "the title's own music");
  game.TakeErrors();
}

TEST(Leaving, CoinsThatStillFlyAtABossesEndCountForWhoeverLeaves) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  game.Hero()->Status()->SetNoDieMode();
  game.DismissUntil([] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, 180);
  FieldDropManager& drops = *game.Battle().FieldDrop();
  drops.Clear();  // of what may lie there for the fight alone, such as a heart
  for (int32_t i = 0; i < 20; ++i) drops.DropCoin(game.Hero()->Position());
  int32_t pickedUp = 0;
  const Subscription count = drops.OnGetCoin().Subscribe([&] { ++pickedUp; });
  // Leaving collects at once what is still in the air, within this call and without a frame in
  // between.
  BattleFlow::Current()->SendLeaving();
  // The subscription counts each coin that is picked up, and the field has to be empty afterwards.
  EXPECT_GE(pickedUp, 20);
  EXPECT_FALSE(drops.IsExistFieldDrop());
}

TEST(Leaving, WhoIsSentToTheTitleWhileTheScreenGoesDarkReadsWhy) {
  BattleGame game(Starts::FirstWorldBattle);
  New<BattleStartUseCase>()->BattleStartAsync(false, false, E_StartPanel::None).Forget();  // as behind a league battle
  // Comes while the change of scene is already darkening the screen, so the notice has to survive
  // that change and be answerable after it.
  App::Device()->MoveTitleByAdmin(1, false).Forget();
  game.Wait(3);
  game.Tap("ok");
  game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
}

TEST(Leaving, AResultThatIsKnownOnlyAtTheTitleDoesNotCoverIt) {
  BattleGame game(Starts::LateBattle);
  auto isUndying = [](auto& world) { return world.WorldType() == E_WorldType::NoDieBoss; };
  const auto undying = WorldMaster::By<&WorldMaster::WorldType>("NoDieBoss").First();
  IScreenMoves::Current().MoveToSceneForSpecialWorld(undying->World).Forget();
  game.WaitUntil([&] { return game.IsOn(isUndying); }, 20, "the undying boss");
  game.Wait(2);
  // Strikes at each check until the battle ends, and so also ends a hero who gets up again.
  auto fall = [&] {
    game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);  // again where a skill has saved the hero
    return game.Battle().Phase() == BattlePhase::Ending;
  };
  game.WaitUntil(fall, 10, "the end");
  // The result is asked for on a silent line, so no answer can come before the title is reached.
  Network::SetSignal(Network::Signal::Silent);
  game.Wait(1);
  IScenes::Current().ToTitle();
  game.WaitUntil(game.IsUp<ScTitlePresenter>, 10, "the title");
  Network::SetSignal(Network::Signal::Good);
  // The answer may arrive now. It belongs to a battle that is gone, so its window must not open
  // over the title.
  game.Wait(20);
  EXPECT_FALSE(game.Shows("modeResult"));
  game.TakeErrors();
}

TEST(Leaving, WhateverLeadsToTheTitleKeepsWhatWasWonAndTheTimeAwayCounts) {
  struct Way {
    const char* Name;
    void (*Leave)(BattleGame&);
    // Whether what was won since the last save is kept. An operator may have changed the save in
    // the cloud, so there the unsaved rest is given up.
    bool IsKept = true;
  };
  const Way ways[] = {{"the back key",
                       [](BattleGame& game) {
                         game.Back();
                         game.Tap("yes");
                       }},
                      {"an error", [](BattleGame&) { IScenes::Current().ToTitle(); }},
                      {"an operator, who may have changed the save",
                       [](BattleGame&) { App::Device()->MoveTitleByAdmin(1, false).Forget(); }, false}};
  for (auto& [name, leave, isKept] : ways) {
    SCOPED_TRACE(name);
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    game.Battle().SaveRepositoryWithoutServer();
    const int64_t savedCoins = game.User().Coin();
    const uint32_t savedExperience = PlaySession::CurrentHero()->Exp();
    // Waits until both coins and experience are above the saved state. Otherwise kept and given up
    // couldn't be told apart.
    game.WaitUntil(
        [&] { return game.User().Coin() > savedCoins && PlaySession::CurrentHero()->Exp() > savedExperience; });
    const int64_t coins = isKept ? game.User().Coin() : savedCoins;
    const uint32_t experience = isKept ? PlaySession::CurrentHero()->Exp() : savedExperience;
    const int32_t chests = App::Repository()->Treasure()->GetAll().Count();
    // Dropped right before leaving, so it is still in the air when the battle ends.
    DropChest(game);
    leave(game);
    if (!isKept) game.Tap("ok");
    game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
    EXPECT_FALSE(BattleManager::IsExist());
    // The hour passes at the title, with no battle running, and still has to be paid as time away.
    game.Skip(TimeSpan::FromHours(1));
    game.Wait(3);
    game.TapAndGo("start");
    game.WaitUntil([&] { return game.Shows("claim"); }, 20, "the reward");
    EXPECT_GE(game.User().Coin(), coins);
    EXPECT_GE(PlaySession::CurrentHero()->Exp(), experience);
    // Compared before the reward is claimed, so its coins don't disturb. Equal to the saved count
    // means that the rest was given up, which is right only for the operator's case.
    EXPECT_EQ(game.User().Coin() == savedCoins, !isKept);
    // The flag counts as a number: one more chest where the winnings are kept, none otherwise.
    EXPECT_EQ(App::Repository()->Treasure()->GetAll().Count(), chests + isKept);
  }
}

TEST(Leaving, AKillCostsTenSecondsOfTheIdleStageAtMost) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Wait(60);
  const int64_t coins = game.User().Coin();
  ASSERT_GT(coins, 0);
  // Two seconds more than the ten that may be lost, so at least one save has to lie after the
  // count was taken.
  game.Wait(12);
  game.Restart();
  EXPECT_GE(game.User().Coin(), coins);
}

TEST(Leaving, AClockThatIsSetBackDuringPlayCostsNeitherSavesNorEnergy) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const auto energy = PlaySession::CurrentEnergy();
  PlayWithTheClockADayAhead(game, [&] {
    game.Wait(30);
    // The points are used while the clock is a day ahead, so the time noted for them lies in the
    // future once it is set right.
    EXPECT_TRUE(energy->UsePoint(10));
  });
  game.Wait(60);
  // Neither refilled by the day that never was nor by the minute of play: the maximum less the 10
  // used.
  EXPECT_EQ(energy->GetPointByTimeElapsed(), energy->MaxPoint() - 10);
  const int64_t coins = game.User().Coin();
  game.Wait(12);
  game.Restart();
  // Saving must go on although the last save from the time ahead bears a later hour than the
  // present one.
  EXPECT_GE(game.User().Coin(), coins);
}

// IsOn comes first, since it also makes sure that there is a battle to ask.
static bool IsInRush() { return BattleGame::IsOn(&DataWorld::IsBossStage) && BattleGame::Battle().IsBossRushMode(); }

/// Into a rush in which each victory leads one stage further.
static void AscendIntoRush(BattleGame& game) {
  // Has to be set before the ascension, which decides where the rush begins, how far a victory
  // leads and how strong the enemies are.
  SetConfig("AscendBackStageRate", 0.2);
  SetConfig("AscendJumpStage", 1);
  for (auto key : {"EnemyPowHp", "EnemyPowAttack"}) SetConfig(key, 1);
  game.Ascend();
  game.DismissUntil(IsInRush, 60);
}

static void WinOnceInRush(BattleGame& game) {
  const int32_t first = game.User().LastAscendStage();
  // The stage rises with a victory; waiting for the rush as well makes sure that the next fight
  // has begun.
  game.WaitUntil([&] { return IsInRush() && game.User().LastAscendStage() > first; }, 120, "the second stage");
}

constexpr int32_t scrollItem = 20;
static int64_t CountScrolls() { return New<UserItemUseCase>()->GetModel(scrollItem)->Count(); }

static void FindScrolls(BattleGame& game) {
  auto find = New<UserTreasureEntity>();
  // A thousand at once, far more than falls by itself, so these scrolls can be recognised in a
  // count or a log.
  find->ItemType = int32_t(E_ItemType::Item), find->ItemId = scrollItem, find->ItemValue = 1000;
  game.Battle().FieldDrop()->DropTreasureAsync(Vec3(0), find).Forget();
}

TEST(Leaving, ABossRushGoesOnWhereItStoodHoweverTheGameIsLeftAndEndsOnce) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.LinkAccount();
  game.User().Saved().BestRecordWorld = 9;  // where hard is open a rush pays no coins
  AscendIntoRush(game);
  WinOnceInRush(game);
  // Each way of leaving below has to lead back to this stage, and the lost rush at the end must
  // leave the player here too.
  const int32_t reached = game.Battle().DataWorld()->CurrentStage();
  auto comeBack = [&] {
    game.WaitUntil([&] { return game.Shows("start"); }, 20, "the title");
    game.Wait(3);
    game.TapAndGo("start");
  };
  Ledger ledger;
  ledger.Look();
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"a kill, which undoes the fight and its time",
       [&] {
         ledger.ExpectTheSave();
         // Moves the clock of the fight forward before the kill. As the kill undoes the fight, the
         // time left has to be the one from before this change.
         game.Battle().SetPlayTime(20);
         game.Wait(0.1);
         OptionSaveData::Instance()->Save();
         game.Restart();
       }},
      {"closing the game",
       [&] {
         game.PutAway();
         ledger.ExpectTheSave();
         game.Restart();
       }},
      {"the back key",
       [&] {
         game.Back();
         EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::AskTitle)));
         game.Tap("yes");
         comeBack();
       }},
      {"an error",
       [&] {
         IScenes::Current().ToTitle();
         comeBack();
       }},
      {"another device", [&] {
         game.PutAway();
         // The ledger looks after the close, so it compares with what was really saved last and
         // not with the state a moment before.
         ledger.ExpectTheSave();
         game.TakeDevice("tablet");
         game.Restart({}, BattleGame::SignIn);
       }}};
  for (auto& [name, leave] : ways) {
    SCOPED_TRACE(name);
    // Noted before each way anew, because the rush goes on for a little between two of them.
    const float timeLeft = game.Battle().Clock().RemainTimeForBossRush();
    const int64_t scrolls = CountScrolls(), coins = game.User().Coin();
    constexpr int32_t flying = 200;  // more than fall meanwhile
    const int64_t value = flying * game.Battle().DataWorld()->BaseCoin();
    FindScrolls(game);
    // Scrolls and coins are both in the air when the game is left, and each way but the kill has
    // to bring them in.
    for (int32_t i = 0; i < flying; ++i) game.Battle().FieldDrop()->DropCoin(game.Hero()->Position());
    leave();
    game.WaitUntil(IsInRush, 20, "the rush");
    ledger.Look();
    // The first way is the kill, which undoes what the fight has brought, so nothing is expected
    // there but the stage and the time.
    if (name != ways[0].first) {
      EXPECT_GE(CountScrolls(), scrolls + 1000);
      EXPECT_GE(game.User().Coin(), coins + value);
    }
    EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), reached);
    // Three seconds of tolerance for the time that passes between the start of the fight and this
    // look.
    EXPECT_NEAR(game.Battle().Clock().RemainTimeForBossRush(), timeLeft, 3);
  }
  game.Tap("pause");
  game.Tap("giveUp");
  EXPECT_TRUE(game.Shows(Localize::Get("BattleQuitRush")));
  // The warning is only read; the rush then goes on, so that it can end by its own clock.
  game.Tap("no");
  game.Tap("pauseView/resume");

  // More than a rush may last, so the defeat comes from the clock. The kill follows while its
  // result shows, and the next start must not open the rush again.
  game.Battle().SetPlayTime(600);
  game.DismissUntil(game.IsUp<GameOverPanel>, 20);
  game.Restart({}, Starts::LateBattle);
  EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));
  EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), reached);
}

TEST(Leaving, WhoGivesUpABossRushKeepsTheCoinsInTheAir) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.User().Saved().BestRecordWorld = 9;  // where hard is open a rush pays no coins
  AscendIntoRush(game);
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Fighting; }, 30, "the fight");
  game.Tap("pause");
  game.Tap("giveUp");
  constexpr int32_t flying = 200;
  const int64_t coins = game.User().Coin(), value = flying * game.Battle().DataWorld()->BaseCoin();
  // Dropped while the question is open, after the count was taken, so they are still on their way
  // when the player says yes.
  for (int32_t i = 0; i < flying; ++i) game.Battle().FieldDrop()->DropCoin(game.Hero()->Position());
  game.TapAndGo("yes");
  game.DismissUntilIdle();
  // The 200 coins count at their base worth: at 2 each, the player has to have at least 400 more.
  EXPECT_GE(game.User().Coin(), coins + value);
}

TEST(Leaving, TheLogOfALostBossRushListsWhatAllItsStagesHaveBrought) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  AscendIntoRush(game);
  // Found in the first stage of the rush, while the defeat comes in a later one. The log must
  // therefore collect over stages and not start anew with each.
  FindScrolls(game);
  WinOnceInRush(game);

  game.Battle().SetPlayTime(600);
  Ref<UserLogItemEntity> defeat;
  auto isLogged = [&] {
    auto isDefeat = [](auto& record) { return record->Ev == int32_t(E_LogEvent::GameOver); };
    // The assignment keeps the record that ends the wait, so the check below looks at the same
    // one.
    return bool(defeat = App::LogRepository()->GetItemAll().Find(isDefeat));
  };
  game.DismissUntil(isLogged, 20);
  // At least 1000, because the enemies may have dropped some scrolls of their own.
  EXPECT_TRUE(defeat->It.Find([](auto& item) { return item->Id == scrollItem && item->Cnt >= 1000; }));
}
