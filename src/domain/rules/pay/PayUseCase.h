#pragma once
#include <optional>
#include <string>
#include <utility>

#include "engine/core/List.h"
#include "engine/core/Task.h"

enum class E_PayType : int32_t;
class DataItem;
class DataPay;
class UserDataModel;
class UserDataUseCase;

/// The one place where prices are checked and taken. A price is taken whole or not at all, and is in the stores when
/// the call returns; only an advert is waited for.
class PayUseCase : public Object {
public:
  /// In a battle the model is the battle's. Currencies are always logged, items where `isLog` is set.
  explicit PayUseCase(Ref<UserDataModel> userModel, bool isLog = true);

  /// A balance that is short says so in a dialog. A price below 1 is refused without a word; adverts have none.
  Task<bool> PayAsync(E_PayType pay, int64_t price);
  /// The same by item id, which may stand for a currency, energy or an advert.
  Task<bool> PayItemAsync(int32_t itemId, int64_t count);
  /// All entries or none, and without a dialog.
  Task<bool> PayAsync(List<Ref<DataItem>> items);
  Task<bool> PayAsync(Ref<DataPay> pay);

  bool CheckHasCount(const Ref<DataItem>& item, bool log = false) const;
  /// Entries that draw on one balance count together.
  bool CheckHasCount(const List<Ref<DataItem>>& items, bool log = false) const;
  bool CheckHasCount(const Ref<DataPay>& pay) const;
  List<Ref<DataItem>> GetNotEnoughItems(const List<Ref<DataItem>>& items) const;
  /// What the player holds of a currency; for other pay types, of the item.
  Ref<DataItem> GetHasItem(E_PayType payType, int32_t itemId) const;

  /// One purchase for real money: whether it succeeded, and then its transaction id, otherwise the product's.
  static Task<std::pair<bool, std::string>> PurchaseAsync(std::string purchaseKey);

private:
  bool PayCurrency(E_PayType pay, int64_t price);
  bool PayEnergy(int64_t price);
  Task<bool> PayAdvertAsync();
  /// Nothing for what can't be held.
  std::optional<int64_t> HeldOf(int32_t itemId) const;

  Ref<UserDataModel> _userModel;
  Ref<UserDataUseCase> _userUseCase;
  bool _isLog;
};
