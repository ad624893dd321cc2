#pragma once
#include <functional>
#include <optional>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "framework/input/InputBlockController.h"
#include "platform/store/Store.h"

class DataRewardItem;

/// Purchases with real money, one at a time. The game server checks each receipt; then the goods are given and saved
/// here (`PurchaseDelivery`), and only then is the purchase confirmed at the store. Whatever breaks in between, the
/// store offers it again, and no transaction is given twice. Listeners of `OnSuccess` only show what was given.
class IAPManager : public Object {
public:
  /// Without a store it never gets ready.
  explicit IAPManager(Ref<Store> store);

  /// False where the store failed or took more than 8 s; one that answers later can be used all the same. `onError`
  /// runs at every purchase that fails. It needs the player's save, which knows what other devices have left open.
  Task<bool> InitializeAsync(List<std::string> productIds, std::function<void(bool)> onInitialized = nullptr,
                             std::function<void()> onError = nullptr);
  bool CheckInitialized() const { return _isInitialized; }
  bool IsEnable() const { return _isInitialized; }
  /// Not a phone: its store leaves the input as it is.
  bool IsEditor() const { return _isEditor; }

  /// By product id; empty until the store has answered.
  const Map<std::string, Ref<StoreProduct>>& Products() const { return _dicProducts; }
  Ref<StoreProduct> GetProduct(const std::string& productId) const { return _dicProducts.Get(productId); }

  /// Finishes what is pending, then asks the store. The outcome comes as one of the two events.
  Task<> PurchaseAsync(std::string productId);
  /// With the product's id.
  Observable<std::string>& OnFail() { return _subjectPurchaseFail; }
  /// With the ids of product and transaction.
  Observable<std::string, std::string>& OnSuccess() { return _subjectPurchaseSuccess; }
  /// What a transaction of this run has given; empty for any other.
  List<Ref<DataRewardItem>> RewardsOf(const std::string& transactionId) const { return _given.Get(transactionId); }

  /// Paid and not confirmed, and not just being bought.
  bool IsPendingProduct(const Ref<StoreProduct>& product) const;
  /// Finishes the purchases that were paid and never confirmed, and tells the player. False where the game server
  /// doesn't answer.
  Task<bool> CheckPendingProductAsync();
  /// Confirms them without giving anything, and notes each for the crash reports.
  void ForceConfirmPendingProduct();
  /// The same without a note.
  void ClearAllPendingPurchase();

private:
  Task<> StartStoreAsync(List<std::string> productIds);
  void OnInitialized();
  void EndInitialize(bool isReady);
  void ProcessPurchase(const Ref<StoreProduct>& product);
  void OnPurchaseFailed(const PurchaseFailure& failure);

  // Both tell whether the game server answers.
  Task<bool> FinishPendingBeforeAsync(std::string productId);
  Task<bool> OnSendReceiptAsync(Ref<StoreProduct> product, bool wasPending);
  List<Ref<StoreProduct>> PendingProducts() const;
  void Fail(const std::string& productId);
  void BlockInput();
  void ReleaseInput();

  Ref<Store> _store;
  bool _isEditor, _isInitialized = false;
  Map<std::string, Ref<StoreProduct>> _dicProducts;
  Ref<StoreProduct> _purchasingProduct;
  /// About to be bought: the end of an earlier purchase of it must not be taken for that of the new one.
  std::string _awaitedProductId;
  Map<std::string, List<Ref<DataRewardItem>>> _given;

  std::function<void(bool)> _onInitialized;
  std::function<void()> _onError;
  std::optional<Completion<bool>> _initailzeTask;
  std::optional<InputBlock> _inputBlock;
  Subject<std::string> _subjectPurchaseFail;
  Subject<std::string, std::string> _subjectPurchaseSuccess;
};
