/*
 * Keeps the purchase history of the account: the time-sale lists, the log of real-money purchases
 * and the log of shop entries bought. Both logs grow by one entry per call and are stamped in
 * milliseconds by the network clock. Purchase counts are made by going through the log, so there
 * is no counter to keep in step. CleanMileageLog trims the shop log alone.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/shop/DataShop.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"

void UserDataModel::ClearTimeSale() {
  _saved->TimeSaleItems.Clear();
  _saved->PickTimeSaleItems.Clear();
}

// Doesn't look for a transaction id already logged, so call it once per purchase; a second call
// would raise the counts again.
void UserDataModel::AddIAP(std::string transactionId, std::string purchaseKey, int32_t shopId) {
  auto log = New<PurchaseLog>();
  log->Key = std::move(purchaseKey);
  log->Tid = std::move(transactionId);
  log->ShopId = shopId;
  log->Ts = App::Ntp()->UnixTimeMs();
  log->P = PlatformCode;
  log->PlayTime = PlayTime();
  _saved->IAP.Add(log);
  TellMove("purchases", 1);
}

int32_t UserDataModel::GetPurchaseCount(const List<std::string>& purchaseKeys) const {
  // Counts log entries, so a key given twice in the list doesn't count a purchase twice.
  return int32_t(std::ranges::count_if(_saved->IAP, [&](auto& log) { return purchaseKeys.Contains(log->Key); }));
}

int32_t UserDataModel::GetPurchaseCount(int32_t shopId) const {
  return int32_t(std::ranges::count_if(_saved->IAP, [&](auto& log) { return log->ShopId == shopId; }));
}

void UserDataModel::AddShopLog(const Ref<DataShop>& data) {
  // The leading colons are needed: inside this class, the plain name finds the method ShopLog
  // instead of the type.
  auto log = New<::ShopLog>();
  log->Id = data->ShopId();
  log->Ts = App::Ntp()->UnixTimeMs();
  _saved->ShopLog.Add(log);
}

/// What an account may buy only so often isn't forgotten.
void UserDataModel::CleanMileageLog() {
  // Held in 64 bits because the product outgrows 32: 30 days are 2,592,000,000 milliseconds.
  int64_t days = GlobalConfigMaster::GetInt(E_GlobalConfig::CleanMileageLogDay);
  int64_t oldest = App::Ntp()->UnixTimeMs() - days * 86'400'000;
  _saved->ShopLog.RemoveIf([oldest](auto& log) {
    // Only old entries are looked up. If the shop row no longer exists, no limit can apply and the
    // entry goes.
    const auto row = log->Ts < oldest ? ShopMaster::Get(log->Id) : nullptr;
    const auto shop = row ? New<DataShop>(row) : nullptr;
    const bool countsForGood = shop && shop->LimitCount() > 0 && shop->LimitType() == E_LimitShopConditionType::Account;
    // The age is tested again because countsForGood is also false for recent entries, which must
    // stay.
    return log->Ts < oldest && !countsForGood;
  });
}
