#pragma once
#include "framework/master/MasterBase.h"

/// What comes out when equipment of a grade is fused.
struct EquipFusionMaster : MasterBase<int32_t, EquipFusionMaster> {
  int32_t Grade = 0;           ///< Grade of the equipment fused
  int32_t TresureGroupId = 0;  ///< Treasure group drawn once for each fusion result (the field name is spelled so)
  FIELDS(Grade, TresureGroupId)
};
