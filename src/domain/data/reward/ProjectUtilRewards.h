#pragma once
#include "engine/core/List.h"

class DataRewardItem;

namespace ProjectUtil {
/// A copy in which each currency, each item, the cards of each skill and pet and each kind of closed chest stand once,
/// with the sum of their counts. The chests come last.
List<Ref<DataRewardItem>> Summed(const List<Ref<DataRewardItem>>& rewards);
}  // namespace ProjectUtil
