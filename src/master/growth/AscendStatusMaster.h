#pragma once
#include "framework/master/MasterBase.h"

/// Stats bought with ascension points.
struct AscendStatusMaster : MasterBase<int32_t, AscendStatusMaster> {
  int32_t id = 0;  ///< Status id
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` id of the ability; its level is the status level
  int32_t MaxLevel = 0;    ///< Level cap before added levels
  std::string LevelTable;  ///< `UnionLevelTableMaster` key of the price
  FIELDS(id, Name, Order, Icon, EquipSkill, MaxLevel, LevelTable)
};
