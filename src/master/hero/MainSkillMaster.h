#pragma once
#include "framework/master/MasterBase.h"

/// Main skills that the player collects: one row for each step of awakening from which something changes. A skill at
/// awakening A is its row with the largest `Index` up to A.
struct MainSkillMaster : MasterBase<int32_t, MainSkillMaster> {
  int32_t pId = 0;
  int32_t Key = 0;    ///< Main skill id, shared by all rows of the skill
  int32_t Grade = 0;  ///< Grade; grades above 3 count as epic in the user's logs
  std::string Name;
  int32_t Index = 0;       ///< Awakening step of the row; 0 is the base row
  std::string SkillSlot;   ///< Name of an E_MainSkillSlot; also the prefix of the awakening texts
  std::string Icon;        ///< Icon sprite name, given to the skill's ability
  int32_t EquipSkill = 0;  ///< `EquipSkillMaster` id of the skill's ability
  /// Level cap at awakening 1; each further awakening level adds `AddLevelByAwakeLevel` (default 5)
  int32_t MaxLevel = 0;
  int32_t MaxAwaken = 0;     ///< Awakening cap
  int32_t LevelUpTable = 0;  ///< Pay group whose levels give the price of each level-up
  int32_t AwakenTable = 0;   ///< `SimpleLevelTableMaster` group of the awakening table
  /// `EquipSkillMaster` ids of further abilities that the skill carries at its own level and awakening; below 1 for
  /// none
  int32_t HaveSkill1 = 0, HaveSkill2 = 0, HaveSkill3 = 0;
  FIELDS(pId, Key, Grade, Name, Index, SkillSlot, Icon, EquipSkill, MaxLevel, MaxAwaken, LevelUpTable, AwakenTable,
         HaveSkill1, HaveSkill2, HaveSkill3)
};
