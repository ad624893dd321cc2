/*
 * Joins a band's table row to the reward group it names.
 */
#include "domain/data/mission/DataRankReward.h"

#include "domain/data/reward/DataRewardGroup.h"

DataRankReward::DataRankReward(Ref<RankRewardMaster> master)
    : _master(std::move(master)), _rewards(New<DataRewardGroup>(_master->reward_id)) {}
