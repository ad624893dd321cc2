#include "domain/data/reward/DataPatrolReward.h"

#include <cmath>

#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Numbers.h"
#include "framework/util/SeedRandom.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "master/mission/PatrolRewardMaster.h"

namespace {
/// A row of the group that pays for a stage: its own, else the last before it in its world, else of an earlier world.
Ref<PatrolRewardMaster> PayingRow(int32_t world, int32_t group) {
  Ref<PatrolRewardMaster> sameWorld, earlierWorld;
  for (auto& row : PatrolRewardMaster::GetList()) {
    if (row->World == world && row->Index == group) return row;
    if (row->World == world && row->Index < group) sameWorld = row;
    if (row->World < world) earlierWorld = row;
  }
  return sameWorld ? sameWorld : earlierWorld;
}
}  // namespace

DataPatrolReward::DataPatrolReward(int32_t world, int32_t index) {
  auto paying = PayingRow(world, (index + 9) / 10);
  if (!paying) return;
  _masters = PatrolRewardMaster::By<&PatrolRewardMaster::World>(paying->World).Where([&](auto& row) {
    return row->Index == paying->Index;
  });
}

List<Ref<DataRewardItem>> DataPatrolReward::GetReward(int32_t totalMin, int64_t patrolTs) const {
  int32_t seed = int32_t(patrolTs);
  SeedRandom random(seed);
  List<Ref<DataRewardItem>> rewards;
  for (auto& row : _masters) {
    if (row->Time < 1) continue;
    float units = float(totalMin) / float(row->Time);
    // A day in the last worlds brings thousands of millions of coins.
    const auto least = ToInt64(std::floor(units * float(row->Min))),
               most = ToInt64(std::floor(units * float(row->Max)));
    int64_t count = least + random.Range(0, ToInt32(most - least));
    if (count < 1) continue;

    E_ItemType type = ConstExtension::ConvertItemType(row->ItemType);
    if (type == E_ItemType::UserExp) count = count / 10 * 10;
    const bool isChest = type == E_ItemType::Treasure;
    for (int32_t i = 0; i < (isChest ? count : 1); ++i) {
      rewards.Add(New<DataRewardItem>(row->ItemId, type, isChest ? 1 : count, seed));
    }
  }
  return rewards;
}
