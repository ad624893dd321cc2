#include "domain/data/reward/ProjectUtilRewards.h"

#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Map.h"

namespace {
/// `itemOf` tells which item a reward is, if any.
template <class ItemOf>
List<Ref<DataRewardItem>> GroupedByItem(const List<Ref<DataRewardItem>>& rewards, ItemOf itemOf) {
  List<Ref<DataRewardItem>> grouped;
  Map<int32_t, Ref<DataRewardItem>> firstOfItem;
  for (auto& reward : rewards) {
    std::optional<int32_t> item = itemOf(*reward);
    if (!item) {
      grouped.Add(reward);
    } else if (!firstOfItem.Add(*item, reward)) {
      auto& first = firstOfItem[*item];
      first->SetItemValue(first->ItemValue() + reward->ItemValue());
    }
  }
  for (auto& [_, reward] : firstOfItem) grouped.Add(reward);
  return grouped;
}
}  // namespace

List<Ref<DataRewardItem>> ProjectUtil::RewardItemGroupingForDisplay(const List<Ref<DataRewardItem>>& list) {
  return GroupedByItem(list, [](const DataRewardItem& reward) {
    return reward.ItemType() == E_ItemType::Item ? std::optional(reward.ItemId()) : std::nullopt;
  });
}

List<Ref<DataRewardItem>> ProjectUtil::RewardItemGrouping(const List<Ref<DataRewardItem>>& list) {
  return GroupedByItem(list, [](const DataRewardItem& reward) {
    auto item = reward.ConvertDataItem();
    return item ? std::optional(item->ItemId()) : std::nullopt;
  });
}
