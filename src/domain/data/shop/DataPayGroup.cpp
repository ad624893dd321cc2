/*
 * Finds the price row of a level and adds up the prices of a range of levels. GetPayItems asks
 * GetLevel for each step and merges the items by id.
 */
#include "domain/data/shop/DataPayGroup.h"

#include <algorithm>

#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "master/shop/PayMaster.h"

DataPayGroup::DataPayGroup(int32_t groupId) : _payMasters(PayMaster::By<&PayMaster::GroupId>(groupId)) {}

Ref<DataPay> DataPayGroup::GetLevel(int32_t level) const {
  if (_payMasters.empty()) return nullptr;
  // Rows usually lie in level order, so level n is tried at index n - 1 before the whole list is
  // searched. The clamp keeps level 0 or one past the end inside the list.
  const size_t usual = size_t(std::clamp<int64_t>(int64_t(level) - 1, 0, int64_t(_payMasters.size()) - 1));
  auto row = _payMasters[usual]->Level == level ? _payMasters[usual]
                                                : _payMasters.Find([level](auto& row) { return row->Level == level; });
  return New<DataPay>(row ? row : _payMasters.Last());
}

List<Ref<DataItem>> DataPayGroup::GetPayItems(int32_t start, int32_t end) const {
  List<Ref<DataItem>> sums;
  if (_payMasters.empty()) return sums;
  // Both ends count, and a step is paid by the row it leads to: start 3 and end 5 add up levels 4,
  // 5 and 6.
  for (int64_t from = start; from <= end; ++from) {
    auto step = GetLevel(int32_t(from + 1));
    for (auto& item : step->PayItems()) {
      if (auto sum = sums.Find([&](auto& sum) { return sum->ItemId() == item->ItemId(); })) {
        sum->SetCount(sum->Count() + item->Count());
      } else {
        // GetLevel builds a new DataPay with new items on each call, so a later SetCount on this
        // one changes no other price.
        sums.Add(item);
      }
    }
  }
  return sums;
}
