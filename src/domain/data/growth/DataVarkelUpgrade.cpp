/*
 * Prices upgrades by one common table, which the base class reaches through `PriceOfLevel`.
 */
#include "domain/data/growth/DataVarkelUpgrade.h"

#include <limits>

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_UnionTable.h"
#include "master/growth/VarkelUpgradeMaster.h"

DataVarkelUpgrade::DataVarkelUpgrade(Ref<VarkelUpgradeMaster> master, int32_t level, int32_t addMaxLevel)
    : _master(std::move(master)) {
  // Can't move into the base constructor: it calls `PriceOfLevel`, which is pure virtual there.
  Initialize(_master, level, addMaxLevel);
}

int64_t DataVarkelUpgrade::GetPrice(int32_t level) {
  auto table = App::LevelTable()->Get(E_UnionTable::VarkelUpgradePrice);
  if (!table->IsValid()) return std::numeric_limits<int32_t>::max();
  // The table is read one level ahead, so level 1 costs its value for level 2.
  return CutPrice(table->GetLevel(level + 1), GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeFloor));
}
