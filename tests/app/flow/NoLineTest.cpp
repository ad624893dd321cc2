/*
 * Plays, buys, upgrades and saves while the network is gone (Signal::None) or dead
 * (Signal::Silent), and checks that play goes on and the cloud catches up once the signal is good.
 * Each test builds its own BattleGame, brings it to the point in question and then changes the
 * signal. The signal belongs to Network and not to the game object, so each test sets it back to
 * Good before it ends. The seconds given to waits are part of what is tested: a dead line may cost
 * a long wait once, and later calls have to give up at once.
 */
#include "app/flow/BattleGame.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattlePhase.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/shop/DataShop.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Calendar.h"
#include "engine/net/Network.h"
#include "framework/network/ConnectingCounter.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/hero/HeroMaster.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/equipment/rune/RunePrices.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/shop/ShopProcess.h"

namespace {
/// A hero who beats whatever comes.
void Win(BattleGame& game, int32_t seconds) {
  // Seconds count also while there is no battle or its phase is not Fighting, so the call lasts
  // the given time however many battles end within it.
  for (int32_t second = 0; second < seconds; ++second) {
    game.Wait(1);
    if (!BattleManager::IsExist() || game.Battle().Phase() != BattlePhase::Fighting) continue;
    // Runs over a copy, so that enemies who leave the field as they fall don't disturb the loop.
    for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) game.Fell(*enemy);
  }
}

// A story can still lie over the parking stage, so both conditions have to hold at the same moment
// before a test may tap the controls beneath.
void WaitForQuiet(BattleGame& game) {
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage) && !game.Ui().Panel()->IsStoryShow(); });
  game.Wait(2);
}

// The button belongs to the screen under the screen saver, so the automatic battle is switched on
// before that is shown.
void BeginTheNight(BattleGame& game, bool rests) {
  WaitForQuiet(game);
  game.Tap("autoBattle");
  if (rests) game.Ui().ShowScreenSaver(0);
}
}  // namespace

// A day is played as six rounds, at hours 0, 4, 8, 12, 16 and 20: a minute of fights, then a jump
// of four hours. The whole day runs once for each kind of bad line.
TEST(NoLine, TheAutomaticBattleGoesOnForADayAndTheCloudHasItAfterwards) {
  for (auto [signal, rests] : {std::pair{Network::Signal::None, true}, {Network::Signal::Silent, false}}) {
    SCOPED_TRACE(rests ? "no network, behind the screen saver" : "a dead line, on the lit screen");
    BattleGame game(Starts::FirstWorldBattle);
    BeginTheNight(game, rests);
    Network::SetSignal(signal);
    for (int32_t hour = 0; hour < 24; hour += 4) {
      // A round can begin or end between two battles, when there is no instance to ask for its
      // stage. Both readings therefore wait for one first.
      game.WaitUntil(BattleManager::IsExist, 10, "the next battle");
      const int32_t stage = game.Battle().DataWorld()->CurrentStage();
      Win(game, 60);
      game.WaitUntil(BattleManager::IsExist, 10, "the next battle");
      EXPECT_GT(game.Battle().DataWorld()->CurrentStage(), stage) << "in hour " << hour;
      // Holds in each round, so requests that fail can't add up over the day.
      EXPECT_LE(ConnectingCounter::ConnectCount(), 1) << "what can't be sent piles up";
      game.Skip(TimeSpan::FromHours(4));
    }
    Network::SetSignal(Network::Signal::Good);
    // Taken after the line is back: a save stamped before this moment can't satisfy the last
    // check.
    const int64_t back = App::Ntp()->UnixTimeMs();
    Win(game, 30);
    // Makes a cloud save due, for which the tests below skip six minutes. The fights after it give
    // the game time to send it.
    game.Skip(TimeSpan::FromMinutes(11));
    Win(game, 70);
    EXPECT_FALSE(App::Popup()->IsPopup());
    EXPECT_GT(game.Await(New<DB_UserDataUseCase>()->GetAsync())->SaveTs, back);
  }
}

TEST(NoLine, WhoPlaysByHandCallsTheBossAllTheSame) {
  BattleGame game(Starts::FirstWorldBattle);
  game.Skip(TimeSpan::FromMinutes(6));  // the next save is due in the cloud
  Network::SetSignal(Network::Signal::None);
  // With a save due and no network, the way to the boss must neither wait for the cloud nor end in
  // a popup.
  game.GoToBoss();
  EXPECT_FALSE(App::Popup()->IsPopup());
  Network::SetSignal(Network::Signal::Good);
}

