#pragma once
#include "framework/master/MasterBase.h"

/// All abilities: what equipment, random choices, main skills, the lab, ascension and companions grant. Each points to
/// a hero skill, a status skill or another effect.
struct EquipSkillMaster : MasterBase<int32_t, EquipSkillMaster> {
  int32_t id = 0;
  std::string Name;  ///< Begins its text keys: with "_Name" and "_Desc".
  /// In the atlas "AbilityIcon".
  std::string Icon;
  std::string SkillType;  ///< `E_AbilitySkillType`.
  std::string SkillId;    ///< A key by the kind: of a hero skill, a group of status skills, a damage bonus …
  std::string DescKey;    ///< Text key. A number in "<<2.5>>" is multiplied by the ability's value.
  std::string Desc;       ///< Shown where `DescKey` has no text.
  /// Nothing reads it.
  std::string DescPoint;
  float DescPointMultiply = 0;    ///< Turns the value into what is shown.
  std::string DescPointKey;       ///< Text key of the format that shows it.
  int32_t OverlapKey = 0;         ///< Not 0: no item gets two abilities with the same one.
  int32_t MaxLevel = 0;           ///< How often a random choice may take it; 0 for no limit.
  int32_t RandomAbilityType = 0;  ///< `E_RandomAbilitySlot` among random choices; a full kind is offered no more.
  int32_t HideDamageMeter = 0;    ///< 1: not listed there.
  FIELDS(id, Name, Icon, SkillType, SkillId, DescKey, Desc, DescPoint, DescPointMultiply, DescPointKey, OverlapKey,
         MaxLevel, RandomAbilityType, HideDamageMeter)
};
