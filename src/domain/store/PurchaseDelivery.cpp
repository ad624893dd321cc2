#include "domain/store/PurchaseDelivery.h"

#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/shop/ShopMaster.h"

namespace {
/// A pack that comes back every year has a row for each year, and one product. The limit is that of the row on sale.
Ref<ShopMaster> RowOfProduct(const std::string& productId) {
  const auto rows = ShopMaster::GetList().Where([&](auto& row) { return row->GetPurchaseKey() == productId; });
  const auto onSale = rows.Find([](auto& row) { return New<DataShop>(row)->IsTime(); });
  return onSale || rows.empty() ? onSale : rows.First();
}
}  // namespace

bool PurchaseDelivery::IsGiven(const std::string& transactionId) {
  return bool(PlaySession::CurrentUser()->IAP().Find([&](auto& purchase) { return purchase->Tid == transactionId; }));
}

bool PurchaseDelivery::BringsFirstReward(const ShopMaster& row) {
  if (row.FirstReward < 1) return false;
  const auto user = PlaySession::CurrentUser();
  bool byId = GlobalConfigMaster::GetInt(E_GlobalConfig::ShopFirstRewardById) != 0;
  return (byId ? user->GetPurchaseCount(row.ShopId) : user->GetPurchaseCount(row.GetPurchaseKeysAll())) == 0;
}

List<Ref<DataRewardItem>> PurchaseDelivery::Give(const std::string& productId, const std::string& transactionId,
                                                 bool wasPending) {
  auto row = RowOfProduct(productId);
  if (!row) throw std::runtime_error("the shop doesn't sell " + productId);

  auto user = PlaySession::CurrentUser();
  auto rewards = New<DataRewardGroup>(BringsFirstReward(*row) ? row->FirstReward : row->TargetId)->Rewards().Copy();
  if (row->Mileage > 0) rewards.Add(New<DataRewardItem>(E_ItemType::Mileage, row->Mileage));

  New<RewardUseCase>(user, PlaySession::CurrentHero())->Apply(rewards, RewardUseCase::Origin::Bought);
  user->AddIAP(transactionId, productId, row->ShopId);
  New<UserDataUseCase>()->Update(user);
  New<UserLogUseCase>()->GetItem(wasPending ? E_LogEvent::ShopPurchasePending : E_LogEvent::ShopPurchase, rewards,
                                 {row->ShopId, row->TargetId});
  rewards.AddRange(GivePassPresents(*row));
  return rewards;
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
