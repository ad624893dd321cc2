#pragma once
#include "engine/core/List.h"

class DataItem;
class UserDataModel;
struct PayMaster;

/// The items that one step of an upgrade costs.
class DataPay : public Object {
public:
  explicit DataPay(Ref<PayMaster> master);
  /// Costs nothing where there is no such row.
  explicit DataPay(int32_t id);
  void Init(Ref<PayMaster> master);

  const Ref<PayMaster>& Master() const { return _master; }
  const List<Ref<DataItem>>& PayItems() const { return _payItems; }
  /// Without an id or a count nothing is added.
  void AddPayItem(int32_t id, int64_t count);

  /// What the player holds of each pay item, in their order.
  List<Ref<DataItem>> GetHasItems(const Ref<UserDataModel>& user) const;
  bool CanPay(const Ref<UserDataModel>& user) const;

private:
  Ref<PayMaster> _master;
  List<Ref<DataItem>> _payItems;
};
