#pragma once
#include "framework/network/Request.h"

/// Has the server check a purchase from the store.
namespace Api::Shop::Purchase {
struct Product : Record {
  std::string transactionId, productId;
  FIELDS(transactionId, productId)
};

struct Response : ::Response {
  Ref<Purchase::Product> Product;
  int32_t Code = 0;  ///< 0 or less: confirmed. 1: used already. 2: no valid receipt. 3: the service is unavailable.
  int32_t GivenElsewhere = 0;  ///< 1: the player has had the goods on another game server.
  FIELDS(Product, Code, GivenElsewhere)
};

struct Request : ::Request {
  std::string AppId;
  std::string PurchaseKey;  ///< The product's id in the store.
  std::string Receipt;      ///< The store's id of the transaction.
  FIELDS(AppId, PurchaseKey, Receipt)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("live_qv/receipt_and"); }
};
}  // namespace Api::Shop::Purchase
