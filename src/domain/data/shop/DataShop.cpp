/*
 * Combines a shop row with the clock, the store and the player's purchases to tell what is sold,
 * at what price and how often. Initialize copies the row into fields, and NameAfterReward may then
 * replace the texts. For a place of the time sale, SetTimeSale lays an offer over price, pay type
 * and texts, and UpdatePayType works out the pay type again whenever the player's state may have
 * changed it.
 */
#include "domain/data/shop/DataShop.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "base/util/IconLoader.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/StagePrice.h"
#include "domain/store/IAPManager.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "framework/time/TimeUtility.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"
#include "master/text/Localize.h"

namespace {
// Two formats are tried, with slashes and then with hyphens. An empty text gives no date at all,
// which IsTime takes as no bound on that side.
std::optional<DateTime> SaleDate(const std::string& text) {
  if (text.empty()) return std::nullopt;
  auto date = DateTime::Parse(text, "yyyy/MM/dd HH:mm:ss", DateKind::Utc);
  // A start that is no date opens the sale, such an end closes it.
  return date ? *date : DateTime::Parse(text, "yyyy-MM-dd HH:mm:ss", DateKind::Utc).value_or(DateTime());
}

// A purchase within a day, week or month limit counts until TimeUtility says that its period is
// over. For an account limit it counts for good, and a limit type outside these four counts
// nothing.
bool CountsAgainstLimit(E_LimitShopConditionType limit, DateTime bought, DateTime now) {
  switch (limit) {
    case E_LimitShopConditionType::Account: return true;
    case E_LimitShopConditionType::Day: return !TimeUtility::IsTimeOver(TimeType::Day, bought, now);
    case E_LimitShopConditionType::Week: return !TimeUtility::IsTimeOver(TimeType::Week, bought, now);
    case E_LimitShopConditionType::Month: return !TimeUtility::IsTimeOver(TimeType::Month, bought, now);
  }
  return false;
}
}  // namespace

DataShop::DataShop(int32_t shopId) : _master(ShopMaster::Get(shopId)), _shopId(shopId) {
  if (_master) Initialize();
}

// The row must not be null here. _master is declared before _shopId and so is set first, which
// lets _shopId read from it after the parameter has been moved away.
DataShop::DataShop(Ref<ShopMaster> master) : _master(std::move(master)), _shopId(_master->ShopId) { Initialize(); }

void DataShop::Initialize() {
  _targetId = _master->TargetId;
  _firstRewardForPurchase = _master->FirstReward;
  _price = _master->price_value;
  _mileage = _master->Mileage;
  _payId = _master->PayId;
  _customValue = _master->CustomValue;
  _purchaseKey = _master->GetPurchaseKey();
  _limitType = E_LimitShopConditionType(_master->LimitType);
  _limitCount = _master->LimitCount;
  _payType = ParseEnum<E_PayType>(_master->pay_type);
  _shopItemType = ParseEnum<E_ShopItemType>(_master->Type);
  _name = Localize::GetName(_master);
  _desc = Localize::GetDesc(_master);
  // Needs the target, the item type and the row's own texts, so it comes after all of these.
  NameAfterReward();
  _start = SaleDate(_master->start);
  _end = SaleDate(_master->end);
}

/// A row that sells one thing needs no name of its own, and coins that grow with the stage tell how many they are.
void DataShop::NameAfterReward() {
  using enum E_ShopItemType;
  bool borrowsName =
      _name.empty() && (_shopItemType == Mileage || _shopItemType == PayGemShop || _shopItemType == SpecialShop);
  if (!borrowsName && _shopItemType != Coin) return;

  // The target is read as a reward group only for the types let through above.
  auto rewards = New<DataRewardGroup>(_targetId)->RewardsForDisplay();
  // With several rewards no single one could stand for the row, so the name then stays empty.
  if (borrowsName && rewards.size() == 1) {
    _name = rewards[0]->Name();
    _desc = rewards[0]->Desc();
  } else if (_shopItemType == Coin && !rewards.empty() && rewards[0]->ItemType() == E_ItemType::CoinStage) {
    _name = Localize::GetWithArgs(E_Localize::ShopCoinStageFormat, rewards[0]->ItemValue());
  }
}

std::string DataShop::Icon() const { return _master ? _master->icon_name : ""; }

