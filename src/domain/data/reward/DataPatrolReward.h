#pragma once
#include "engine/core/List.h"

class DataRewardItem;
struct PatrolRewardMaster;

/// What a patrol brings at one stage. A stage without rows of its own pays like the latest one before it.
class DataPatrolReward : public Object {
public:
  DataPatrolReward(int32_t world, int32_t index);

  const List<Ref<PatrolRewardMaster>>& Masters() const { return _masters; }
  /// One stamp and duration always give the same amounts; only the contents of boxes differ.
  List<Ref<DataRewardItem>> GetReward(int32_t totalMin, int64_t patrolTs) const;

private:
  List<Ref<PatrolRewardMaster>> _masters;
};
