#pragma once
#include "engine/core/List.h"

class DataRewardItem;
struct LevelRewardMaster;

/// What each level of one track brings.
class DataLevelReward : public Object {
public:
  explicit DataLevelReward(int32_t groupId);

  const List<Ref<LevelRewardMaster>>& Masters() const { return _masters; }
  /// Empty for a level without a reward.
  List<Ref<DataRewardItem>> Get(int32_t level) const;

private:
  List<Ref<LevelRewardMaster>> _masters;
};
