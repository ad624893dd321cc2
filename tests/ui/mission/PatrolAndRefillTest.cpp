/*
 * Plays the patrol windows and the refill window by tapping named buttons in a scripted game, and
 * checks that each claim is paid once and nothing is taken for a refused one. The tests write a
 * known state into the session's user, work out the expected scrolls, and compare the held count
 * after the rewards are closed. The expected amount has to be computed before the tap, because a
 * patrol claim moves the patrol time that also seeds its reward. Failing time requests, silent
 * lines and unwatched adverts stand for the ways in which a claim can come to nothing.
 */
#include "TestGame.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/SceneMoves.h"
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "domain/data/reward/DataPatrolReward.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Palette.h"
#include "engine/core/TimeSpan.h"
#include "engine/net/Network.h"
#include "engine/ui/widgets/Button.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/shop/RecoveryMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "tools/driver/Driver.h"
#include "ui/ScriptedAdverts.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/PatrolFastPopup.h"
#include "ui/mission/PatrolPopup.h"
#include "ui/mission/RecoveryPopups.h"

namespace {

// Waits a second for the rewards to come up, then goes back through them one at a time, since a
// level-up can show as well as the reward panel. The limit of 20 tries ends the loop if a window
// won't close.
void ClosePatrolRewards(Driver& game) {
  game.Wait(1);
  for (int tries = 0; tries < 20 && (game.Shows("rewardPanel") || game.Shows("levelUp")); ++tries) {
    game.Back();
    game.Wait(1);
  }
}

int64_t ScrollsHeld() { return New<UserItemUseCase>()->GetModel(20)->Count(); }

// Rolls the same reward as a claim would for the user's best stage and adds up item 20. The same
// minutes and seed have to give the same roll, or the comparisons with ScrollsHeld mean nothing.
int64_t ScrollsIn(int32_t minutes, int64_t seed) {
  auto user = PlaySession::CurrentUser();
  int64_t sum = 0;
  for (auto& item :
       New<DataPatrolReward>(user->BestRecordWorld(), user->BestRecordStageIndex())->GetReward(minutes, seed)) {
    // Entries with treasure data are left out, even where their item id is 20.
    if (item->ItemType() == E_ItemType::Item && item->ItemId() == 20 && !item->TreasureData()) sum += item->ItemValue();
  }
  return sum;
}

int32_t FastMinutes() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastMin); }

}  // namespace

TEST(PatrolPopup, PaysADayAtMostOnceAlsoAfterARefusalAndAgainWhenTheLockIsOver) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  auto user = PlaySession::CurrentUser();
  // Thirty hours are 1800 minutes, while the expected sum below is for 1440, so a claim without
  // the cap of a day would be seen.
  user->Saved().PatrolTs = App::Ntp()->UnixTimeMs() - 30 * 3'600'000;
  const int64_t due = ScrollsIn(1440, user->PatrolTs()), before = ScrollsHeld();
  // With nothing due, the checks of the count would also pass if no claim were ever paid.
  ASSERT_GT(due, 0);

  game.Open<PatrolPopup>();
  // Exchanging the address makes the request for the time fail and keeps the old one for later.
  // The refused claim must leave the scrolls as they were and the window fit for another try.
  const std::string timeAddress = std::exchange(App::Platform().TimeAddress, "http://127.0.0.1:1/");
  game.Tap("collect");
  game.Wait(1);
  game.Tap("ok");
  EXPECT_EQ(ScrollsHeld(), before);

  App::Platform().TimeAddress = timeAddress;
  // The second tap of the pair comes while the first claim is under way or just done, and must not
  // add a second payment.
  game.DoubleTap("collect");
  ClosePatrolRewards(game);
  EXPECT_EQ(ScrollsHeld(), before + due);
  EXPECT_NEAR(double(user->PatrolTs()), double(App::Ntp()->UnixTimeMs()), 60'000);
  EXPECT_TRUE(game.Shows("lock"));
  // The claim has set a new PatrolTs, so the next reward has a new seed. The 600 minutes have to
  // match the time skipped below.
  const int64_t dueNext = ScrollsIn(600, user->PatrolTs());
  ASSERT_GT(dueNext, 0);
  game.Skip(TimeSpan::FromMinutes(600));
  game.Wait(1);
  EXPECT_FALSE(game.Shows("lock"));
  game.Tap("collect");
  ClosePatrolRewards(game);
  EXPECT_EQ(ScrollsHeld(), before + due + dueNext);
}

TEST(PatrolPopup, PaysAlsoForTheHoursInWhichItWasLeftOpen) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  const auto user = PlaySession::CurrentUser();
  user->Saved().PatrolTs = App::Ntp()->UnixTimeMs() - 30 * 60'000;
  game.Open<PatrolPopup>();
  // The window was opened with 30 minutes on the clock. Eight more hours make 30 + 480 = 510, the
  // minutes that the claim has to pay.
  game.Skip(TimeSpan::FromHours(8));
  game.Wait(1.5);

  const int64_t due = ScrollsIn(510, user->PatrolTs()), before = ScrollsHeld();
  // Makes sure that 510 minutes are worth more than 30, otherwise a window that still used its
  // opening time would pass.
  ASSERT_GT(due, ScrollsIn(30, user->PatrolTs()));
  game.Tap("collect");
  ClosePatrolRewards(game);
  EXPECT_EQ(ScrollsHeld(), before + due);
}

