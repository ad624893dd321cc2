/*
 * Plays the event passes, the advert buffs and the monthly passes through their windows, down to
 * cancelled purchases, skipped adverts, battles that change underneath and kills of the game. A
 * test starts its own ShopGame, sets points or experience straight on the models, opens a window,
 * taps controls by their path and then reads labels, user data or the model. Where a test restarts
 * before it asserts, it checks what was saved and not what was in memory. Models belong to the
 * battle that runs, so they are looked up again after a restart or a new battle.
 */
#include <cmath>

#include "app/flow/NextBattle.h"
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/EventPassHandler.h"
#include "battle/missions/EventPassManager.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/store/IAPManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/Item.h"
#include "domain/userdata/log/LogEntities.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/TimeSpan.h"
#include "engine/net/Network.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/text/Localize.h"
#include "tools/testplayer/Hands.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/ScriptedAdverts.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/EventSelection.h"
#include "ui/main/side/SideMenu.h"
#include "ui/shop/ShopGame.h"
#include "ui/shop/passes/AdsBuffButton.h"
#include "ui/shop/passes/BuffAdsPopup.h"
#include "ui/shop/passes/EventPassListView.h"
#include "ui/shop/passes/EventPassPanel.h"
#include "ui/shop/passes/MonthlyFeePopup.h"

namespace {
// Asks the battle manager at each call, so the model is that of the present battle; a Ref kept
// across a restart or GoToNextBattle would still point at the earlier one. A battle must be
// running.
Ref<UserEventPassModel> RunningEventPass(int32_t key) {
  return BattleManager::Instance()->EventPassManager()->Get(key)->Model();
}
}  // namespace

TEST(EventPassWindow, AStepIsClaimedOnceAndPaidLinesWantTheirOwnPass) {
  ShopGame game(Starts::FirstWorldBattle);
  // 100 points reach step 0 but not step 1. The free cell of step 1 is thus refused for its
  // points, and the paid cell of step 0 for the pass alone.
  RunningEventPass(1)->Set(100);
  game.Await(EventPassPanel::Open(RunningEventPass(1)));
  const int32_t gems = game.User().Gem();
  const auto isRefused = [&](const char* cell, E_Localize why) {
    game.Tap(cell);
    EXPECT_TRUE(game.Shows(Localize::Get(why))) << cell;
    game.Tap("ok");
  };
  isRefused("steps/1/free", E_Localize::ErrorEventPassNotEnoughPoint);
  isRefused("steps/0/paid", E_Localize::NeedEventPass);
  game.DoubleTap("steps/0/free");
  game.TakeGoods();
  EXPECT_EQ(game.User().Gem(), gems + 20);

  game.TapAndGo("offers/buy");
  game.AnswerDevice("buy");
  game.Tap("ok");
  EXPECT_FALSE(game.Shows("offers/buy") || game.Shows("steps/0/paid/lock"));
  EXPECT_TRUE(game.Shows("steps/0/second/lock"));
  isRefused("steps/0/second", E_Localize::NeedEventPass);
  game.Tap("steps/0/paid");
  game.TakeGoods();

  game.Restart();
  // 20 from the free cell and 50 from the paid one, read after the restart. IsRewarded takes the
  // step's index, which is 1 for the cell at place 0, and then the line.
  EXPECT_EQ(game.User().Gem(), gems + 70);
  EXPECT_TRUE(RunningEventPass(1)->IsRewarded(1, 0) && RunningEventPass(1)->IsRewarded(1, 1));
}

TEST(EventPassWindow, ATapClaimsOneStep) {
  ShopGame game(Starts::FirstWorldBattle);
  const Ref<UserEventPassModel> pass = RunningEventPass(1);
  pass->Set(pass->Data()->RewardMasters().Items()[4]->NeedPoint);
  game.Await(EventPassPanel::Open(pass));
  ASSERT_EQ(pass->WaitingRewards().Count(), 5);
  game.DoubleTap("steps/4/free");
  game.TakeGoods();
  EXPECT_EQ(pass->WaitingRewards().Count(), 4);
  // The list stands at the later steps, with the first out of sight; the tap on "waiting" brings
  // it into view.
  EXPECT_FALSE(game.Shows("steps/0"));
  game.Tap("waiting");
  EXPECT_TRUE(game.Shows("steps/0"));
  game.Restart();
  EXPECT_EQ(RunningEventPass(1)->WaitingRewards().Count(), 4);
}

