/*
 * Works out what a patrol pays. The constructor picks the paying rows and the stage's distance
 * from the end of their ten; `GetReward` scales them by time and that distance, then draws each
 * amount from a generator seeded with the stamp.
 */
#include "domain/data/reward/DataPatrolReward.h"

#include <cmath>
#include <limits>

#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Numbers.h"
#include "framework/util/SeedRandom.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "master/mission/PatrolRewardMaster.h"

namespace {
constexpr int32_t StagesOfARow = 10;

/// A row of the group that pays for a stage: its own, else the last before it in its world, else of an earlier world.
Ref<PatrolRewardMaster> PayingRow(int32_t world, int32_t group) {
  // The last match wins, so the table must run in ascending order of world and index.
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
  // Rounds up: stages 1 to 10 give group 1, stage 11 gives 2.
  auto paying = PayingRow(world, (index + StagesOfARow - 1) / StagesOfARow);
  if (!paying) return;
  _masters = PatrolRewardMaster::By<&PatrolRewardMaster::World>(paying->World).Where([&](auto& row) {
    return row->Index == paying->Index;
  });
  // Stage 13 paid by row 2 gives -7. Rows of an earlier world leave it at 0, and so pay their
  // plain amount.
  if (paying->World == world) _stagesBehind = index - StagesOfARow * std::max(paying->Index, 1);
}

double DataPatrolReward::RiseOf(const PatrolRewardMaster& row) const {
  const E_ItemType type = ConstExtension::ConvertItemType(row.ItemType);
  if (type != E_ItemType::Coin && type != E_ItemType::AscendPoint) return 1;
  Ref<PatrolRewardMaster> before;
  for (auto& other : PatrolRewardMaster::GetList()) {
    const bool isEarlier = std::pair(other->World, other->Index) < std::pair(row.World, row.Index);
    if (isEarlier && other->ItemType == row.ItemType) before = other;
  }
  // Grows geometrically between rows: with 100 before and 200 here, five stages short gives
  // 2^-0.5, about 141; ten short would give 100.
  return before ? std::pow(double(row.Min) / before->Min, double(_stagesBehind) / StagesOfARow) : 1;
}

List<Ref<DataRewardItem>> DataPatrolReward::GetReward(int32_t totalMin, int64_t patrolTs) const {
  int32_t seed = int32_t(patrolTs);
  SeedRandom random(seed);
  List<Ref<DataRewardItem>> rewards;
  for (auto& row : _masters) {
    if (row->Time < 1) continue;
    const float units = float(totalMin) / float(row->Time);
    const double rise = RiseOf(*row);
    // A day in the last worlds brings thousands of millions of coins.
    const auto least = ToInt64(std::floor(rise * double(units * float(row->Min)))),
               most = ToInt64(std::floor(rise * double(units * float(row->Max))));
    // Keeps the range within 32 bits: a spread of 6,000,000,000 gives step 3 and a range of
    // 2,000,000,000.
    const int64_t step = (most - least) / std::numeric_limits<int32_t>::max() + 1;  // the source draws 32 bits
    int64_t count = least + step * random.Range(0, int32_t((most - least) / step));
    if (count < 1) continue;

    E_ItemType type = ConstExtension::ConvertItemType(row->ItemType);
    // Rounds down to tens: 1237 becomes 1230.
    if (type == E_ItemType::UserExp) count = count / 10 * 10;
    const bool isChest = type == E_ItemType::Treasure;
    // Three chests become three entries of 1; other items make one entry with the full count.
    for (int32_t i = 0; i < (isChest ? count : 1); ++i) {
      rewards.Add(New<DataRewardItem>(row->ItemId, type, isChest ? 1 : count, seed));
    }
  }
  return rewards;
}
