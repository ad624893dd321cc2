#include "platform/store/LocalStore.h"

#include <algorithm>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "platform/PlatformError.h"
#include "platform/device/DeviceSheet.h"

LocalStore::LocalStore(std::string file, std::function<int64_t(const std::string&)> price)
    : _file(std::move(file)), _price(std::move(price)) {}

Task<> LocalStore::StartAsync(std::vector<std::string> productIds) {
  _receipts = JsonValue::Members{};
  auto isWhole = [this](const std::string& text) {
    try {
      _receipts = JsonValue::Read(text);
      return true;
    } catch (const DataError&) {
      return false;
    }
  };
  if (!Files::ReadTwin(_file, isWhole) && Files::Exists(_file)) throw PlatformError("the receipts are damaged");
  // What was paid for comes until it is confirmed, whether it is still sold or not.
  if (auto* owed = _receipts.As<JsonValue::Members>()) {
    for (auto& [id, transaction] : *owed) productIds.push_back(id);
  }
  _products.clear();
  for (auto& id : productIds) {
    const int64_t price = _price(id);
    if (price <= 0 && _receipts[id].IsNull()) continue;
    if (std::ranges::count(_products, id, [](auto& product) { return product->Id; }) > 0) continue;
    auto product = New<StoreProduct>();
    product->Id = id;
    product->Price = double(price);
    product->PriceText = Format("₩{0:N0}", price);
    product->Currency = "KRW";
    product->TransactionId = _receipts[id].ToString();
    product->HasReceipt = !product->TransactionId.empty();
    _products.push_back(product);
  }
  co_return;
}

void LocalStore::Purchase(const Ref<StoreProduct>& product) { AskAsync(product).Forget(); }

Task<> LocalStore::AskAsync(Ref<StoreProduct> product) {
  auto fail = [this, id = product->Id](PurchaseError reason) { _subjectFailure.Send({id, reason}); };
  if (std::ranges::find(_products, product) == _products.end()) co_return fail(PurchaseError::ProductUnavailable);
  if (product->HasReceipt) co_return fail(PurchaseError::ExistingPurchasePending);

  auto answer = DeviceSheet::Answer::No;
  try {
    answer = (co_await DeviceSheet::AskAsync("Prefab/Platform/StoreSheet", product->PriceText)).Answer;
  } catch (const Cancelled&) {
    co_return fail(PurchaseError::StoreUnavailable);
  }
  if (answer != DeviceSheet::Answer::Yes) co_return fail(PurchaseError::UserCancelled);

  if (product->HasReceipt) co_return fail(PurchaseError::ExistingPurchasePending);  // two questions at once

  std::string transaction = "local-" + Ciphers::ToHex(Ciphers::RandomBytes(12));
  if (!SetReceipt(product->Id, transaction)) co_return fail(PurchaseError::StoreUnavailable);
  product->TransactionId = transaction;
  product->HasReceipt = true;
  _subjectPurchase.Send(product);
}

void LocalStore::Confirm(const Ref<StoreProduct>& product) {
  product->HasReceipt = false;
  if (!SetReceipt(product->Id, {})) LogWarning("the purchase of " + product->Id + " will come again");
}

bool LocalStore::SetReceipt(const std::string& productId, JsonValue transaction) {
  auto receipts = _receipts;
  if (transaction.IsNull()) {
    receipts.Remove(productId);
  } else {
    receipts.Ensure(productId) = std::move(transaction);
  }
  if (!Files::WriteTwin(_file, receipts.Write(true))) return false;
  _receipts = std::move(receipts);
  return true;
}
