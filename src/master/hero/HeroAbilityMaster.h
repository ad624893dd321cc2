#pragma once
#include "framework/master/MasterBase.h"

/// Abilities that heroes, pets and supporters unlock by level.
struct HeroAbilityMaster : MasterBase<int32_t, HeroAbilityMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Ability group: a hero's `AbilityGroupId`, or a pet's or supporter's `HeroAbilityKey`
  int32_t Level = 0;  ///< Level at which the ability unlocks: the hero's grow level, or the pet's or supporter's level
  std::string Name;
  /// Name of an E_AbilityApplyType: `Self` (the ability serves its owner only) or `All` (once unlocked, it serves all
  /// of the player's characters)
  std::string ApplyType;
  int32_t ApplyTypeParam = 0;  ///< Parameter of the apply type
  std::string Icon;
  std::string SkillType;     ///< Kind of the ability
  int32_t EquipSkillId = 0;  ///< `EquipSkillMaster` id of the ability granted
  FIELDS(id, GroupKey, Level, Name, ApplyType, ApplyTypeParam, Icon, SkillType, EquipSkillId)
};