TEST(EventPassWindow, ATapOnTheNextStepEndsTheRewardBeforeAndClaimsOnlyWhatIsDue) {
  ShopGame game(Starts::FirstWorldBattle);
  const Ref<UserEventPassModel> pass = RunningEventPass(1);
  pass->Set(pass->Data()->RewardMasters().Items()[1]->NeedPoint);
  game.Await(EventPassPanel::Open(pass));
  game.Tap("waiting");
  // Places are taken before a reward covers the list. The taps below go to these points on the
  // screen, whatever lies on top there.
  const auto placeOf = [&](const char* cell) { return *game.Sight().TryReach(*game.Find(cell)); };
  const Vec2 next = placeOf("steps/1/free"), locked = placeOf("steps/1/paid");
  game.TapAndGo("steps/0/free");
  // First round: the tap ends the reward of step 0 and claims step 1 beneath it. Second round: the
  // tap ends that reward and lands on the paid cell, which is locked and must neither claim nor
  // bring up a refusal.
  for (const Vec2 place : {next, locked}) {
    game.WaitUntil([] { return PanelManager::Instance()->IsShowRewardPanel(); }, 2, "the reward");
    game.Wait(0.5);
    Pointer::Tap(place);
    game.Wait(0.2);
  }
  game.Wait(1);
  EXPECT_TRUE(pass->WaitingRewards().empty());
  EXPECT_FALSE(PanelManager::Instance()->IsShowRewardPanel() || game.Shows("ok"));
}

TEST(EventPassWindow, ATapThatComesTooLateForARewardBuysNoPass) {
  ShopGame game(Starts::FirstWorldBattle);
  RunningEventPass(1)->Set(100);
  game.Await(EventPassPanel::Open(RunningEventPass(1)));
  const Vec2 buy = *game.Sight().TryReach(*game.Find("offers/buy"));
  game.TapAndGo("steps/0/free");
  game.WaitUntil([] { return PanelManager::Instance()->IsShowRewardPanel(); }, 2, "the reward");
  game.WaitUntil([] { return !PanelManager::Instance()->IsShowRewardPanel(); }, 4, "its end");
  // 0.4 seconds after the reward has gone, a tap still counts as meant for it and must not reach
  // the buy button.
  game.Wait(0.4);
  Pointer::Tap(buy);
  game.Wait(1);
  EXPECT_FALSE(Scenes::FindFirst<DeviceSheet>());
  // The same point a second later does open the store, which proves that the first tap was held
  // off and did not simply miss.
  Pointer::Tap(buy);
  game.Wait(1);
  EXPECT_TRUE(Scenes::FindFirst<DeviceSheet>());
  game.AnswerDevice("cancel");
}

TEST(EventPassWindow, ItsButtonIsMarkedWhileRewardsOrTrialsWaitThere) {
  ShopGame game(Starts::FirstWorldBattle);
  auto& ui = *BattleUI::Instance();
  const auto isMarked = [&] {
    EventSelection::CheckEventNew(ui);
    return ui.Side("events").IsNew();
  };
  EXPECT_TRUE(isMarked());
  // With their keys entered in the new flags and their points at 0, the passes give no reason for
  // a mark, which leaves the trials as the one thing under test.
  for (auto& pass : BattleManager::Instance()->EventPassManager()->GetAll()) {
    App::NewFlag()->AddEventNew(pass->Model()->Key());
    pass->Model()->Set(0);
  }
  EXPECT_FALSE(isMarked()) << "by a trial, which would beat a beginner";
  // At this quest index the trials come into play, and a best stage of 1 in each of them takes the
  // mark away again.
  game.User().Saved().LastQuestIndex = GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex);
  EXPECT_TRUE(isMarked());
  const auto challenges = New<UserChallengeUseCase>(PlaySession::CurrentUser());
  for (auto& challenge : challenges->GetAll(App::Ntp()->UnixTime())) {
    challenge->UpdateBestStage(1);
    challenges->Update(challenge);
  }
  EXPECT_FALSE(isMarked());
  for (auto [key, marks] : {std::pair{1, true}, {2, false}}) {  // the growth pass has a button of its own
    const Ref<UserEventPassModel> pass = RunningEventPass(key);
    pass->Set(int32_t(pass->Data()->RewardMasters().Items().back()->NeedPoint));
    EXPECT_EQ(isMarked(), marks) << key;
    pass->Set(0);
  }
}

