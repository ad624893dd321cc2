#include "domain/data/growth/DataAscendStatus.h"

#include <limits>

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/AscendStatusMaster.h"

DataAscendStatus::DataAscendStatus(Ref<AscendStatusMaster> master, int32_t level, int32_t addMaxLevel)
    : _master(std::move(master)) {
  Initialize(_master, level, addMaxLevel);
}

int32_t DataAscendStatus::GetPrice(int32_t level) const {
  auto table = _master ? App::LevelTable()->Get(_master->LevelTable) : nullptr;
  if (!table || !table->IsValid()) return std::numeric_limits<int32_t>::max();

  int32_t floor = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusFloor);
  return CutPrice(table->GetLevel(level + 1), std::max(floor, 0));
}
