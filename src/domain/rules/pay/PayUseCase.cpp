/*
 * Checks prices against what the player holds and takes them. A price named by item id is turned
 * into a pay type first; currencies then go through the table below, energy through its recovery
 * counter, adverts through the ad service, and the rest through the item store. Lists are checked
 * as a whole before the first entry is taken. Balances come as optionals, and an empty one
 * compares as less than any number, so what can't be held counts as short. Purchases for real
 * money stand apart and use none of this state.
 */
#include "domain/rules/pay/PayUseCase.h"

#include "base/App.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/store/AdManager.h"
#include "domain/store/IAPManager.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"

namespace {
/// How one currency of the account is paid.
struct Currency {
  E_PayType Type;
  int32_t ItemId;
  void (UserDataModel::*Remove)(int64_t);
  E_Localize Shortage;
  // Empty where payments in this currency write no log entry.
  std::optional<E_ItemType> LoggedAs;
};

// A new currency needs a row here, or `PayCurrency` refuses it silently. `Coin` and `CoinStage`
// draw on the same balance and differ only in how the price is worked out.
constexpr Currency Currencies[] = {
    {E_PayType::Gem, Const::ITEM_ID_GEM, &UserDataModel::RemoveGem, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM,
     E_ItemType::Gem},
    {E_PayType::Coin, Const::ITEM_ID_COIN, &UserDataModel::RemoveCoin, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_COIN},
    {E_PayType::CoinStage, Const::ITEM_ID_COIN, &UserDataModel::RemoveCoin, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_COIN},
    {E_PayType::AscendPoint, Const::ITEM_ID_ASCEND_POINT, &UserDataModel::RemoveAscendPoint,
     E_Localize::POPUP_ASCEND_NOT_ENOUGH_POINT, E_ItemType::AscendPoint},
    {E_PayType::Ruby, Const::ITEM_ID_RUBY, &UserDataModel::RemoveRuby, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_RUBY,
     E_ItemType::Ruby},
    {E_PayType::Mileage, Const::ITEM_ID_MILEAGE, &UserDataModel::RemoveMileage,
     E_Localize::SYSTEM_ERROR_NOT_ENOUGH_MILEAGE, E_ItemType::Mileage},
    {E_PayType::VarkelPoint, Const::ITEM_ID_VARKELPOINT, &UserDataModel::RemoveVarkelPoint,
     E_Localize::SYSTEM_ERROR_NOT_ENOUGH_VARKELPOINT},
    {E_PayType::PayGem, Const::ITEM_ID_PAY_GEM, &UserDataModel::RemovePayGem,
     E_Localize::SYSTEM_ERROR_NOT_ENOUGH_PAYGEM, E_ItemType::PayGem}};

const Currency* CurrencyOf(E_PayType type) {
  auto found = std::ranges::find(Currencies, type, &Currency::Type);
  // Null for pay types that are no currency, such as items, energy and adverts; callers use that
  // to choose another way.
  return found == std::end(Currencies) ? nullptr : found;
}

/// Tells the player why, without waiting for the dialog.
bool RefusePayment(E_Localize reason) {
  if (App::Popup()) PopupExtension::ShowOk(App::Popup(), reason).Forget();
  return false;
}

/// All that a price asks of one item's balance. Paid gems are a part of the gems.
int64_t DemandOn(int32_t itemId, const List<Ref<DataItem>>& price) {
  int64_t demand = 0;
  for (auto& item : price) {
    if (!item) continue;
    // With 30 gems and 20 paid gems in one price, the demand on gems is 50 and that on paid gems
    // 20. It doesn't work the other way round: plain gems ask nothing of the paid ones.
    bool isPart = itemId == Const::ITEM_ID_GEM && item->ItemId() == Const::ITEM_ID_PAY_GEM;
    if (item->ItemId() == itemId || isPart) demand += item->Count();
  }
  return demand;
}
}  // namespace

PayUseCase::PayUseCase(Ref<UserDataModel> userModel, bool isLog)
    : _userModel(std::move(userModel)), _userUseCase(New<UserDataUseCase>()), _isLog(isLog) {}

Task<bool> PayUseCase::PayAsync(E_PayType pay, int64_t price) {
  // Has to come before the check of the price, as an advert has none and its number is ignored.
  if (pay == E_PayType::Ads) co_return co_await PayAdvertAsync();
  if (price < 1) co_return false;
  if (pay == E_PayType::Free) co_return true;
  co_return pay == E_PayType::Energy ? PayEnergy(price) : PayCurrency(pay, price);
}

bool PayUseCase::PayCurrency(E_PayType pay, int64_t price) {
  const Currency* currency = CurrencyOf(pay);
  if (!currency) return false;
  // The given number is only the input for the amount in coins. It must be converted before the
  // comparison, since the result is what is compared and removed.
  if (pay == E_PayType::CoinStage) price = _userModel->GetStageCoinForLastWorld(ToInt32(double(price)));
  if (_userModel->BalanceOf(pay) < price) return RefusePayment(currency->Shortage);

  (*_userModel.*currency->Remove)(price);
  _userUseCase->Update(_userModel);
  // Runs after the removal, so the balance in the log is the one that is left. `_isLog` plays no
  // part here.
  if (currency->LoggedAs) {
    New<UserLogUseCase>()->UseItem(E_LogEvent::UsePay, *currency->LoggedAs, price, *_userModel->BalanceOf(pay));
  }
  return true;
}

bool PayUseCase::PayEnergy(int64_t price) {
  auto energy = PlaySession::CurrentEnergy();
  // The points are compared first, so `UsePoint` runs only when they suffice; should it still
  // decline, the player gets the same refusal and nothing is stored or sent.
  if (energy->GetPointByTimeElapsed() < price || !energy->UsePoint(int32_t(price))) {
    return RefusePayment(E_Localize::NotEnoughEnergy);
  }
  if (App::Session()) App::Session()->SendUseEnergy(int32_t(price));
  New<UserRecoveryUseCase>()->Update(energy);
  return true;
}

