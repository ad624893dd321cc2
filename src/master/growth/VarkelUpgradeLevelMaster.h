#pragma once
#include "framework/master/MasterBase.h"

/// By how much the level cap of all hero-point upgrades rises once their levels sum up to enough.
struct VarkelUpgradeLevelMaster : MasterBase<int32_t, VarkelUpgradeLevelMaster> {
  int32_t Index = 0;        ///< From 1.
  int32_t NeedLevel = 0;    ///< Sum of the levels of all upgrades.
  int32_t AddMaxLevel = 0;  ///< On top of the steps before.
  FIELDS(Index, NeedLevel, AddMaxLevel)
};
