#pragma once
#include "engine/core/List.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"

class DataRewardGroup;
class DataRewardItem;
class DataShop;

/// One purchase of one row of the shop by the session's player: it asks, takes the price, gives, logs and saves.
/// Showing the goods, and keeping a second purchase out meanwhile, are the caller's business.
///
///   auto result = co_await ShopProcessBase::Create(row)->ProcessAsync(false);
class ShopProcessBase : public Object {
public:
  struct Result {
    bool Success = false;  ///< Otherwise nothing was taken or given, and the player has been told why.
    List<Ref<DataRewardItem>> RewardItems;
  };
  /// An item and how many of it; item 0 for money and for what is free.
  struct Price {
    int32_t ItemId = 0, Count = 0;
    bool IsTicket = false;
  };

  static Ref<ShopProcessBase> Create(Ref<DataShop> data);
  /// What the row costs this player now: its tickets where there are enough.
  static Price PriceOf(const DataShop& data);
  /// The row as a touch buys it: who has several tickets opens as many single chests together, up to nine.
  static Ref<DataShop> ByTheHandful(Ref<DataShop> data);
  /// What a row that is no draw gives. The offer of a time sale holds the same each time.
  static Ref<DataRewardGroup> RewardsOf(const DataShop& data);

  explicit ShopProcessBase(Ref<DataShop> data) : _data(std::move(data)), _price(PriceOf(*_data)) {}

  /// With `isFast` a draw doesn't ask.
  virtual Task<Result> ProcessAsync(bool isFast) = 0;
  Task<bool> AskPayAsync();
  Task<bool> PayAsync();

protected:
  /// Says so where there is none.
  static bool CheckNetwork();
  /// Says so where the sale is over: the page may have been open since before.
  bool CheckSale();
  /// Question, network, sale and payment; whether the goods are owed now.
  Task<bool> OpenAsync(bool asks);
  void SendBuyShop() const;

  const Ref<DataShop> _data;
  const Price _price;  ///< That of the moment at which the player chose the row.
};
