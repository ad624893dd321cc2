#pragma once
#include <algorithm>
#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/List.h"

enum class E_LimitShopConditionType : int32_t;
enum class E_PayType : int32_t;
enum class E_ShopItemType : int32_t;
class IconLoader;
class UserDataModel;
struct ShopLog;
struct ShopMaster;
struct ShopTimeSaleMaster;
struct StoreProduct;

/// Something that a shop sells: what it gives, what it costs, when and how often it can be had. A place of the time
/// sale is one as well, and takes name and price from the offer that fills it.
class DataShop : public Object {
public:
  /// Without a row, all but the id stays empty.
  explicit DataShop(int32_t shopId);
  explicit DataShop(Ref<ShopMaster> master);
  void Initialize();

  const Ref<ShopMaster>& Master() const { return _master; }
  int32_t ShopId() const { return _shopId; }
  /// The reward group; of a draw the kind of chest.
  int32_t TargetId() const { return _targetId; }
  int32_t FirstRewardForPurchase() const { return _firstRewardForPurchase; }
  int32_t Price() const { return _price; }
  int32_t CustomValue() const { return _customValue; }
  int32_t Mileage() const { return _mileage; }
  /// Purchases in one period; 0 for any number.
  int32_t LimitCount() const { return _limitCount; }
  /// Two devices may have bought more than the limit.
  int32_t LeftOfLimit(int32_t bought) const { return std::max(_limitCount - bought, 0); }
  E_LimitShopConditionType LimitType() const { return _limitType; }
  const std::string& PurchaseKey() const { return _purchaseKey; }
  const std::string& Name() const { return _name; }
  void Rename(std::string name) { _name = std::move(name); }
  const std::string& Desc() const { return _desc; }
  E_PayType PayType() const { return _payType; }
  /// The item to pay with where the pay type is `Item`.
  int32_t PayId() const { return _payId; }
  /// The item in which the price stands, currencies among them; 0 for money and for what is free.
  int32_t PriceItemId() const;
  E_ShopItemType ShopItemType() const { return _shopItemType; }
  const Ref<ShopTimeSaleMaster>& TimeSaleMaster() const { return _timeSaleMaster; }
  /// Of an offer that shows what its chest holds: cell and purchase draw with it, so that it is what is given.
  int32_t TimeSaleSeed() const { return _seedForTimeSale; }
  std::string Icon() const;
  const Ref<::IconLoader>& IconLoader();
  bool IsNew() const;
  bool IsShowMulti() const;
  bool IsGacha() const;

  /// The ends of the sale, in UTC; nothing where it has none.
  const std::optional<DateTime>& Start() const { return _start; }
  const std::optional<DateTime>& End() const { return _end; }
  bool IsTime() const;
  bool IsShow() const;
  /// How long the sale still runs; empty where it has no end.
  std::string GetEndTime() const;

  /// The store's price; that of the table in won as long as the store hasn't told one.
  std::string LocalizePrice() const;
  Ref<StoreProduct> GetProductInfo() const;

  /// How many of the player's purchases count against the limit now.
  int32_t BuyCountForLimited(const List<Ref<ShopLog>>& buyLog) const;
  /// The same for purchases of this row at these times, in Unix ms.
  int32_t BuyCountForLimited(const List<int64_t>& times) const;

  /// Fills this place of the time sale with an offer, or empties it.
  void SetTimeSale(Ref<ShopTimeSaleMaster> master, const Ref<UserDataModel>& user, int32_t seed);
  /// An offer of group 0 is free until it has been taken once.
  void UpdatePayType(const Ref<UserDataModel>& user);

private:
  void NameAfterReward();

  Ref<ShopMaster> _master;
  int32_t _shopId = 0, _targetId = 0, _firstRewardForPurchase = 0, _price = 0, _customValue = 0, _mileage = 0;
  int32_t _limitCount = 0;
  E_LimitShopConditionType _limitType{};
  std::string _purchaseKey, _name, _desc;
  Ref<::IconLoader> _iconLoader;
  E_PayType _payType{};
  int32_t _payId = 0;
  E_ShopItemType _shopItemType{};
  Ref<ShopTimeSaleMaster> _timeSaleMaster;
  std::optional<DateTime> _start, _end;
  int32_t _seedForTimeSale = 0;
};
