#pragma once
#include "framework/master/MasterBase.h"

/// Weighted tables that abilities are drawn from, for new equipment and for random choices.
struct EquipSkillTableMaster : MasterBase<int32_t, EquipSkillTableMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;    ///< Pick table
  int32_t TargetId = 0;    ///< `EquipSkillMaster` id of the ability
  int32_t Prob = 0;        ///< Weight of the row in the draw; 0: never drawn
  int32_t OverlapKey = 0;  ///< Exclusion group; 0 for none
  FIELDS(id, GroupKey, TargetId, Prob, OverlapKey)
};