TEST(NoLine, WhoPlaysOnADeadLineWaitsForItOnceAndIsNotSentAway) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  game.Tap("more");
  Network::SetSignal(Network::Signal::Silent);
  // The first save may use up to 30 seconds to find out that the line is dead. The second gets one
  // second, so it has to fail by what the first has learned.
  EXPECT_FALSE(game.Await(game.Battle().SaveToCloud(), 30));
  EXPECT_FALSE(game.Await(game.Battle().SaveToCloud(), 1));
  EXPECT_FALSE(App::Popup()->IsPopup());

  game.Tap("settings");
  game.Wait(1);
  // A save asked for by hand is answered in a window, unlike the two calls above, which leave no
  // popup. The same button has to work again as soon as the line is back.
  game.Tap("save");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)); }, 30, "the answer");
  game.Tap("ok");
  Network::SetSignal(Network::Signal::Good);
  game.Tap("save");
  game.WaitUntil([&] { return game.Shows(Localize::Get("GameSaved")); }, 5, "the answer");
}

TEST(NoLine, WhatIsBoughtOnADeadLineIsThereAtOnceAndInTheCloudLater) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  game.User().AddGem(10000, false);
  // Starts the purchase, confirms it and returns how long it then took. The process has to run
  // before the tap, as it brings up the button, and the clock starts after the tap, so the result
  // holds just the wait for the line. Clock::Real keeps the scale of game time out of it.
  const auto secondsToBuyCoins = [&] {
    auto purchase = ShopProcessBase::Create(New<DataShop>(3101))->ProcessAsync(true);
    game.Tap("pay");
    const double begin = Time::Now(Clock::Real);
    EXPECT_TRUE(game.Await(purchase).Success);
    return Time::Now(Clock::Real) - begin;
  };
  Network::SetSignal(Network::Signal::Silent);
  // The order matters: the first purchase pays for finding out, with more than five seconds, and
  // the second and SaveGains profit from it. All purchases succeed, whether the cloud hears of
  // them or not.
  EXPECT_GT(secondsToBuyCoins(), 5) << "nobody knows yet that the line is dead";
  EXPECT_LT(secondsToBuyCoins(), 1);
  EXPECT_FALSE(game.Await(New<DB_UserDataUseCase>()->SaveGains(), 1));  // of chests, fusion and event passes

  Network::SetSignal(Network::Signal::Good);
  EXPECT_LT(secondsToBuyCoins(), 1);
  game.Wait(5);
  // The cloud's count must match the game's, which already includes what was done on the dead
  // line.
  EXPECT_EQ(game.Await(New<DB_UserDataUseCase>()->GetAsync())->UserData->FreeGem, game.User().FreeGem());
}

TEST(NoLine, AHeroGrowsBeforeTheCloudHasAnswered) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  const auto hero = PlaySession::CurrentHero();
  // Hands over just what the first level costs, item by item from the hero's own price group, so
  // that the tap on "up" can't fail for want of material.
  const DataPayGroup prices(hero->DataCharacter()->Master()->GrowPayGroupId);
  for (auto& item : prices.GetLevel(1)->PayItems()) New<UserItemUseCase>()->Add(item->ItemId(), item->Count());
  game.Open<CharacterDetailPopup>(hero);
  const std::string before = game.TextOf("growLevel");

  Calendar::Skip(TimeSpan::FromMinutes(6));  // the next save is due in the cloud, and the player's is the first
  // Stamped after the skip, the automatic save counts as just made and doesn't get in ahead of the
  // one that the tap sets off.
  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::AUTO_SAVE);
  Network::SetSignal(Network::Signal::Silent);
  game.Tap("up");
  // Two seconds are less than the five that a dead line takes at least to be noticed in the
  // purchase test, so a changed level can't have waited for the cloud.
  game.Wait(2);
  EXPECT_NE(game.TextOf("growLevel"), before);
  Network::SetSignal(Network::Signal::Good);
}

TEST(NoLine, ARuneSlotOpensBeforeTheCloudHasAnswered) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  game.User().AddGem(RunePrices::Slot(1), false);
  game.Open<EquipRunePopup>(0);
  // If the slot were open from the start, the check at the end would prove nothing.
  ASSERT_TRUE(game.Shows("slot2/closed"));
  Network::SetSignal(Network::Signal::Silent);
  for (const char* control : {"slot2", "yes"}) game.Tap(control);
  game.Wait(1);
  EXPECT_FALSE(game.Shows("slot2/closed"));
  Network::SetSignal(Network::Signal::Good);
}

