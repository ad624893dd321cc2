#pragma once
#include "framework/master/MasterBase.h"

/// By how much the level cap of all hero-point upgrades rises once their levels sum up to enough.
struct VarkelUpgradeLevelMaster : MasterBase<int32_t, VarkelUpgradeLevelMaster> {
  int32_t Index = 0;        ///< Step number, counting from 1
  int32_t NeedLevel = 0;    ///< Total of the levels of all hero-point upgrades needed to reach the step
  int32_t AddMaxLevel = 0;  ///< Levels added to the cap of every upgrade once the step is reached
  FIELDS(Index, NeedLevel, AddMaxLevel)
};