TEST(PatrolPopup, LeftOpenUntilTheNextBattleItPaysOnceAndForGood) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  Starts::SkipStory(game);
  PlaySession::CurrentUser()->Saved().PatrolTs = App::Ntp()->UnixTimeMs() - 10 * 3'600'000;
  BattleUI::Instance()->Side("patrolButton").Button()->Click();
  Starts::SkipStory(game);
  game.Settle();
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  // The handle to the old manager turns false once that battle is gone. Waiting for this first
  // keeps the old battle, which may be fighting too, from being taken for the new one.
  game.WaitUntil([&] { return !before && BattleManager::Instance()->Phase() == BattlePhase::Fighting; }, 20);

  game.Tap("collect");
  ClosePatrolRewards(game);
  const int64_t coins = PlaySession::CurrentUser()->Coin();
  const int64_t claimed = PlaySession::CurrentUser()->PatrolTs();
  EXPECT_NEAR(double(claimed), double(App::Ntp()->UnixTimeMs()), 60'000);
  game.Restart();
  // Coins may grow by what the battle brings, so they are compared with a lower bound. The patrol
  // time has to come back exactly, or the same hours could be claimed again.
  EXPECT_GE(PlaySession::CurrentUser()->Coin(), coins);
  EXPECT_EQ(PlaySession::CurrentUser()->PatrolTs(), claimed);
}

TEST(PatrolFastPopup, IsFreeThenCostsGemsThenIsOverAndLeavesThePatrolAlone) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  auto user = PlaySession::CurrentUser();
  user->Saved().PayGem = 0;
  const int32_t price = GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastGem);
  // One gem less than the price, so the free run works and the first attempt to pay fails.
  user->Saved().FreeGem = price - 1;
  user->Saved().PatrolTs = 1000;
  // The seed is the patrol time plus the number of fast runs already used: 1000 for the free run,
  // 1001 for the paid one. A fixed PatrolTs keeps both sums known in advance.
  const int64_t due = ScrollsIn(FastMinutes(), 1000) + ScrollsIn(FastMinutes(), 1001), before = ScrollsHeld();
  game.Open<PatrolFastPopup>();
  EXPECT_TRUE(game.TextOf("desc").contains(Format("the next costs {0} gems", price)));

  const std::string timeAddress = std::exchange(App::Platform().TimeAddress, "http://127.0.0.1:1/");
  game.Tap("buy");
  game.Wait(1);
  game.Tap("ok");
  EXPECT_EQ(user->PatrolFastCount(), 0);
  App::Platform().TimeAddress = timeAddress;
  game.DoubleTap("buy");
  ClosePatrolRewards(game);
  EXPECT_EQ(user->PatrolFastCount(), 1);
  game.Tap("buy");  // without looking: the button was free a moment ago
  game.Back();
  EXPECT_EQ(user->PatrolFastCount(), 1);
  game.Tap("buy");
  game.Tap("pay");
  game.Tap("ok");  // a gem short
  EXPECT_EQ(user->PatrolFastCount(), 1);
  // Price + 50 less one payment leaves the 50 gems checked below. A second payment would not be
  // covered.
  user->Saved().FreeGem = price + 50;
  game.Tap("buy");
  game.Tap("pay");
  ClosePatrolRewards(game);

  EXPECT_EQ(user->Gem(), 50);
  EXPECT_EQ(ScrollsHeld(), before + due);
  EXPECT_EQ(user->PatrolTs(), 1000);
  EXPECT_FALSE(game.Find("buy")->Get<Button>()->IsInteractable());
  EXPECT_EQ(game.TextOf("buy/free"), "None left today");
}

TEST(PatrolFastPopup, HasNoneLeftWhereAPassHasEndedWithWhichMoreWereUsed) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  New<UserMonthlyFeeUseCase>()->Add(2);
  // The limit is read while the pass still runs, so the count stands at the higher limit. After 30
  // days it exceeds the lower one, and the text must say 0, not a negative number.
  PlaySession::CurrentUser()->Saved().PatrolFastCount = PatrolFastPopup::GetFastLimitCount();
  game.Skip(TimeSpan::FromDays(30));
  game.Open<PatrolFastPopup>();
  EXPECT_EQ(game.TextOf("fastLeft"), Localize::GetWithArgs(E_Localize::PatrolRemainCountFormat, 0));
}

