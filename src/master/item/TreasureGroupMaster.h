#pragma once
#include "framework/master/MasterBase.h"

/// First step of drawing a treasure: a row of the group by weight, which names the table of the second step.
struct TreasureGroupMaster : MasterBase<int32_t, TreasureGroupMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;         ///< Treasure group id: what chests, drops and fusions name
  int32_t TreasureProbKey = 0;  ///< `TreasureProbTableMaster::GroupKey` of the second stage
  int32_t Weight = 0;           ///< Weight of the row in its group; 0: never drawn
  int32_t GuideGrade = 0;       ///< Equipment grade whose frame the odds view shows for the row; 0 shows none
  std::string Icon;             ///< Icon of the treasure; the group's first row gives it
  FIELDS(id, GroupKey, TreasureProbKey, Weight, GuideGrade, Icon)
};