Task<bool> PayUseCase::PayAdvertAsync() {
  // Whoever holds the item or has the skill passes without an advert, even when none is ready.
  // That is why both are asked before the ad service.
  if (HeldOf(Const::ITEM_ID_ADS_REMOVE) > 0) co_return true;
  if (App::Session() && App::Session()->AccountSkill()->RemoveAds()) co_return true;
  if (!App::Ads() || !App::Ads()->IsReady()) co_return RefusePayment(E_Localize::NotReadyAds);
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AdsPassLive) == 1) co_return true;
  co_return co_await App::Ads()->PlayAsync();
}

Task<bool> PayUseCase::PayItemAsync(int32_t itemId, int64_t count) {
  if (itemId < 1 || count < 1) co_return false;
  E_PayType pay = ConstExtension::ConvertPayType(itemId);
  // Currencies, energy and adverts leave here; below, only the item store is concerned. This is
  // also the one branch that heeds `_isLog`.
  if (pay != E_PayType::Item) co_return co_await PayAsync(pay, count);

  auto items = New<UserItemUseCase>();
  auto item = items->GetModel(itemId);
  if (item->Count() < count) {
    Shortage::Tell(*item->Data());
    co_return false;
  }
  item->Remove(count);
  items->Update(item);
  if (_isLog) New<UserLogUseCase>()->UseItem(E_LogEvent::UsePay, count, item);
  co_return true;
}

Task<bool> PayUseCase::PayAsync(List<Ref<DataItem>> items) {
  // Empty entries go first because the checks after this read every entry. A list with nothing
  // left counts as paid.
  items = items.Where([](auto& item) { return bool(item); });
  bool hasBadEntry = std::ranges::any_of(items, [](auto& item) { return item->ItemId() < 1 || item->Count() < 1; });
  // All refusals that can be foreseen fall here, before anything is taken: the loop below doesn't
  // put back earlier entries if a later one fails.
  if (hasBadEntry || !CheckHasCount(items)) co_return false;

  // An advert never passes the check, so nothing waits here and no balance changes in between.
  for (auto& item : items) {
    if (!co_await PayItemAsync(item->ItemId(), item->Count())) co_return false;
  }
  co_return true;
}

Task<bool> PayUseCase::PayAsync(Ref<DataPay> pay) { return PayAsync(pay->PayItems()); }

std::optional<int64_t> PayUseCase::HeldOf(int32_t itemId) const {
  switch (E_PayType pay = ConstExtension::ConvertPayType(itemId)) {
    case E_PayType::Item: return New<UserItemUseCase>()->GetModel(itemId)->Count();
    // Includes the points that have come back with time, the same figure that `PayEnergy`
    // compares.
    case E_PayType::Energy: return PlaySession::CurrentEnergy()->GetPointByTimeElapsed();
    default: return _userModel->BalanceOf(pay);
  }
}

bool PayUseCase::CheckHasCount(const Ref<DataItem>& item, bool) const {
  return HeldOf(item->ItemId()) >= item->Count();
}

bool PayUseCase::CheckHasCount(const List<Ref<DataItem>>& items, bool) const {
  return GetNotEnoughItems(items).empty();
}

bool PayUseCase::CheckHasCount(const Ref<DataPay>& pay) const { return CheckHasCount(pay->PayItems()); }

List<Ref<DataItem>> PayUseCase::GetNotEnoughItems(const List<Ref<DataItem>>& items) const {
  // Each entry is measured against the demand of the whole list. With 5 held and two entries of 3
  // of the same item, both are returned, since 5 is less than 6, though either alone could be
  // paid.
  return items.Where([&](auto& item) { return item && HeldOf(item->ItemId()) < DemandOn(item->ItemId(), items); });
}

Ref<DataItem> PayUseCase::GetHasItem(E_PayType payType, int32_t itemId) const {
  // For a currency `itemId` is ignored, and the table supplies the id.
  if (auto* currency = CurrencyOf(payType)) return New<DataItem>(currency->ItemId, *_userModel->BalanceOf(payType));
  return New<UserItemUseCase>()->GetModel(itemId)->Data();
}

Task<std::pair<bool, std::string>> PayUseCase::PurchaseAsync(std::string purchaseKey) {
  Ref<IAPManager> store = App::IAP();
  if (!store || !store->CheckInitialized()) {
    if (App::Popup()) co_await PopupExtension::ShowOk(App::Popup(), E_Localize::PurchaseErrorServiceUnavailable);
    // Without a store the second value is empty rather than a product id. Unlike `RefusePayment`,
    // this waits until the dialog is closed.
    co_return std::pair(false, std::string());
  }

  Completion<std::pair<bool, std::string>> outcome;
  auto ended = outcome.Wait();
  // Both subscriptions must stand before the purchase starts, or a quick answer would be missed.
  // They stay in local variables so that they last until the outcome is there, and events of other
  // products are passed over.
  Subscription onFail = store->OnFail().Subscribe([=](std::string productId) {
    if (productId == purchaseKey) outcome.Set(std::pair(false, productId));
  });
  Subscription onSuccess = store->OnSuccess().Subscribe([=](std::string productId, std::string transactionId) {
    if (productId == purchaseKey) outcome.Set(std::pair(true, transactionId));
  });

  Connecting connecting;
  co_await store->PurchaseAsync(purchaseKey);
  // The result comes from the store's events; the return of `PurchaseAsync` alone doesn't tell
  // whether the purchase succeeded.
  co_return co_await ended;
}
