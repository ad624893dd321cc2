#pragma once
#include "framework/master/MasterBase.h"

/// Main skills that the player collects: one row for each step of awakening from which something changes. A skill at
/// awakening A is its row with the largest `Index` up to A.
struct MainSkillMaster : MasterBase<int32_t, MainSkillMaster> {
  int32_t pId = 0;
  int32_t Key = 0;  ///< The skill's id, the same in all its rows.
  int32_t Grade = 0;
  std::string Name;
  int32_t Index = 0;      ///< The awakening from which the row counts.
  std::string SkillSlot;  ///< `E_MainSkillSlot`.
  std::string Icon;
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` key.
  int32_t MaxLevel = 0;    ///< At awakening 1; each further one adds `AddLevelByAwakeLevel`.
  int32_t MaxAwaken = 0;
  int32_t LevelUpTable = 0;  ///< Prices of the levels: `PayMaster::GroupId`.
  int32_t AwakenTable = 0;   ///< Cards for each awakening: `SimpleLevelTableMaster::GroupKey`.
  /// Further `EquipSkillMaster` keys, at the skill's own level.
  int32_t HaveSkill1 = 0, HaveSkill2 = 0, HaveSkill3 = 0;
  FIELDS(pId, Key, Grade, Name, Index, SkillSlot, Icon, EquipSkill, MaxLevel, MaxAwaken, LevelUpTable, AwakenTable,
         HaveSkill1, HaveSkill2, HaveSkill3)
};
