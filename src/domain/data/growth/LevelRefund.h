#pragma once
#include "engine/core/List.h"

class DataPayGroup;
class DataRewardItem;

/// What the levels `first` to `last` of a price group have cost, as rewards: one for each item of each level.
List<Ref<DataRewardItem>> RefundOfLevels(const DataPayGroup& prices, int32_t first, int32_t last);
