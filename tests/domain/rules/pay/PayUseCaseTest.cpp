/*
 * Checks payments by pay type, by single item and by a list of items, looking at the answer, at
 * what the stores hold afterwards and, for gems, at the log. The gem cases start from 10 free and
 * 25 paid gems, which are set again before each one, so the rows don't depend on each other. A
 * refused payment must leave the balances as they were.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"

namespace {
Ref<PayUseCase> PayerWithGems(int32_t free, int32_t paid) {
  auto user = PlaySession::CurrentUser();
  user->Saved().FreeGem = free;
  user->Saved().PayGem = paid;
  // Passes the changed user on to the repository, where StoredGems reads the balance.
  New<UserDataUseCase>()->Update(user);
  return New<PayUseCase>(user);
}

std::pair<int32_t, int32_t> StoredGems() {
  auto& stored = App::Repository()->User()->Get();
  return {stored->FreeGem, stored->PayGem};
}
}  // namespace

TEST(Pay, FreeGemsGoFirstAndTheLogTellsWhatIsLeft) {
  Player player;
  auto& logs = App::LogRepository();
  struct Row {
    E_PayType Type;
    int32_t Price;
    bool IsPaid;
    int32_t Free, Paid;
    std::optional<int64_t> LoggedRest;
  };
  // A price of 30 takes the 10 free gems and 20 paid ones, and the log tells the 5 left. PayGem
  // draws on paid gems alone, so 26 is refused although 35 are there in all. Rows without a last
  // value expect no log entry.
  for (auto row : {Row{E_PayType::Gem, 30, true, 0, 5, 5},
                   {E_PayType::Gem, 36, false, 10, 25},
                   {E_PayType::Gem, -5, false, 10, 25},
                   {E_PayType::PayGem, 20, true, 10, 5, 5},
                   {E_PayType::PayGem, 26, false, 10, 25},
                   {E_PayType::Free, 0, false, 10, 25},
                   {E_PayType::Free, 1, true, 10, 25},
                   {E_PayType::Purchase, 1, false, 10, 25}}) {
    SCOPED_TRACE(ToText(row.Type) + " " + std::to_string(row.Price));
    // The check below reads the first entry, which would otherwise be left from the case before.
    logs->Clear();
    EXPECT_EQ(player.Run(PayerWithGems(10, 25)->PayAsync(row.Type, row.Price)), row.IsPaid);
    EXPECT_EQ(StoredGems(), std::pair(row.Free, row.Paid));
    EXPECT_EQ(logs->Any() ? std::optional(logs->GetItemAll()[0]->It[0]->My) : std::nullopt, row.LoggedRest);
  }
}

TEST(Pay, APriceOfSeveralEntriesIsTakenWholeOrNotAtAll) {
  Player player;
  using Price = std::vector<std::pair<int32_t, int64_t>>;
  constexpr int64_t Many = 5'000'000'000;
  // Entries for one item count together: Many and 1 more are refused though each alone could be
  // paid. Gems in the first list take 10 free and 5 paid ones, leaving just the 20 that 999 asks
  // for; one gem more and it fails. The count above 32 bits would shrink to 1 if it were narrowed.
  for (auto [price, isPaid, gems, left] : {std::tuple{Price{{20, Many - 1}, {2, 5}, {20, 1}}, true, 30, int64_t(0)},
                                           {{{20, Many}, {2, 5}, {20, 1}}, false, 35, Many},
                                           {{{2, 15}, {999, 20}}, true, 0, Many},
                                           {{{2, 16}, {999, 20}}, false, 35, Many},
                                           {{{2, (int64_t(1) << 32) + 1}}, false, 35, Many},
                                           {{{2, 5}, {20, 0}}, false, 35, Many},
                                           {{{2, 5}, {99, 1}}, false, 35, Many}}) {
    SCOPED_TRACE(testing::PrintToString(price));
    App::Repository()->Item()->Set(New<UserItemEntity>(20, Many));
    // The list begins with a null entry, which must be passed over without spoiling the payment.
    List<Ref<DataItem>> items = {Ref<DataItem>()};
    for (auto [id, count] : price) items.Add(New<DataItem>(id, count));

    EXPECT_EQ(player.Run(PayerWithGems(10, 25)->PayAsync(items)), isPaid);
    EXPECT_EQ(StoredGems().first + StoredGems().second, gems);
    EXPECT_EQ(App::Repository()->Item()->Get(20)->Count, left);
  }
}

TEST(Pay, StageCoinsCostByTheStageAndAHugeCountIsNoBargain) {
  Player player{{.coins = 1'000'000}};
  auto user = PlaySession::CurrentUser();
  auto pay = New<PayUseCase>(user);
  EXPECT_TRUE(player.Run(pay->PayAsync(E_PayType::CoinStage, 25)));
  EXPECT_EQ(user->Coin(), 1'000'000 - DataWorld::GetBaseCoin(1, 1) * 30);
  // The product must not wrap around to a small or negative price that the user could afford.
  EXPECT_FALSE(player.Run(pay->PayAsync(E_PayType::CoinStage, INT32_MAX)));
}

TEST(Pay, ThePassPaysForAnAdvertThatIsNotThere) {
  Player player;
  auto pay = PayerWithGems(0, 0);
  EXPECT_FALSE(player.Run(pay->PayItemAsync(99, 1)));
  // The dialog may appear after the payment has already been answered, so the game is played on
  // until it does.
  player.PlayUntil([&] { return !player.Dialogs.empty(); });
  EXPECT_TRUE(player.Dialogs[0].contains(Localize::Get(E_Localize::NotReadyAds))) << player.Dialogs[0];
  App::Repository()->Item()->Add(9001, 1);
  EXPECT_TRUE(player.Run(pay->PayAsync(E_PayType::Ads, 0)));
  // The pass is only looked at and not used up, so one remains after paying.
  EXPECT_EQ(App::Repository()->Item()->Get(9001)->Count, 1);
}
