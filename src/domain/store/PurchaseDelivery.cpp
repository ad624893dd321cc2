/*
 * Turns a paid transaction into goods in the player's save and settles what one save owes for
 * another. `Give` and `GiveOwed` find the shop row, decide on the goods and meet in `GiveGoods`,
 * which applies the rewards and adds the transaction to `IAP`. A transaction can stand in three
 * lists: `OpenIAP` while its delivery is unsettled, `OwedIAP` when another save brought it, and
 * `IAP` once it is given. `OnlyIn`, `Owe` and `TakeOpen` carry entries from one save to the other,
 * before `GiveOwed` works off the debt.
 */
#include "domain/store/PurchaseDelivery.h"

#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/shop/ShopMaster.h"

namespace {
/// A pack that comes back every year has a row for each year, and one product. The limit is that of the row on sale.
Ref<ShopMaster> RowOfProduct(const std::string& productId) {
  const auto rows = ShopMaster::GetList().Where([&](auto& row) { return row->GetPurchaseKey() == productId; });
  // Without a row on sale the first one serves, so a purchase that was left pending past the end
  // of the sale can still be given. Null means that no row has the product.
  const auto onSale = rows.Find([](auto& row) { return New<DataShop>(row)->IsTime(); });
  return onSale || rows.empty() ? onSale : rows.First();
}

/// The note of the transaction enters the account together with the goods, or leaves there what is owed.
List<Ref<DataRewardItem>> GiveGoods(const ShopMaster& row, const PurchaseLog& purchase, E_LogEvent event) {
  const auto user = PlaySession::CurrentUser();
  auto rewards = New<DataRewardGroup>(purchase.Goods)->Rewards().Copy();
  if (row.Mileage > 0) rewards.Add(New<DataRewardItem>(E_ItemType::Mileage, row.Mileage));

  New<RewardUseCase>(user, PlaySession::CurrentHero())->Apply(rewards, RewardUseCase::Origin::Bought);
  user->AddIAP(purchase.Tid, purchase.Key, row.ShopId);
  // `AddIAP` puts the new note last; the goods are written into it so that `GiveOwed` can hand out
  // the same ones if this save is left for another.
  PurchaseLog& note = *user->IAP().Last();
  note.Goods = purchase.Goods;
  if (purchase.Ts > 0) note.Ts = purchase.Ts;  // what may be bought once a month counts for the month it was paid in
  for (auto& waiting : {user->Saved().OwedIAP, user->Saved().OpenIAP})
    waiting.RemoveIf([&](auto& note) { return note->Tid == purchase.Tid; });
  New<UserDataUseCase>()->Update(user);
  New<UserLogUseCase>()->GetItem(event, rewards, {row.ShopId, row.TargetId});
  rewards.AddRange(PurchaseDelivery::GivePassPresents(row));
  return rewards;
}

// With `FirstReward` 501 and `TargetId` 500, a purchase count of 0 brings 501 and a count of 1
// brings 500; with `FirstReward` 0 it is 500 each time.
int32_t NextGoods(const ShopMaster& row) {
  return PurchaseDelivery::BringsFirstReward(row) ? row.FirstReward : row.TargetId;
}

/// What operators take out of a list in the cloud leaves a hole.
List<Ref<PurchaseLog>> AllPurchases(const UserDataEntity& save) {
  List<Ref<PurchaseLog>> all;
  for (auto& part : {save.IAP, save.OwedIAP}) {
    if (part) all.AddRange(part.Where([](auto& purchase) { return bool(purchase); }));
  }
  return all;
}
}  // namespace

bool PurchaseDelivery::IsGiven(const std::string& transactionId) {
  // Looks in `IAP` alone: what is open or owed counts as not given.
  return bool(PlaySession::CurrentUser()->IAP().Find([&](auto& purchase) { return purchase->Tid == transactionId; }));
}

bool PurchaseDelivery::BringsFirstReward(const ShopMaster& row) {
  if (row.FirstReward < 1) return false;
  const auto user = PlaySession::CurrentUser();
  bool byId = GlobalConfigMaster::GetInt(E_GlobalConfig::ShopFirstRewardById) != 0;
  // Counted by row, a new row for the same product starts at 0 again; counted by purchase keys,
  // earlier purchases under the same keys count too.
  return (byId ? user->GetPurchaseCount(row.ShopId) : user->GetPurchaseCount(row.GetPurchaseKeysAll())) == 0;
}

