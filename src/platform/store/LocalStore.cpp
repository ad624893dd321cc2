/*
 * Plays a store on the device, with a file of receipts in place of a payment service. StartAsync
 * has to come first: it reads the receipts and builds the products, marking those for which this
 * buyer still has an open receipt. A purchase asks the player, saves a receipt and only then sends
 * its event. Confirm removes the receipt and LeaveToOthers marks it, both through SetReceipt,
 * which keeps file and memory alike.
 */
#include "platform/store/LocalStore.h"

#include <algorithm>
#include <map>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "platform/PlatformError.h"
#include "platform/device/DeviceSheet.h"

namespace {
/// Older versions noted the transaction of each product, and not who has bought it.
JsonValue ReadReceipts(const std::string& text) {
  JsonValue saved = JsonValue::Read(text), receipts = JsonValue::Members{};
  auto* entries = saved.As<JsonValue::Members>();
  if (!entries) throw DataError("no receipts");
  for (auto& [key, entry] : *entries) {
    // A text is the old form: {"gem": "local-1"} becomes {"local-1": {"Product": "gem"}}. Such a
    // receipt gets no buyer.
    if (auto* transaction = entry.As<std::string>()) {
      receipts.Ensure(*transaction).Ensure("Product") = key;
    } else {
      receipts.Ensure(key) = std::move(entry);
    }
  }
  return receipts;
}

// A receipt with a buyer is for that buyer alone. One without is offered to everybody except those
// whom LeaveToOthers has noted under "NotOf".
bool IsFor(const std::string& buyer, const JsonValue& receipt) {
  return receipt["Buyer"].IsNull() ? receipt["NotOf"][buyer].IsNull() : receipt["Buyer"].ToString() == buyer;
}
}  // namespace

LocalStore::LocalStore(std::string file, std::function<int64_t(const std::string&)> price)
    : _file(std::move(file)), _price(std::move(price)) {}

Task<> LocalStore::StartAsync(std::vector<std::string> productIds, std::string buyer) {
  _buyer = std::move(buyer);
  _receipts = JsonValue::Members{};
  // Checks a text and keeps its receipts in one go. When the text can't be read, the exception
  // comes before the assignment, so the receipts stay the empty object set above.
  auto isWhole = [this](const std::string& text) {
    try {
      _receipts = ReadReceipts(text);
      return true;
    } catch (const DataError&) {
      return false;
    }
  };
  // A missing file is simply a first start. One that exists but can't be read stops the start,
  // since going on would let the next purchase write over it.
  if (!Files::ReadTwin(_file, isWhole) && Files::Exists(_file)) throw PlatformError("the receipts are damaged");
  // What was paid for comes until it is confirmed, whether it is still sold or not.
  std::map<std::string, std::string> owed;  // transactions by product
  for (auto& [transaction, receipt] : *_receipts.As<JsonValue::Members>()) {
    // Adds the product to the list even if the caller didn't name it. With two open receipts for
    // one product the later in the loop wins; the other stays in the file for a later start.
    if (IsFor(_buyer, receipt)) owed[productIds.emplace_back(receipt["Product"].ToString())] = transaction;
  }
  _products.clear();
  for (auto& id : productIds) {
    const int64_t price = _price(id);
    if (price <= 0 && !owed.contains(id)) continue;
    // An owed product that the caller named as well is in the list twice by now.
    if (std::ranges::count(_products, id, [](auto& product) { return product->Id; }) > 0) continue;
    auto product = New<StoreProduct>();
    product->Id = id;
    product->Price = double(price);
    product->PriceText = Format("₩{0:N0}", price);
    product->Currency = "KRW";
    // For a product that isn't owed the lookup makes an empty text, and so HasReceipt becomes
    // false.
    product->TransactionId = owed[id];
    product->HasReceipt = !product->TransactionId.empty();
    _products.push_back(product);
  }
  co_return;
}

void LocalStore::Purchase(const Ref<StoreProduct>& product) { AskAsync(product).Forget(); }

// Takes the product by value, so that it lives on while the question is open. It must come from
// the list that the last start has made.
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
  // Saved before anybody hears of the purchase: if the game ends before it confirms, the next
  // start finds the receipt.
  if (!SetReceipt(transaction, JsonValue::Members{{"Product", product->Id}, {"Buyer", _buyer}}))
    co_return fail(PurchaseError::StoreUnavailable);
  product->TransactionId = transaction;
  product->HasReceipt = true;
  _subjectPurchase.Send(product);
}

void LocalStore::Confirm(const Ref<StoreProduct>& product) {
  product->HasReceipt = false;
  // An empty value removes the receipt. If that can't be written, the product counts as confirmed
  // for this run only.
  if (!SetReceipt(product->TransactionId, {})) LogWarning("the purchase of " + product->Id + " will come again");
}

void LocalStore::LeaveToOthers(const Ref<StoreProduct>& product) {
  product->HasReceipt = false;
  auto receipt = _receipts[product->TransactionId];
  if (receipt.IsNull()) return;
  receipt.Ensure("NotOf").Ensure(_buyer) = true;
  if (!SetReceipt(product->TransactionId, std::move(receipt)))
    LogWarning("the purchase of " + product->Id + " will come again");
}

// Changes a copy and takes it over only after the file is written, so a failed write leaves the
// receipts in memory as they were.
bool LocalStore::SetReceipt(const std::string& transaction, JsonValue receipt) {
  auto receipts = _receipts;
  if (receipt.IsNull()) {
    receipts.Remove(transaction);
  } else {
    receipts.Ensure(transaction) = std::move(receipt);
  }
  if (!Files::WriteTwin(_file, receipts.Write(true))) return false;
  _receipts = std::move(receipts);
  return true;
}
