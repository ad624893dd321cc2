/*
 * Moves the clock of the test player and checks what counters and daily tickets hold afterwards. A
 * counter keeps points and a time stamp, and works out what time has brought whenever it is asked
 * or used, so many tests are about that stamp: fractions, clocks that lag or jump back, and old
 * copies. Others follow a refill through the question to the player, the payment and the limits.
 * The last compares prices in the master tables.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketRepository.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryRepository.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "framework/time/UnixTime.h"
#include "master/define/ShopEnums.h"
#include "master/item/RewardMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"

namespace {
Ref<UserRecoveryUseCase> Counters() { return New<UserRecoveryUseCase>(); }

// Answers the purchase question in place of a window. WhileAsked runs before the answer is given,
// so a test can let time pass while the player decides. It has to be set before the refill is
// tried, and the tests that set it take it away again at the end.
struct RefillQuestion : IRuleWindows {
  Task<bool> ShowBuyConfirmPopup(E_RecoveryType, int32_t, int32_t, int32_t) override {
    WhileAsked();
    co_return Answer;
  }
  bool Answer = true;
  std::function<void()> WhileAsked = [] {};
};
}  // namespace

TEST(Recovery, TimeBringsEachPointOnceAndNoneBeyondTheCap) {
  Player player;
  auto energy = Counters()->GetModel(E_RecoveryType::Energy);
  int32_t full = energy->MaxPoint();
  auto wait = [&](double points) { player.Skip(TimeSpan::FromSeconds(points * energy->GetRecoveryTargetTime())); };

  wait(0.9);  // a full counter gathers nothing
  EXPECT_FALSE(energy->UsePoint(full + 1));
  ASSERT_TRUE(energy->UsePoint(10));
  // Fractions add up from one row to the next: 0.5 + 2.0 brings two points, 0.4 more is 2.9 and
  // still two, and the last 0.1 makes three. Had the 0.9 before the use counted, the first row
  // would already have gained a point.
  for (auto [points, missing] : {std::pair{0.5, 10}, {2.0, 8}, {0.4, 8}, {0.1, 7}, {0.0, 7}, {100.0, 0}}) {
    wait(points);
    EXPECT_EQ(energy->GetPointByTimeElapsed(), full - missing);
    EXPECT_EQ(energy->TimeToPointProcess(), full - missing);
  }
  // A raised maximum is filled by time as well, not just by refills.
  energy->SetAddMax(20);
  wait(100.0);
  EXPECT_EQ(energy->GetPointByTimeElapsed(), full + 20);

  energy->UsePoint(5);
  wait(0.6);
  // 0.6 + 0.6 makes one full point, so five and one used leave full + 15. If this use restarted
  // the clock, it would be full + 14.
  energy->UsePoint(1);  // takes nothing of the time that has passed, above the common cap neither
  wait(0.6);
  EXPECT_EQ(energy->GetPointByTimeElapsed(), full + 15);
}

TEST(Recovery, AClockThatLagsTheStampCostsNothingForGood) {
  Player player;
  auto energy = Counters()->GetModel(E_RecoveryType::Energy);
  energy->UsePoint(energy->MaxPoint() - 10);
  auto ahead = energy->ToEntity();
  // The stamp now lies two seconds in the future, so the elapsed time is negative at first. It
  // must count as none: three uses take 10 to 7, and nothing more may be lost by rounding
  // downwards.
  ahead->StampTime += 2;
  energy->UpdateRecoveryPoint(ahead);

  for (int32_t use = 0; use < 3; ++use) energy->UsePoint(1);
  player.Skip(TimeSpan::FromSeconds(3));
  EXPECT_EQ(energy->GetPointByTimeElapsed(), 7);
}

TEST(Recovery, AClockThatIsSetBackADayCostsNothingAndTheRefillGoesOn) {
  Player player;
  auto energy = Counters()->GetModel(E_RecoveryType::Energy);
  const int32_t full = energy->MaxPoint();
  energy->UsePoint(10);
  UnixTime::SetNow(UnixTime::Now() - 86400);  // by an answer of the game server
  EXPECT_EQ(energy->GetPointByTimeElapsed(), full - 10);
  EXPECT_TRUE(energy->UsePoint(10));
  // One recovery time is enough to gain a point after the jump. If the counter kept the old stamp,
  // it would wait a whole day before it went on.
  player.Skip(TimeSpan::FromSeconds(energy->GetRecoveryTargetTime()));
  EXPECT_EQ(energy->GetPointByTimeElapsed(), full - 19);
}

TEST(Recovery, RefillsAreCountedByKindAndPassTheCapOnlyWhereTheyMay) {
  Player player;
  // Four refills of one point each on a full counter: energy may go beyond its maximum by all
  // four, raid entries stay at it.
  for (auto [type, beyond] : {std::pair{E_RecoveryType::Energy, 4}, {E_RecoveryType::Raid, 0}}) {
    auto counter = Counters()->GetModel(type);
    for (auto pay : {E_PayType::Gem, E_PayType::Gem, E_PayType::Ads, E_PayType::Energy}) counter->Recovery(1, pay);
    Counters()->Update(counter);
    EXPECT_EQ(counter->GetPointByTimeElapsed(), counter->MaxPoint() + beyond);
    // Just the two refills for gems raise the price. The one paid with energy counts neither as an
    // ad nor as an item.
    EXPECT_EQ(counter->GemPrice(), counter->Master()->RecoveryGem + 2 * counter->Master()->AddGemByCount);
    EXPECT_EQ(std::pair(counter->UseCountAds(), counter->UseCountItem()), std::pair(1, 0));
  }
  auto unknown = New<UserRecoveryEntity>();
  // A stored kind that is unknown here must not stop the reset of the others.
  unknown->RecoveryType = 77;
  App::Repository()->Recovery()->Set(unknown);

  Counters()->ResetCountWithoutEnergy();
  EXPECT_EQ(Counters()->GetModel(E_RecoveryType::Energy)->UseCountGem(), 2);
  EXPECT_EQ(Counters()->GetModel(E_RecoveryType::Raid)->UseCountGem(), 0);
}

TEST(Recovery, AnOldCopyOfEnergyBringsNothingBack) {
  Player player{{.session = true}};
  auto old = Counters()->GetModel(E_RecoveryType::Energy);
  int32_t full = old->MaxPoint();
  // The session's energy goes down to 5 while the old copy still shows a full counter.
  ASSERT_TRUE(PlaySession::CurrentEnergy()->UsePoint(full - 5));

  // The old copy would allow 6, but what counts is the 5 that are really there. After the reload
  // the store holds 0, so the copy's points were not written back either.
  EXPECT_FALSE(player.Run(Counters()->UseAsync(old, 6)));
  EXPECT_TRUE(player.Run(Counters()->UseAsync(old, 5)));
  player.Reload();
  EXPECT_EQ(Counters()->GetModel(E_RecoveryType::Energy)->GetPointByTimeElapsed(), 0);
}

TEST(Recovery, AGemRefillNeedsAYesTheGemsAndAUseLeft) {
  Player player{{.session = true}};
  auto question = New<RefillQuestion>();
  IRuleWindows::Set(question);
  auto rooms = Counters()->GetModel(E_RecoveryType::RaidCreate);
  int32_t price = rooms->Master()->RecoveryGem;
  ASSERT_EQ(rooms->Master()->RecoveryGemLimit, 1);

  struct Case {
    bool answer;
    int32_t gems;
    bool isBought;
  };
  // In turn: the player says no, one gem is missing, the refill is bought, and the single use
  // allowed is already spent, although the gems would suffice.
  for (auto [answer, gems, isBought] :
       {Case{false, price, false}, {true, price - 1, false}, {true, price, true}, {true, price, false}}) {
    // Empties the counter. After a round without a purchase it is at 0 already, and this takes
    // nothing.
    rooms->UsePoint(1);
    question->Answer = answer;
    player.User()->Saved().FreeGem = gems;
    EXPECT_EQ(player.Run(Counters()->RecoveryProcessAsync(rooms)), isBought);
    EXPECT_EQ(player.User()->Gem(), isBought ? 0 : gems);
    EXPECT_EQ(rooms->GetPointByTimeElapsed(), isBought ? 1 : 0);
  }
  EXPECT_EQ(Counters()->GetModel(E_RecoveryType::RaidCreate)->UseCountGem(), 1);
  IRuleWindows::Set(nullptr);
}

TEST(Recovery, NobodyPaysForWhatAFullCounterCantHold) {
  Player player{{.session = true}};
  auto question = New<RefillQuestion>();
  IRuleWindows::Set(question);
  auto entries = Counters()->GetModel(E_RecoveryType::FarmingDungeon);
  player.User()->Saved().FreeGem = entries->Master()->RecoveryGem;
  bool isAsked = false;
  question->WhileAsked = [&] {
    isAsked = true;
    player.Skip(TimeSpan::FromSeconds(entries->GetRecoveryTargetTime()));
  };

  // A full counter is turned down before the question is even asked.
  EXPECT_FALSE(player.Run(Counters()->RecoveryProcessAsync(entries)));
  EXPECT_FALSE(isAsked);
  entries->UsePoint(1);
  // The room has to be looked at again after the answer: the point used has come back during the
  // question, so the yes must not cost any gems.
  EXPECT_FALSE(player.Run(Counters()->RecoveryProcessAsync(entries))) << "it fills up while the player thinks";
  EXPECT_TRUE(isAsked);
  EXPECT_EQ(player.User()->Gem(), entries->Master()->RecoveryGem);
  IRuleWindows::Set(nullptr);
}

TEST(DailyTicket, FillsUpAtMidnight) {
  Player player;
  auto tickets = New<UserDailyTicketUseCase>();
  int32_t full = tickets->GetModel(1)->MaxCount();
  // Each round spends a ticket after the check, which the next round sees only on the same date.
  // The last row has the same day of the month as the one before, so the month has to be compared
  // too.
  for (auto [time, used] : {std::pair{DateTime(2027, 1, 7, 0, 1), 0},
                            {DateTime(2027, 1, 7, 23, 59), 1},
                            {DateTime(2027, 1, 8, 0, 1), 0},
                            {DateTime(2027, 2, 8, 0, 1), 0}}) {
    player.SkipTo(time);
    auto ticket = tickets->GetModel(1);
    EXPECT_EQ(ticket->Current(), full - used) << time.ToText();
    ticket->Use();
    tickets->Update(ticket);
  }

  auto stored = tickets->GetAll()[0];
  // The stored maximum tells how far the limit has moved: from full - 1 to full is one ticket
  // more, on the same day.
  stored->MaxCount = full - 1;  // the limit has been raised since
  stored->Current = 0;
  tickets->Set(stored);
  EXPECT_EQ(tickets->GetModel(1)->Current(), 1);
  stored->MaxCount = full;
  // More tickets than the maximum survive midnight; filling up never takes any away.
  stored->Current = full + 3;
  tickets->Set(stored);
  player.Skip(TimeSpan::FromDays(1));
  EXPECT_EQ(tickets->GetModel(1)->Current(), full + 3);
}

TEST(Recovery, AUseTakesOnePointAtOnceWhateverFractionOfASecondIsOver) {
  Player player;
  auto energy = Counters()->GetModel(E_RecoveryType::Energy);
  const int32_t full = energy->MaxPoint();
  player.Skip(TimeSpan::FromSeconds(0.55));
  ASSERT_TRUE(player.Run(App::Ntp()->CheckInternetAsync()));
  for (int32_t tenth = 0; tenth < 10; ++tenth) {
    // Long enough to fill the counter, plus a tenth, so the ten rounds use it at different
    // fractions of a second. Whole seconds rounded differently in stamp and clock would give the
    // point back at once.
    player.Skip(TimeSpan::FromSeconds(full * energy->GetRecoveryTargetTime() + 0.1));
    ASSERT_TRUE(energy->UsePoint(1));
    EXPECT_EQ(energy->GetPointByTimeElapsed(), full - 1) << tenth;
  }
}

/// Energy is only good for the coins of the trading post.
TEST(Recovery, EnergyForGemsBringsNoFewerCoinsThanTheGemsThemselves) {
  Player player;
  // Coins for one unit of the currency, from the first offer of that type paid with it. The count
  // is made a double before the division so that the fraction isn't lost.
  auto coinsForOne = [](const char* paidWith, const char* type) {
    auto offer = ShopMaster::By<&ShopMaster::Type>(type).Find([&](auto& row) { return row->pay_type == paidWith; });
    return double(RewardMaster::By<&RewardMaster::GroupKey>(offer->TargetId).First()->Count) / offer->price_value;
  };
  // What one point of energy is worth in gems. If a point brought 20 coins and a gem 100, this
  // would be 0.2, and a refill of 50 points could cost 10 gems at most.
  const double gemsAPoint = coinsForOne("Energy", "TradeShop") / coinsForOne("Gem", "Coin");
  const RecoveryMaster& refill = *RecoveryMaster::Get("Energy");
  EXPECT_LE(refill.RecoveryGem, refill.RecoveryGemPoint * gemsAPoint);
  for (auto& sale : ShopTimeSaleMaster::By<&ShopTimeSaleMaster::PayType>("Gem")) {
    const auto reward = RewardMaster::By<&RewardMaster::GroupKey>(sale->RewardId).First();
    if (reward->ItemType == "Energy") EXPECT_LE(sale->Price, reward->Count * gemsAPoint) << sale->id;
  }
}