TEST(EventPassWindow, WholeRowsFillItAlsoWhenTheOffersHaveGone) {
  ShopGame game(Starts::FirstWorldBattle);
  game.Await(EventPassPanel::Open(RunningEventPass(1)));
  const auto steps = Scenes::FindAll<EventPassListView>().front();
  const auto height = [&] { return steps->GetNode().GetAbove<ScrollView>()->GetBox().Size().y; };
  const auto expectWholeRows = [&] {
    // The visible height in units of one cell: 5.0 would be whole rows, 5.5 a row cut in half.
    const float rows = height() / Box::Of(*steps->CellOf(0))->Size().y;
    EXPECT_NEAR(rows, std::round(rows), 0.001f);
  };
  expectWholeRows();
  const float before = height();
  for (const char* offer : {"offers/buy", "offers/buySecond"}) {
    game.TapAndGo(offer);
    game.AnswerDevice("buy");
    game.Tap("ok");
  }
  EXPECT_GT(height(), before + 100);
  expectWholeRows();
}

TEST(EventPassWindow, APassFromAListThatWasLeftOpenIsThatOfThePresentBattle) {
  ShopGame game(Starts::FirstWorldBattle);
  BattleUI::Instance()->Side("passes").Button()->Click();
  game.Settle();
  // The list was opened in the battle before. Points are given to the new battle's model only, so
  // a list that still led to the old one would find step 0 out of reach.
  GoToNextBattle(game);
  RunningEventPass(1)->Set(100);
  game.Tap(RunningEventPass(1)->Data()->Name());
  game.Tap("steps/0/free");
  game.TakeGoods();
  EXPECT_TRUE(RunningEventPass(1)->IsRewarded(1, 0));
}

TEST(EventPassWindow, TheTestPlayerTakesEveryFreeStepOfTheGrowthPass) {
  ShopGame game(Starts::LateBattle);
  game.User().Saved().LastQuestIndex =  // a beginner sees no offers
      GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex);
  New<UserDataUseCase>()->Update(PlaySession::CurrentUser());
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart();
  const auto growth = RunningEventPass(2);
  const auto reached =
      growth->Data()->RewardMasters().Where([&](auto& step) { return step->NeedPoint <= growth->Point(); });
  ASSERT_GT(reached.size(), 6u) << "more than are in sight at once";
  // Looked up anew at each call, because the player may go through several battles while it plays.
  const auto isUnclaimed = [&](auto& step) { return !RunningEventPass(2)->IsRewarded(step->Index, 0); };
  ASSERT_TRUE(reached.Find(isUnclaimed));
  TestPlayer player(game);
  for (int rounds = 0; rounds < 20 && reached.Find(isUnclaimed); ++rounds) player.Play(20, [] {});
  EXPECT_EQ(reached.Where(isUnclaimed).size(), 0u);
}

TEST(EventPassWindow, WhatShowsALockIsLocked) {
  struct Case {
    const char *First, *Second;
    int32_t Line;
    bool NeedsPass, NeedsAdvert;
  };
  for (auto [first, second, line, needsPass, needsAdvert] : {Case{"", "", 0, false, false},
                                                             {"", "", 1, true, false},
                                                             {"Free", "Free", 1, false, false},
                                                             {"Free", "Pass2", 2, true, false},
                                                             {"Pass", "Free", 2, true, false},
                                                             {"Ads", "Ads", 0, false, false},
                                                             {"Ads", "Free", 2, false, true}}) {
    const EventPassCell cell{New<EventPassRewardMaster>(), line};
    cell.Master->RewardGoldType = first;
    cell.Master->RewardGoldType2 = second;
    EXPECT_EQ(cell.NeedsPass(), needsPass) << first << ", " << second << ", line " << line;
    EXPECT_EQ(cell.NeedsAdvert(), needsAdvert) << first << ", " << second << ", line " << line;
  }
}

