#pragma once
#include "framework/master/MasterBase.h"

/// What comes out when equipment of a grade is fused.
struct EquipFusionMaster : MasterBase<int32_t, EquipFusionMaster> {
  int32_t Grade = 0;
  int32_t TresureGroupId = 0;  ///< `TreasureGroupMaster::GroupKey`, drawn once for each result.
  FIELDS(Grade, TresureGroupId)
};
