#pragma once
#include "framework/master/MasterBase.h"

/// First step of drawing a treasure: a row of the group by weight, which names the table of the second step.
struct TreasureGroupMaster : MasterBase<int32_t, TreasureGroupMaster> {
  int32_t id = 0, GroupKey = 0;
  int32_t TreasureProbKey = 0;  ///< `TreasureProbTableMaster::GroupKey`.
  int32_t Weight = 0;           ///< 0 is never drawn.
  int32_t GuideGrade = 0;       ///< Grade of the frame in the list of odds; 0 for none.
  std::string Icon;             ///< That of the group's first row counts.
  FIELDS(id, GroupKey, TreasureProbKey, Weight, GuideGrade, Icon)
};