List<Ref<DataRewardItem>> PurchaseDelivery::Give(const std::string& productId, const std::string& transactionId,
                                                 bool wasPending) {
  auto row = RowOfProduct(productId);
  // Thrown before anything is applied, so nothing is half given and the caller's open note stays.
  if (!row) throw std::runtime_error("the shop doesn't sell " + productId);

  PurchaseLog purchase;
  purchase.Key = productId;
  purchase.Tid = transactionId;
  purchase.Goods = NextGoods(*row);
  return GiveGoods(*row, purchase, wasPending ? E_LogEvent::ShopPurchasePending : E_LogEvent::ShopPurchase);
}

void PurchaseDelivery::NoteOpen(const std::string& productId, const std::string& transactionId, bool isOpen) {
  const auto user = PlaySession::CurrentUser();
  auto& notes = user->Saved().OpenIAP;
  // Removing first keeps one note per transaction, however often the receipt is sent.
  notes.RemoveIf([&](auto& note) { return note->Tid == transactionId; });
  if (isOpen) {
    notes.Add(New<PurchaseLog>());
    notes.Last()->Key = productId;
    notes.Last()->Tid = transactionId;
  }
  New<UserDataUseCase>()->Update(user);
}

List<Ref<PurchaseLog>> PurchaseDelivery::OnlyIn(const UserDataEntity& save, const UserDataEntity& than, int32_t since) {
  const auto others = AllPurchases(than);
  return AllPurchases(save).Where([&](auto& purchase) {
    // With `since` 100, an entry of 99 is left out and one of 100 is kept, unless the other save
    // has given or owes the transaction.
    return purchase->PlayTime >= since && !others.Find([&](auto& other) { return other->Tid == purchase->Tid; });
  });
}

void PurchaseDelivery::Owe(UserDataEntity& save, const List<Ref<PurchaseLog>>& purchases) {
  if (!save.OwedIAP) save.OwedIAP = {};
  // Changes the shared entries, so the save they came from sees the new `PlayTime` too.
  for (auto& purchase : purchases) purchase->PlayTime = save.PlayTime;  // that of the other save tells nothing here
  save.OwedIAP.AddRange(purchases);
}

void PurchaseDelivery::TakeOpen(UserDataEntity& save, const UserDataEntity& from) {
  if (!from.OpenIAP) return;
  if (!save.OpenIAP) save.OpenIAP = {};
  save.OpenIAP.AddRange(from.OpenIAP);
}

void PurchaseDelivery::GiveOwed() {
  // A copy, because `GiveGoods` removes each entry from `OwedIAP` while the loop runs.
  const auto owed = PlaySession::CurrentUser()->Saved().OwedIAP.Copy();
  if (owed.empty()) return;
  for (auto& purchase : owed) {
    auto row = ShopMaster::Get(purchase->ShopId);
    if (!row) row = RowOfProduct(purchase->Key);
    if (!row) continue;  // the tables may have it again some day
    // Older saves don't name the goods, and a pack of last year may have gone from the tables.
    if (New<DataRewardGroup>(purchase->Goods)->Rewards().empty()) purchase->Goods = NextGoods(*row);
    GiveGoods(*row, *purchase, E_LogEvent::ShopPurchasePending);
  }
  New<RepositoryStoreLocal>()->UpdateWithSave();
}

List<Ref<DataRewardItem>> PurchaseDelivery::GivePassPresents(const ShopMaster& row) {
  auto pass = MonthlyFeeMaster::GetList().Find([&](auto& pass) { return pass->ShopId == row.ShopId; });
  if (!pass) return {};
  auto rewards = New<DataRewardGroup>(pass->RewardDirect)->Rewards();
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())
      ->Apply(rewards, RewardUseCase::Origin::Bought);
  New<UserLogUseCase>()->GetItem(E_LogEvent::MonthlyFeeStart, rewards, {pass->Key, 0});
  return rewards;
}

Task<bool> PurchaseDelivery::SaveAsync() { return New<DB_UserDataUseCase>()->SaveAsync(true); }