TEST(NoLine, NoTapOnTheRollIsLostWhileTheCloudGetsARareTrait) {
  BattleGame game(Starts::LateBattle);
  WaitForQuiet(game);
  for (auto& row : SimpleLevelTableMaster::GetList()) {
    // The comparison gives 1 for level 3 and 0 for the other levels of the group, which leaves the
    // roll no other level to land on. The first roll thus brings a rare trait.
    if (row->GroupKey == 101) row->Value = row->Level == 3;
  }
  game.User().SetAbilitySlot(3);
  game.Open<VarkelUpgradePopup>();
  game.Tap("traitTab");
  Network::SetSignal(Network::Signal::Silent);
  game.Tap("roll");
  // Comes without a pause, while the first roll is still with the silent cloud. It must not be
  // dropped: it has to bring up the question whether the rare trait may go.
  game.Tap("roll");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::AskVarkelAbilityRareChange)));
  Network::SetSignal(Network::Signal::Good);
}

TEST(NoLine, WithNobodyThereADeadLineHoldsNoMoreThanOneSaveThatMustBeInTheCloud) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  Network::SetSignal(Network::Signal::Silent);
  game.Wait(5);  // nobody touches the screen
  // The first save may wait for the line, up to 30 seconds. The two after it must give up within
  // one.
  for (int32_t longest : {30, 1, 1}) EXPECT_FALSE(game.Await(game.Battle().SaveToCloud(), longest));
  Network::SetSignal(Network::Signal::Good);
  // The result of this save doesn't matter, as the line may still be taken for dead. It gives the
  // game a reason to try, and five seconds later a save has to succeed.
  game.Battle().SaveToCloud().Forget();
  game.Wait(5);
  EXPECT_TRUE(game.Await(game.Battle().SaveToCloud(), 5));
}

TEST(NoLine, WhoIsThereReadsOfItUntilTheLineIsBackOrNobodyIsThereAnyMore) {
  BattleGame game(Starts::FirstWorldBattle);
  for (bool comesBack : {true, false}) {
    WaitForQuiet(game);  // the hero has fought for minutes, and somebody may have to say something
    // The tap shows that somebody is there, which decides whether the save waits with a message or
    // gives up.
    game.Tap("more");
    Network::SetSignal(Network::Signal::None);
    auto save = game.Battle().SaveToCloud();
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)); }, 5, "word of it");
    game.Wait(60);
    // After a minute without network the save is still open: as long as the player may be there,
    // it neither fails nor ends.
    EXPECT_FALSE(save.IsDone());
    if (comesBack) Network::SetSignal(Network::Signal::Good);
    // comesBack is also the expected result: true once the line returns, false when it stays away
    // and the save gives up because nobody has touched the screen for long enough.
    EXPECT_EQ(game.Await(save, 300), comesBack);
    game.Wait(1);
    EXPECT_FALSE(App::Popup()->IsPopup());
    EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));
    Network::SetSignal(Network::Signal::Good);
  }
}

TEST(NoLine, AQuestThatCannotBeClaimedYetHoldsNobodyAndWaitsForTheNextTap) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  // Asks for the current quest each time, since a claim puts another in its place and a model kept
  // from before would be the old one.
  const auto quest = [&] { return game.Battle().Mission()->CurrentQuest()->Model(); };
  const int32_t id = quest()->MissionId();
  quest()->Set(quest()->Data()->TargetValue());
  for (auto signal : {Network::Signal::None, Network::Signal::Silent}) {
    Network::SetSignal(signal);
    // A request for the time that fails takes away the clock's validity, and without that the
    // claim is answered with InvalidTime.
    App::Ntp()->GetTimestamp();  // as a game does that comes back to the front
    game.Tap("quest");
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::InvalidTime)); }, 12, "word of the clock");
    EXPECT_EQ(ConnectingCounter::ConnectCount(), 0);
    game.Tap("ok");
    game.Wait(1);
    // The refused claim has left the quest in place, still complete, so the last tap can claim it
    // without any further progress.
    EXPECT_EQ(quest()->MissionId(), id);
  }
  Network::SetSignal(Network::Signal::Good);
  // A good signal alone is not enough: the claim needs the clock to have its answer again.
  game.WaitUntil([] { return App::Ntp()->IsCached(); }, 20, "the clock");
  game.Tap("quest");
  game.Wait(1);
  EXPECT_GT(quest()->MissionId(), id);
}

TEST(NoLine, WhoHasOnlyLookedAtAnotherAppPlaysOnSoon) {
  BattleGame game(Starts::FirstWorldBattle);
  WaitForQuiet(game);
  for (auto signal : {Network::Signal::None, Network::Signal::Silent}) {
    Network::SetSignal(signal);
    game.Leave(TimeSpan::FromMinutes(1));
    // No network is known at once, so a tenth of a second must do. A silent line has to be waited
    // for, but after 3.1 seconds nothing may be connecting any more.
    game.Wait(signal == Network::Signal::None ? 0.1 : 3.1);
    EXPECT_EQ(ConnectingCounter::ConnectCount(), 0);
    game.Wait(20);
    EXPECT_FALSE(App::Popup()->IsPopup());
  }
  Network::SetSignal(Network::Signal::Good);
}