TEST(PassWindows, AMaintenanceWaitsForTheirPurchases) {
  ShopGame game(Starts::FirstWorldBattle);
  const auto buy = [&](const char* button) {
    game.TapAndGo(button);
    game.WaitUntil([] { return bool(Scenes::FindFirst<DeviceSheet>()); }, 20, "the store");
    // The status changes only once the store's sheet is open. The battle must still be fighting 17
    // seconds later, as the purchase holds the maintenance off.
    App::Firebase()->Remote()->GetCurrentSever()->Status = 2;
    game.Wait(17);
    ASSERT_EQ(BattleManager::Instance()->Phase(), BattlePhase::Fighting) << button;
    // Put back before the sheet is answered, or the maintenance could take effect as soon as the
    // purchase lets go.
    App::Firebase()->Remote()->GetCurrentSever()->Status = 0;
    game.AnswerDevice("cancel");
  };
  game.Await(EventPassPanel::Open(RunningEventPass(1)));
  buy("offers/buy");
  game.Back();
  game.Open<MonthlyFeePopup>();
  buy("blue/take");
}

TEST(Adverts, OneClosedEarlyGivesNothingAndAWholeOneDoes) {
  ShopGame game(Starts::FirstWorldBattle);
  RunningEventPass(4)->Set(5000);
  game.Await(EventPassPanel::Open(RunningEventPass(4)));
  // The paid line of this pass costs an advert. Skipped, it must bring nothing; the second time
  // nobody answers, the advert runs to its end and TakeGoods waits for the reward.
  game.TapAndGo("steps/0/paid");
  game.AnswerDevice("skip");
  game.Wait(2);
  EXPECT_FALSE(RunningEventPass(4)->IsRewarded(1, 1));
  game.TapAndGo("steps/0/paid");
  game.TakeGoods();
  EXPECT_TRUE(game.Shows("steps/0/paid/claimed"));
  game.Back();
  game.Wait(0.5);

  const auto buffs = BattleManager::Instance()->BuffManager();
  const auto runs = [&](size_t buff) { return buffs->Models()[buff]->IsActive(App::Ntp()->UnixTime()); };
  const auto tickets = [](int32_t key) { return New<UserDailyTicketUseCase>()->GetModel(key)->Current(); };
  // One point of experience takes away the free first start, so that buff 1 has to show an advert.
  buffs->Models()[1]->AddExp(1);
  game.Open<BuffAdsPopup>(buffs);
  game.DoubleTap("buff[0]/start");
  EXPECT_TRUE(runs(0)) << "the first start is free";
  EXPECT_EQ(tickets(1), 1);

  game.TapAndGo("buff[1]/start");
  game.AnswerDevice("skip");
  game.Wait(2);
  EXPECT_FALSE(runs(1));
  EXPECT_EQ(tickets(2), 2);
  game.TapAndGo("buff[1]/start");
  game.WaitUntil([&] { return runs(1); }, 20);
  EXPECT_EQ(tickets(2), 1);

  buffs->Models()[1]->AddExp(buffs->Models()[1]->Data()->NeedExp());
  game.Wait(1);
  game.Tap("buff[1]/raise");
  EXPECT_EQ(game.TextOf("buff[1]/level"), "Lv.2");
  const int32_t ability = buffs->Models()[1]->Data()->Ability()->EquipSkillId();
  // The hero holds the buff's ability while the buff runs. Raising the buff has to reach the
  // ability that is held, not just the buff's own data.
  const auto lent = PlaySession::CurrentHero()->DataCharacter()->Abilities().Find(
      [&](auto& held) { return held->EquipSkillId() == ability; });
  EXPECT_EQ(lent->Level(), 2) << "while it runs";
}

TEST(Adverts, ABuffStartedInAWindowFromTheBattleBeforeRunsItsTimeAndNoLonger) {
  ShopGame game(Starts::FirstWorldBattle);
  const auto buff = [] { return BattleManager::Instance()->BuffManager()->Models()[0]; };
  const auto isLent = [&] {
    return bool(PlaySession::CurrentHero()->DataCharacter()->Abilities().Find(
        [&](auto& held) { return held->EquipSkillId() == buff()->Data()->Ability()->EquipSkillId(); }));
  };

  game.Open<BuffAdsPopup>(BattleManager::Instance()->BuffManager());
  GoToNextBattle(game);
  game.Tap("buff[0]/start");
  EXPECT_TRUE(isLent());
  game.Back();
  game.Restart();
  EXPECT_TRUE(buff()->IsActive(App::Ntp()->UnixTime()) && isLent());

  GoToNextBattle(game, TimeSpan::FromMinutes(31));
  EXPECT_FALSE(buff()->IsActive(App::Ntp()->UnixTime()) || isLent());
}