const Ref<IconLoader>& DataShop::IconLoader() {
  // Made on first use and kept. The leading :: is needed because the method of the same name hides
  // the class.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

bool DataShop::IsNew() const { return _master && _master->IsNew == 1; }

bool DataShop::IsShowMulti() const { return _master && _master->IsShowMulti == 1; }

bool DataShop::IsGacha() const {
  switch (_shopItemType) {
    case E_ShopItemType::EquipPack:
    case E_ShopItemType::PayEquipPack:
    case E_ShopItemType::SkillPack:
    case E_ShopItemType::PickupSkillPack:
    case E_ShopItemType::PaySkillPack: return true;
    default: return false;
  }
}

bool DataShop::IsTime() const {
  // The time is read once, so both ends are judged by the same moment.
  DateTime now = App::Ntp()->UtcNow();
  return (!_start || TimeUtility::IsStartTime(*_start, now)) && (!_end || !TimeUtility::IsCloseTime(*_end, now));
}

bool DataShop::IsShow() const { return _master && _master->IsShow == 1 && IsTime(); }

std::string DataShop::GetEndTime() const {
  return _end ? ProjectUtil::GetRemainTimeShort(*_end, App::Ntp()->UtcNow()) : "";
}

std::string DataShop::LocalizePrice() const {
  if (auto product = GetProductInfo()) return product->PriceText;
  // Reads the row and not _price, which an offer of the time sale overwrites. A price of 1200
  // shows as ₩1,200.
  return Format("₩{0:N0}", _master ? _master->price_value : 0);
}

Ref<StoreProduct> DataShop::GetProductInfo() const {
  return App::IAP() && !_purchaseKey.empty() ? App::IAP()->GetProduct(_purchaseKey) : nullptr;
}

int32_t DataShop::BuyCountForLimited(const List<Ref<ShopLog>>& buyLog) const {
  // The log holds purchases of other rows too, so it is cut down to this id before the times are
  // counted.
  auto own = buyLog.Where([this](auto& purchase) { return purchase->Id == _shopId; });
  return BuyCountForLimited(own.Select([](auto& purchase) { return purchase->Ts; }));
}

int32_t DataShop::BuyCountForLimited(const List<int64_t>& times) const {
  // A limit count of 0 means no limit, so nothing needs counting.
  if (_limitCount == 0) return 0;
  const DateTime now = App::Ntp()->UtcNow();
  // Under a daily limit of 3, two purchases whose day is over and one of the current day give 1,
  // and LeftOfLimit(1) then gives 2.
  return int32_t(std::ranges::count_if(
      times.Items(), [&](int64_t time) { return CountsAgainstLimit(_limitType, DateTime::FromUnixMs(time), now); }));
}

int32_t DataShop::PriceItemId() const {
  // An offer names its own item. Without one the row's pay id holds, and a negative id becomes 0.
  if (_payType == E_PayType::Item) return _timeSaleMaster ? _timeSaleMaster->ItemId : std::max(_payId, 0);
  return _payType == E_PayType::Energy ? Const::ITEM_ID_ENERGY : ConstExtension::ConvertItemId(_payType);
}

void DataShop::SetTimeSale(Ref<ShopTimeSaleMaster> master, const Ref<UserDataModel>& user, int32_t seed) {
  _timeSaleMaster = std::move(master);
  if (!_timeSaleMaster) return;
  _price = _timeSaleMaster->Price;
  // Comes after the price is set, because for stage coins it replaces that price with one scaled
  // to the stage.
  UpdatePayType(user);
  _name = _desc = Localize::Get(_timeSaleMaster->LocalizeKey);
  // Adding the offer's id gives different offers different seeds under the same base: 5000 and id
  // 12 make 5012.
  _seedForTimeSale = seed + _timeSaleMaster->id;
}

void DataShop::UpdatePayType(const Ref<UserDataModel>& user) {
  if (!_timeSaleMaster) return;
  // Once the shop id is among the player's time sale items, the next call falls through to the
  // offer's own pay type. The free case leaves _price as it is.
  if (_timeSaleMaster->GroupKey == 0 && !user->TimeSaleItems().Contains(_shopId)) {
    _payType = E_PayType::Free;
    return;
  }
  _payType = ParseEnum<E_PayType>(_timeSaleMaster->PayType);
  if (_payType != E_PayType::CoinStage) return;
  // An offer doesn't get dearer while the player goes on.
  const auto begin = New<UserTimeStampUseCase>()->GetModel(E_TIMESTAMP::SHOP_TIME_SALE);
  // A world above 0 means that the time stamp holds a stage, and the price is taken from there;
  // otherwise the user model works it out. Both start from the offer's own price, so repeated
  // calls don't scale it twice.
  _price = begin->World() > 0 ? StagePrice(begin->World(), begin->Stage(), _timeSaleMaster->Price)
                              : user->GetStageCoinForLastWorld(_timeSaleMaster->Price);
}
