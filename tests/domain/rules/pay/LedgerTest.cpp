/*
 * Plays long random runs of grants, payments, saves and loads, and keeps a plain ledger beside
 * them by simple arithmetic. After each step the counts read from the stores must equal the
 * ledger, so anything made or lost shows at the step that caused it. A save copies the ledger and
 * a load puts that copy back, just as the stores should. Everything runs once without and once
 * with an open session.
 */
#include <gtest/gtest.h>

#include <map>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/define/Const.h"
#include "master/define/ItemEnums.h"
#include "master/shop/RecoveryMaster.h"

namespace {
/// Counts by item id; the gems' id stands for the free ones alone.
using Ledger = std::map<int32_t, int64_t>;
constexpr int32_t FreeGems = Const::ITEM_ID_GEM, PaidGems = Const::ITEM_ID_PAY_GEM;
constexpr int32_t LedgerItems[] = {Const::ITEM_ID_COIN,
                                   FreeGems,
                                   PaidGems,
                                   Const::ITEM_ID_ASCEND_POINT,
                                   Const::ITEM_ID_RUBY,
                                   Const::ITEM_ID_MILEAGE,
                                   Const::ITEM_ID_ENERGY,
                                   Const::ITEM_ID_VARKELPOINT,
                                   20};

/// Read from the stores, past every model.
Ledger StoredLedger() {
  auto& stores = App::Repository();
  auto& user = stores->User()->Get();
  auto energy = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Energy);
  Ledger held = {{Const::ITEM_ID_COIN, user->Coin},
                 {FreeGems, user->FreeGem},
                 {PaidGems, user->PayGem},
                 {Const::ITEM_ID_ASCEND_POINT, user->AscendPoint},
                 {Const::ITEM_ID_RUBY, user->Ruby},
                 {Const::ITEM_ID_MILEAGE, user->Mileage},
                 {Const::ITEM_ID_ENERGY, energy->GetPointByTimeElapsed()}};
  // Counts in the item store are added to those of the account, so a currency booked in the wrong
  // place shows up. The += also creates missing ids with 0, which gives the maps equal keys to
  // compare.
  for (int32_t id : LedgerItems) {
    auto item = stores->Item()->Get(id);
    held[id] += item ? item->Count : 0;
  }
  return held;
}

/// Takes all of the price or nothing.
bool BookPrice(Ledger& ledger, const List<Ref<DataItem>>& price) {
  // The price is tried on a copy, so a refusal leaves the ledger untouched even when some entries
  // could be paid.
  Ledger after = ledger;
  for (auto& item : price) after[item->ItemId()] -= item->Count();
  // Paid gems cover what the free ones lack: 10 free against a price of 30 leaves -20, which is
  // taken from the paid gems while the free ones go to 0.
  if (after[FreeGems] < 0) after[PaidGems] += std::exchange(after[FreeGems], 0);
  if (std::ranges::any_of(after, [](auto& entry) { return entry.second < 0; })) return false;
  ledger = after;
  return true;
}
}  // namespace

TEST(Ledger, NothingIsMadeOrLostByPayingGrantingSavingAndLoading) {
  for (bool hasBattle : {false, true}) {
    Player player{{.session = hasBattle}};
    RecoveryMaster::Get("Energy")->Time = 1'000'000;  // time brings none meanwhile
    // Saved before the first step, because a load may come before the run's first own save and
    // must then match the copy taken here.
    New<RepositoryStoreLocal>()->UpdateWithSave();
    Ledger ledger = StoredLedger(), saved = ledger;
    // Fixed seeds repeat the same steps on each run, so a reported step number can be found again.
    Random random(hasBattle ? 1 : 2);
    auto anyItem = [&] { return LedgerItems[random.Range(0, int32_t(std::size(LedgerItems)))]; };
    int32_t paid = 0, refused = 0;

    for (int32_t step = 0; step < 1500; ++step) {
      // Fetched anew each step, since a load replaces the data behind it.
      auto user = player.User();
      if (int32_t action = random.Range(0, 100); action < 45) {
        int32_t id = anyItem(), count = random.Range(1, 40);
        bool isPurchase = random.Range(0, 4) == 0;
        using enum RewardUseCase::Origin;
        New<RewardUseCase>(user, nullptr)->Apply(E_ItemType::Item, id, count, 0, isPurchase ? Bought : Earned);
        // Bought gems are booked as paid ones; for the other items the origin makes no difference
        // to the count.
        ledger[id == FreeGems && isPurchase ? PaidGems : id] += count;
      } else if (action < 92) {
        List<Ref<DataItem>> price;
        // One to four entries, which may name the same item more than once, so their counts have
        // to be added up before judging.
        for (int32_t n = random.Range(1, 5); n > 0; --n) price.Add(New<DataItem>(anyItem(), random.Range(1, 40)));
        auto pay = New<PayUseCase>(user);
        bool isPaid = player.Run(price.Count() > 1 ? pay->PayAsync(price)
                                                   : pay->PayItemAsync(price[0]->ItemId(), price[0]->Count()));
        // BookPrice both foretells the answer and books the price, so it must run exactly once per
        // payment.
        ASSERT_EQ(isPaid, BookPrice(ledger, price)) << "step " << step;
        ++(isPaid ? paid : refused);
      } else if (action < 98) {
        New<RepositoryStoreLocal>()->UpdateWithSave();
        saved = ledger;
      } else {
        // The session is closed before the data is exchanged, and what happened since the last
        // save is lost on both sides.
        player.CloseSession();
        App::Repository()->Set(RepositoryStoreLocal::Load());
        if (hasBattle) player.OpenSession();
        ledger = saved;
      }
      ASSERT_EQ(StoredLedger(), ledger) << "step " << step << (hasBattle ? " in a battle" : "");
    }
    // Guards against a run in which nearly all payments go the same way and one outcome is hardly
    // tested.
    EXPECT_GT(std::min(paid, refused), 100);
  }
}
