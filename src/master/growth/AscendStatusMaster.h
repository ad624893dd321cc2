#pragma once
#include "framework/master/MasterBase.h"

/// Stats bought with ascension points.
struct AscendStatusMaster : MasterBase<int32_t, AscendStatusMaster> {
  int32_t id = 0;
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` key of what it grants.
  int32_t MaxLevel = 0;
  std::string LevelTable;  ///< Prices: `UnionLevelTableMaster` key.
  int32_t Upgrade = 0;     ///< The ascension upgrade that it makes stronger: without that it gives nothing. 0 for none.
  FIELDS(id, Name, Order, Icon, EquipSkill, MaxLevel, LevelTable, Upgrade)
};
