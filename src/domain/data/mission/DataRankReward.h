/*
 * Gives typed access to one table row of rank rewards; the getters read the row itself, while its
 * reward group is built once, at construction.
 */
#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "master/define/MissionEnums.h"
#include "master/mission/RankRewardMaster.h"

class DataRewardGroup;

/// A band of ranks, both ends included, and what it wins.
class DataRankReward : public Object {
public:
  explicit DataRankReward(Ref<RankRewardMaster> master);

  const std::string& Key() const { return _master->Key; }
  int32_t RankMin() const { return _master->rank_min; }
  int32_t RankMax() const { return _master->rank_max; }
  bool IsShow() const { return _master->is_show == 1; }
  E_RankType RankType() const { return ParseEnum<E_RankType>(_master->rank_type); }
  const Ref<DataRewardGroup>& Rewards() const { return _rewards; }

  // With bounds 4 and 10, ranks 4 and 10 match and 11 doesn't.
  bool IsMatch(int32_t rank) const { return RankMin() <= rank && rank <= RankMax(); }
  bool IsUniqueRank() const { return RankMin() == RankMax(); }

private:
  // Must stay declared before `_rewards`, whose initializer reads `reward_id` through it.
  Ref<RankRewardMaster> _master;
  Ref<DataRewardGroup> _rewards;
};
