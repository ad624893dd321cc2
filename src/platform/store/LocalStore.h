#pragma once
#include <functional>

#include "engine/data/JsonValue.h"
#include "platform/store/Store.h"

/// A store in which nothing costs anything. It asks as a real one does, and its receipts are in a file.
class LocalStore : public Store {
public:
  /// Prices in won, by product id; 0 for what isn't sold.
  LocalStore(std::string file, std::function<int64_t(const std::string&)> price);

  Task<> StartAsync(std::vector<std::string> productIds, std::string buyer) override;
  const std::vector<Ref<StoreProduct>>& Products() const override { return _products; }
  void Purchase(const Ref<StoreProduct>& product) override;
  void Confirm(const Ref<StoreProduct>& product) override;
  void LeaveToOthers(const Ref<StoreProduct>& product) override;

private:
  Task<> AskAsync(Ref<StoreProduct> product);
  [[nodiscard]] bool SetReceipt(const std::string& transaction, JsonValue receipt);

  std::string _file;
  std::function<int64_t(const std::string&)> _price;
  std::vector<Ref<StoreProduct>> _products;
  std::string _buyer;
  JsonValue _receipts;  // of all buyers by transaction, also of what is no longer sold
};
