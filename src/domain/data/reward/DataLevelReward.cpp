/*
 * Keeps the reward rows of one group and looks them up by level.
 */
#include "domain/data/reward/DataLevelReward.h"

#include "domain/data/reward/DataRewardGroup.h"
#include "master/growth/LevelRewardMaster.h"

DataLevelReward::DataLevelReward(int32_t groupId)
    : _masters(LevelRewardMaster::By<&LevelRewardMaster::GroupKey>(groupId).Copy()) {}

List<Ref<DataRewardItem>> DataLevelReward::Get(int32_t level) const {
  auto row = _masters.Find([level](auto& row) { return row->Level == level; });
  // The group is built anew at each call, so callers get separate items.
  return row ? New<DataRewardGroup>(row->Reward)->Rewards() : List<Ref<DataRewardItem>>();
}
