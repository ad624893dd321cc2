#pragma once
#include "framework/master/MasterBase.h"

/// Upgrades bought with ascension points; their value is `Param1` times the level.
struct AscendUpgradeMaster : MasterBase<int32_t, AscendUpgradeMaster> {
  int32_t id = 0;
  std::string Type;  ///< `E_AscendUpgradeType`.
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  int32_t Param1 = 0;  ///< Levels for those that raise a cap, else thousandths.
  int32_t Param2 = 0;
  std::string Desc;
  int32_t MaxLevel = 0;
  int32_t PayGroupId = 0;  ///< Prices: `PayMaster::GroupId`.
  FIELDS(id, Type, Name, Order, Icon, Param1, Param2, Desc, MaxLevel, PayGroupId)
};