TEST(PatrolPopup, OnADeadLineAClaimIsSeenToWaitAndEndsWithTheWindow) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  PlaySession::CurrentUser()->Saved().PatrolTs = App::Ntp()->UnixTimeMs() - 3'600'000;
  const std::string word = Localize::Get(E_Localize::NEED_NETWORK_FUNC);
  // Opening is kept in a function so that each window comes up on a good line, before the signal
  // is silenced.
  const std::pair<const char*, std::function<void()>> windows[] = {{"collect", [&] { game.Open<PatrolPopup>(); }},
                                                                   {"buy", [&] { game.Open<PatrolFastPopup>(); }}};
  for (auto& [button, open] : windows) {
    SCOPED_TRACE(button);
    open();
    Network::SetSignal(Network::Signal::Silent);
    game.Tap(button);
    EXPECT_FALSE(game.Find(button)->Get<Button>()->IsInteractable());
    game.WaitUntil([&] { return game.Shows(word); }, 12, "word of it");
    game.Tap("ok");
    game.Tap(button);
    game.Back();
    // The second claim is still waiting when its window is closed. Forty seconds are well beyond
    // the 12 allowed for the message above, so a late one would have shown by now.
    game.Wait(40);
    EXPECT_FALSE(game.Shows(word));
    Network::SetSignal(Network::Signal::Good);
  }
}

TEST(RecoverySelectPopup, EachRefillIsPaidOnceAndDearerUpToTheLimit) {
  TestGame game;
  auto user = PlaySession::CurrentUser();
  user->Saved().FreeGem = 1000;
  auto energy = PlaySession::CurrentEnergy();
  energy->Master()->RecoveryGem = 40;
  energy->Master()->AddGemByCount = 20;
  energy->Master()->RecoveryGemLimit = 2;
  energy->Master()->RecoveryItem = 13;
  energy->Master()->RecoveryItemPoint = 7;
  New<UserItemUseCase>()->Add(13, 1);
  const int32_t points = energy->GetPointByTimeElapsed();
  auto refill = [&] { return New<UserRecoveryUseCase>()->RecoveryProcessAsync(energy); };

  // The first refill costs 40, which leaves 960, and the second 40 + 20 = 60, which leaves 900. A
  // double tap that paid twice would miss the first figure.
  for (int32_t left : {960, 900}) {
    auto answer = refill();
    game.DoubleTap("forGems/pay");
    EXPECT_TRUE(game.Await(answer));
    EXPECT_EQ(user->Gem(), left);
  }
  auto answer = refill();
  game.Settle();
  EXPECT_TRUE(game.Find("forGems/pay")->Get<Button>()->IsGrey());
  EXPECT_FALSE(game.Find("forItem/pay")->Get<Button>()->IsGrey());
  // The grey button still takes a tap, but at the limit of two it brings a message instead of a
  // payment.
  game.Tap("forGems/pay");
  game.Tap("ok");
  EXPECT_EQ(user->Gem(), 900);
  game.Tap("forItem/pay");
  EXPECT_TRUE(game.Await(answer));
  // Of the 107 points, 7 are the item's RecoveryItemPoint and 100 come from the two refills for
  // gems.
  EXPECT_EQ(energy->GetPointByTimeElapsed(), points + 107);
  EXPECT_EQ(New<UserItemUseCase>()->GetModel(13)->Count(), 0);
}

TEST(PatrolFastPopup, OnlyAWatchedAdvertPaysAndUsesUpTheDaysOne) {
  TestGame game({.Start = Starts::FirstWorldPlayer});
  auto user = PlaySession::CurrentUser();
  auto adverts = OfferAdverts(false);
  const int64_t due = ScrollsIn(FastMinutes(), user->PatrolTs()), before = ScrollsHeld();
  game.Open<PatrolFastPopup>();
  game.Tap("advert");
  game.Wait(1.5);
  EXPECT_EQ(ScrollsHeld(), before);

  adverts->IsWatched = true;
  game.DoubleTap("advert");
  game.Wait(1.5);
  ClosePatrolRewards(game);
  // One advert was broken off and one watched. A third would mean that the double tap had started
  // another.
  EXPECT_EQ(adverts->Shown, 2);
  EXPECT_EQ(ScrollsHeld(), before + due);
  // The advert's run pays like a free one but is not counted among the fast runs.
  EXPECT_EQ(user->PatrolFastCount(), 0);
  EXPECT_FALSE(game.Shows("advert"));
}

TEST(RecoverySelectPopup, OnlyAWatchedAdvertRefills) {
  TestGame game;
  auto energy = PlaySession::CurrentEnergy();
  auto adverts = OfferAdverts(false);
  const int32_t points = energy->GetPointByTimeElapsed();
  auto window = game.Open<RecoverySelectPopup>(energy);
  game.Tap("forAdvert/pay");
  game.Wait(1.5);
  EXPECT_EQ(energy->GetPointByTimeElapsed(), points);

  adverts->IsWatched = true;
  game.DoubleTap("forAdvert/pay");
  EXPECT_TRUE(game.Await(window.Answer));
  EXPECT_EQ(adverts->Shown, 2);
  // One watched advert gives 30 points, so a double tap that counted twice would give 60.
  EXPECT_EQ(energy->GetPointByTimeElapsed(), points + 30);
  EXPECT_EQ(energy->UseCountAds(), 1);
}
