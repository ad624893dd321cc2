#pragma once
#include "engine/core/List.h"

class DataRewardItem;
struct PatrolRewardMaster;

/// What a patrol brings at one stage. A stage without rows of its own pays like the latest one before it. Coins and
/// points of ascension rise with each stage: a row tells what the last one of its ten pays.
class DataPatrolReward : public Object {
public:
  /// Stages that were won on hard count on behind the last of the world.
  DataPatrolReward(int32_t world, int32_t index);

  const List<Ref<PatrolRewardMaster>>& Masters() const { return _masters; }
  /// One stamp and duration always give the same amounts; only the contents of boxes differ.
  List<Ref<DataRewardItem>> GetReward(int32_t totalMin, int64_t patrolTs) const;

private:
  /// By how much a stage's amount differs from the row's.
  double RiseOf(const PatrolRewardMaster& row) const;

  List<Ref<PatrolRewardMaster>> _masters;
  int32_t _stagesBehind = 0;  ///< The last one of the rows' ten; below 0 before it.
};
