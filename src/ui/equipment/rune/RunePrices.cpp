/*
 * Works out what runes and their slots cost from global config numbers and level tables, keeping
 * nothing between calls.
 */
#include "ui/equipment/rune/RunePrices.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// The table's id is the configured base plus the rune's grade: with a base of 500, a rune of grade
// 3 uses table 503.
Ref<DataUnionLevelTable> FlourTableOf(const UserEquipModel& rune) {
  return App::LevelTable()->Get(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneLevelTable) +
                                rune.DataEquip()->Grade());
}
}  // namespace

int32_t RunePrices::FlourId() { return GlobalConfigMaster::GetInt(E_GlobalConfig::ITEM_ID_RUNE_FLOUR); }

int32_t RunePrices::LevelUp(const UserEquipModel& rune) { return FlourTableOf(rune)->GetLevel(rune.Level()); }

int32_t RunePrices::Sale(const UserEquipModel& rune) {
  const float rate = float(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSellRate)) * 0.001f;
  // LevelUp charges entry L for leaving level L, so a rune at level 4 has paid entries 1 to 3.
  const int32_t spent = FlourTableOf(rune)->Sum(rune.Level() - 1);
  return GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSellPrice) + RoundEven(rate * float(spent));
}

int32_t RunePrices::Slot(int32_t slot) {
  constexpr int32_t highestListed = 100000;
  const int32_t table = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneUnlockSlotLevelTable);
  const int32_t listed = App::LevelTable()->Get(table)->GetLevel(slot);
  // A listed figure above 100000 isn't taken as a price. The configured gems times the slot number
  // replace it: at 50 gems, slot 3 costs 150.
  return listed <= highestListed ? listed : GlobalConfigMaster::GetInt(E_GlobalConfig::RuneSlotUnlockGem) * slot;
}
