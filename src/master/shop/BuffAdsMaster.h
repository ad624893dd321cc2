#pragma once
#include "framework/master/MasterBase.h"

/// Buffs that an advert switches on.
struct BuffAdsMaster : MasterBase<int32_t, BuffAdsMaster> {
  int32_t Key = 0;
  std::string Icon;
  int32_t Time = 0;        ///< Seconds.
  int32_t LevelTable = 0;  ///< Kills for each level, while it runs: `SimpleLevelTableMaster::GroupKey`.
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` key.
  int32_t MaxLevel = 0;
  FIELDS(Key, Icon, Time, LevelTable, EquipSkill, MaxLevel)
};
