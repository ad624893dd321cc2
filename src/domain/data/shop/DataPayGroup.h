#pragma once
#include "engine/core/List.h"

class DataItem;
class DataPay;
struct PayMaster;

/// The prices of successive levels: reaching level n costs the row of level n.
class DataPayGroup : public Object {
public:
  explicit DataPayGroup(int32_t groupId);

  const List<Ref<PayMaster>>& PayMasters() const { return _payMasters; }
  void SetPayMasters(List<Ref<PayMaster>> rows) { _payMasters = std::move(rows); }

  /// The last row serves all levels without one; null for an empty group.
  Ref<DataPay> GetLevel(int32_t level) const;
  /// What it costs to take one step from each of the levels `start` to `end`, summed by item.
  List<Ref<DataItem>> GetPayItems(int32_t start, int32_t end) const;

private:
  List<Ref<PayMaster>> _payMasters;
};
