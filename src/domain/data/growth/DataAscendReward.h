#pragma once
#include "engine/core/List.h"

struct AscendRewardMaster;
class DataRewardGroup;

/// The reward groups that one step of an ascension pays.
class DataAscendReward : public Object {
public:
  explicit DataAscendReward(Ref<AscendRewardMaster> master);

  const Ref<AscendRewardMaster>& Master() const { return _master; }
  const List<Ref<DataRewardGroup>>& RewardGroups() const { return _rewardGroups; }

private:
  Ref<AscendRewardMaster> _master;
  List<Ref<DataRewardGroup>> _rewardGroups;
};
