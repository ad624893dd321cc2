#pragma once
#include "framework/master/MasterBase.h"

/// Buffs that an advert switches on.
struct BuffAdsMaster : MasterBase<int32_t, BuffAdsMaster> {
  int32_t Key = 0;         ///< Buff id; its name is the text key "BuffAds_" followed by the id
  std::string Icon;        ///< Icon name of the buff
  int32_t Time = 0;        ///< Duration of one activation, in seconds
  int32_t LevelTable = 0;  ///< `UnionLevelTableMaster` group of the experience that each buff level needs
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` id of the ability that the buff grants, at the buff's level
  int32_t MaxLevel = 0;    ///< Highest buff level
  FIELDS(Key, Icon, Time, LevelTable, EquipSkill, MaxLevel)
};
