#pragma once
#include "framework/master/MasterBase.h"

/// Abilities that heroes, pets and supporters unlock by level.
struct HeroAbilityMaster : MasterBase<int32_t, HeroAbilityMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< A hero's `AbilityGroupId`, or a companion's `HeroAbilityKey`.
  int32_t Level = 0;     ///< Unlocks it: a hero's grow level, a companion's level.
  /// For designers: nothing reads it.
  std::string Name;
  std::string ApplyType;  ///< `E_AbilityApplyType`: `All` serves every character of the player.
  /// Nothing reads it.
  int32_t ApplyTypeParam = 0;
  /// Nothing reads these: an ability has its icon and kind in `EquipSkillMaster`.
  std::string Icon, SkillType;
  int32_t EquipSkillId = 0;  ///< `EquipSkillMaster` key.
  FIELDS(id, GroupKey, Level, Name, ApplyType, ApplyTypeParam, Icon, SkillType, EquipSkillId)
};
