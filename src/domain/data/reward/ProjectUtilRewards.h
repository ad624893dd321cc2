#pragma once
#include "engine/core/List.h"

class DataRewardItem;

namespace ProjectUtil {
/// A copy in which each currency, each item and each kind of closed chest stands once, with the sum of its counts. The
/// chests come last.
List<Ref<DataRewardItem>> Summed(const List<Ref<DataRewardItem>>& rewards);
}  // namespace ProjectUtil