TEST(Adverts, OneThatOutlastsItsBattleCountsInTheNext) {
  ShopGame game(Starts::FirstWorldBattle);
  const auto watch = [&](const char* button) {
    game.TapAndGo(button);
    game.WaitUntil([] { return bool(Scenes::FindFirst<DeviceSheet>()); }, 20, "the advert");
    // The battle changes while the advert is still open. Nobody answers it, so the sheet goes by
    // itself, and what it earned has to land in the models of the new battle.
    GoToNextBattle(game);
    game.WaitUntil([] { return !Scenes::FindFirst<DeviceSheet>(); }, 60, "its end");
    game.Wait(1);
  };
  RunningEventPass(4)->Set(5000);
  game.Await(EventPassPanel::Open(RunningEventPass(4)));
  watch("steps/0/paid");
  game.TakeGoods();
  EXPECT_TRUE(RunningEventPass(4)->IsRewarded(1, 1));

  BattleManager::Instance()->BuffManager()->Models()[1]->AddExp(1);
  game.Open<BuffAdsPopup>(BattleManager::Instance()->BuffManager());
  watch("buff[1]/start");
  EXPECT_TRUE(BattleManager::Instance()->BuffManager()->Models()[1]->IsActive(App::Ntp()->UnixTime()));
}

TEST(Adverts, TwoForTheSameStepOfAPassBringItOnceAlsoWhereABattleHasBegunBetweenThem) {
  ShopGame game(Starts::FirstWorldBattle);
  const auto adverts = OfferAdverts(true);
  adverts->Seconds = 20;
  RunningEventPass(4)->Set(5000);
  const int32_t gems = game.User().Gem();
  for (int32_t showing = 1; showing <= 2; ++showing) {
    game.Await(EventPassPanel::Open(RunningEventPass(4)));
    game.TapAndGo("steps/0/paid");
    game.WaitUntil([&] { return adverts->Shown == showing; }, 2, "an advert");
    if (showing == 1) GoToNextBattle(game);
  }
  // 25 seconds outlast the second advert's 20, and the first began earlier still. Both have then
  // ended, and 30 gems came once, not 60 for two.
  game.Wait(25);
  EXPECT_EQ(game.User().Gem(), gems + 30);
}

TEST(Adverts, ABoostItemStartsTheCoinBonusInPlaceOfOne) {
  ShopGame game;
  game.Give(1003, 1);
  const auto button =
      Prefab::Load("Prefab/Piece/AdsBuff")->CopyTo(PanelManager::Instance()->GetNode())->Get<AdsBuffButton>();
  button->Initialize(PlaySession::CurrentUser(), AdsBuffButton::AdsBuffType::Coin);
  game.Wait(0.1);
  EXPECT_EQ(game.TextOf("rate"), "20%");
  game.DoubleTap("boost");
  EXPECT_TRUE(game.User().IsAdsBuffCoin());
  EXPECT_EQ(game.Held(1003), 0);
  // The item stands in for an advert, so after the bonus has run out both starts are still there:
  // 2/2.
  game.Skip(TimeSpan::FromMinutes(30));
  game.Wait(1);
  EXPECT_EQ(game.TextOf("starts"), "2/2");
}

TEST(MonthlyPassWindow, MissedDaysAreClaimedOneByOne) {
  ShopGame game;
  New<UserMonthlyFeeUseCase>()->Add(1);
  // Day 1 goes unclaimed and day 2 begins, so two claims wait. Each brings 50 gems, and a third
  // tap finds nothing more: 100 in all.
  game.Skip(TimeSpan::FromDays(1));
  const int32_t gems = game.User().Gem();
  game.Open<MonthlyFeePopup>();
  Network::SetSignal(Network::Signal::None);
  game.Tap("blue/take");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::InvalidTime))) << "the day could be a later one";
  game.Tap("ok");
  Network::SetSignal(Network::Signal::Good);
  for (const char* caption : {"Claim day 1", "Claim day 2"}) {
    EXPECT_EQ(game.TextOf("blue/take"), caption);
    game.Tap("blue/take");
    game.TakeGoods();
  }
  game.Tap("blue/take");
  EXPECT_TRUE(game.Shows("blue/claimed"));
  EXPECT_EQ(game.User().Gem(), gems + 100);
  EXPECT_FALSE(MonthlyFeePopup::IsClaimDue());

  New<UserMonthlyFeeUseCase>()->Add(1);  // a gift
  game.Wait(1.5f);
  // The gift is added to the time left and doesn't restart it: two passes of 30 days less the day
  // skipped make 59.
  EXPECT_EQ(game.TextOf("blue/time"), "59d left");
}

