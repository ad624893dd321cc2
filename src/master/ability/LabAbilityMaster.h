#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the lab. A group at level n grants all its rows up to n.
struct LabAbilityMaster : MasterBase<int32_t, LabAbilityMaster> {
  int32_t id = 0, GroupId = 0, Level = 0;
  std::string Icon;
  std::string AppyType;      ///< `E_LabApplyType`.
  int32_t EquipSkillId = 0;  ///< `EquipSkillMaster` key.
  int32_t NeedLevel = 0;
  int32_t PayId = 0;  ///< Price of the level.
  FIELDS(id, GroupId, Level, Icon, AppyType, EquipSkillId, NeedLevel, PayId)
};
