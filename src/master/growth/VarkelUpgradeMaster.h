#pragma once
#include "framework/master/MasterBase.h"

/// Upgrades bought with hero points.
struct VarkelUpgradeMaster : MasterBase<int32_t, VarkelUpgradeMaster> {
  int32_t id = 0;  ///< Upgrade id; the user's upgrade records name it
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  /// `EquipSkillMaster` id of the ability; its level is the upgrade's level, and its description is the upgrade's
  /// shown name
  int32_t EquipSkill = 0;
  int32_t MaxLevel = 0;  ///< Level cap before the raises of `VarkelUpgradeLevelMaster`
  int32_t AddStartLevel = 0;
  FIELDS(id, Name, Order, Icon, EquipSkill, MaxLevel, AddStartLevel)
};
