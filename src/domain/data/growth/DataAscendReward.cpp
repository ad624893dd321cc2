/*
 * Makes a reward group for each of the row's three ids above 0, so the list may be empty.
 */
#include "domain/data/growth/DataAscendReward.h"

#include "domain/data/reward/DataRewardGroup.h"
#include "master/growth/AscendRewardMaster.h"

DataAscendReward::DataAscendReward(Ref<AscendRewardMaster> master) : _master(std::move(master)) {
  for (int32_t id : {_master->RewardId, _master->RewardId2, _master->RewardId3}) {
    if (id > 0) _rewardGroups.Add(New<DataRewardGroup>(id));
  }
}
