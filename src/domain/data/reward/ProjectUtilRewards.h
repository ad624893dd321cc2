#pragma once
#include "engine/core/List.h"

class DataRewardItem;

/// Lists of rewards in which each item stands once, behind the other rewards. The first entry of an item takes the sum:
/// it is changed, not copied.
namespace ProjectUtil {
/// Joins plain items only.
List<Ref<DataRewardItem>> RewardItemGroupingForDisplay(const List<Ref<DataRewardItem>>& list);
/// Joins currencies too.
List<Ref<DataRewardItem>> RewardItemGrouping(const List<Ref<DataRewardItem>>& list);
}  // namespace ProjectUtil
