#pragma once
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Subject.h"

/// Something that the store sells. There is one object for each, whoever asks for it.
struct StoreProduct : Object {
  std::string Id;
  std::string PriceText;  ///< As the player's country writes it.
  double Price = 0;
  std::string Currency;       ///< ISO code
  std::string TransactionId;  ///< Of the last purchase, also after it was confirmed.
  bool HasReceipt = false;    ///< It isn't confirmed yet.
};

ENUM(PurchaseError, Unknown, StoreUnavailable, UserCancelled, ProductUnavailable, ExistingPurchasePending)

struct PurchaseFailure {
  std::string ProductId;
  PurchaseError Reason;
};

/// The store of the device. It keeps a purchase until the game has confirmed it, over restarts too: what the player
/// paid for and didn't get is found at the next start as a product with a receipt.
class Store : public Object {
public:
  /// With the ids of all that can be bought again and again, and that by which the game knows who buys. What other
  /// buyers have left open waits for them, and keeps nobody from buying. Throws a `PlatformError` where there is no
  /// store; may take as long as it likes.
  virtual Task<> StartAsync(std::vector<std::string> productIds, std::string buyer) = 0;
  /// Empty before the start.
  virtual const std::vector<Ref<StoreProduct>>& Products() const = 0;

  /// Asks the player. Ends in one of the two events.
  virtual void Purchase(const Ref<StoreProduct>& product) = 0;
  /// The player has got what was bought.
  virtual void Confirm(const Ref<StoreProduct>& product) = 0;
  /// Another buyer has paid. This one doesn't find the purchase again, and can make one of their own.
  virtual void LeaveToOthers(const Ref<StoreProduct>& product) = 0;

  Observable<Ref<StoreProduct>>& OnPurchase() { return _subjectPurchase; }
  Observable<PurchaseFailure>& OnFailure() { return _subjectFailure; }

protected:
  Subject<Ref<StoreProduct>> _subjectPurchase;
  Subject<PurchaseFailure> _subjectFailure;
};