TEST(MonthlyPass, WorksFromTheMomentAtWhichTheStoreDeliversIt) {
  ShopGame game(Starts::FirstWorldBattle);
  const auto hero = PlaySession::CurrentHero()->DataCharacter();
  const int32_t experience = hero->Exp();
  EXPECT_FALSE(App::Session()->AccountSkill()->RemoveAds());
  // Nothing is opened or restarted between delivery and check: the pass has to work at once, on
  // the hero already in play. The other pass raises the limit of energy to 120 and fills it.
  PurchaseDelivery::Give("hollow_golden_pass", "left pending", true);
  EXPECT_TRUE(App::Session()->AccountSkill()->RemoveAds());
  EXPECT_GT(hero->Exp(), experience);

  EXPECT_EQ(game.TextOf("energy/points"), "100/100");
  PurchaseDelivery::Give("hollow_adventurer_pass", "left pending too", true);
  EXPECT_EQ(game.TextOf("energy/points"), "120/120");
}

TEST(MonthlyPassWindow, WhoClosesItOnASlowLineStillSeesWhatThePassHasBrought) {
  ShopGame game(Starts::FirstWorldBattle);
  game.Open<MonthlyFeePopup>();
  game.TapAndGo("blue/take");
  game.AnswerDevice("buy");
  game.WaitUntil([&] { return game.User().GetPurchaseCount(6001) > 0; });
  // The line turns slow once the purchase is counted, so that the window can be closed before the
  // reward panel has come. TakeGoods then waits for the panel without the window.
  Network::SetSignal(Network::Signal::Slow);
  game.TapAndGo("close");
  game.Wait(0.5);
  EXPECT_FALSE(game.Shows("blue"));
  EXPECT_FALSE(game.Shows("rewardPanel"));
  game.TakeGoods();
}

TEST(MonthlyPassWindow, APassComesWholeAndOnceWhereverTheGameIsKilled) {
  const auto isPaid = [] { return App::IAP()->GetProduct("hollow_adventurer_pass")->HasReceipt; };
  const auto isGiven = [] { return ShopGame::User().GetPurchaseCount(6001) > 0; };
  // Killed when paid but perhaps not yet given, when given, and when the receipt is used up as
  // well.
  const std::function<bool()> moments[] = {isPaid, isGiven, [&] { return isGiven() && !isPaid(); }};
  for (auto& moment : moments) {
    SCOPED_TRACE(&moment - moments);
    ShopGame game(Starts::FirstWorldBattle);
    const int32_t gems = game.User().PayGem();
    game.Open<MonthlyFeePopup>();
    game.TapAndGo("blue/take");
    game.AnswerDevice("buy");
    game.WaitUntil(moment);

    // Starts at the game and not in a battle, because the news of the purchase may stand in the
    // way; the loop clears it in up to 60 looks, half a second apart.
    game.Restart({}, Starts::FirstWorldGame);
    for (int looks = 0; looks < 60 && !BattleUI::Instance(); ++looks) {
      Hands(game).Tap("ok");  // the news of a purchase that was left pending
      game.Wait(0.5);
    }
    ASSERT_TRUE(BattleUI::Instance());
    // Whatever the moment, the sum is the same: 300 gems once, one purchase counted, and no
    // receipt left that could deliver it again.
    EXPECT_EQ(game.User().PayGem(), gems + 300);
    EXPECT_EQ(game.User().GetPurchaseCount(6001), 1);
    EXPECT_TRUE(MonthlyFeePopup::IsClaimDue());
    EXPECT_FALSE(isPaid());
  }
}
