#pragma once
#include "framework/master/MasterBase.h"

/// Upgrades bought with hero points.
struct VarkelUpgradeMaster : MasterBase<int32_t, VarkelUpgradeMaster> {
  int32_t id = 0;
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` key of what it grants.
  int32_t MaxLevel = 0;    ///< `VarkelUpgradeLevelMaster` adds to it.
  int32_t AddStartLevel = 0;
  FIELDS(id, Name, Order, Icon, EquipSkill, MaxLevel, AddStartLevel)
};
