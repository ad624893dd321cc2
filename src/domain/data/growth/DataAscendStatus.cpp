/*
 * Prices the levels of an ability by the level table that its row names, and keeps sums of them in
 * that table.
 */
#include "domain/data/growth/DataAscendStatus.h"

#include <algorithm>
#include <limits>

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/AscendStatusMaster.h"

namespace {
int32_t StatusFloor() { return std::max(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusFloor), 0); }
}  // namespace

DataAscendStatus::DataAscendStatus(Ref<AscendStatusMaster> master, int32_t level, int32_t addMaxLevel)
    : _master(std::move(master)) {
  // Needs `_master` set, since it already prices the first step.
  Initialize(_master, level, addMaxLevel);
}

int32_t DataAscendStatus::GetPrice(int32_t level) const {
  auto table = _master ? App::LevelTable()->Get(_master->LevelTable) : nullptr;
  if (!table || !table->IsValid()) return std::numeric_limits<int32_t>::max();
  // Level 1 costs what the table holds at level 2.
  return CutPrice(table->GetLevel(level + 1), StatusFloor());
}

int64_t DataAscendStatus::PriceUpTo(int32_t level) const {
  if (level < 1) return 0;
  auto table = _master ? App::LevelTable()->Get(_master->LevelTable) : nullptr;
  // Multiplied in 64 bits, as the missing table makes each price the largest 32-bit number.
  if (!table || !table->IsValid()) return int64_t{level} * GetPrice(level);
  // Starts with a single 0 for level 0. If places 0 to 2 are filled and level 5 is asked for,
  // places 3 to 5 are appended.
  auto& totals = table->RunningTotals(StatusFloor());
  const auto listed = size_t(std::min(level, MaxLevel()));
  while (totals.size() <= listed) totals.push_back(totals.back() + GetPrice(int32_t(totals.size())));
  int64_t price = totals[listed];
  for (int32_t beyond = int32_t(listed) + 1; beyond <= level; ++beyond) price += GetPrice(beyond);
  return price;
}
