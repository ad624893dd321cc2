#pragma once
#include "framework/master/MasterBase.h"

/// All abilities: what equipment, random choices, main skills, the lab, ascension and companions grant. Each points to
/// a hero skill, a status skill or another effect.
struct EquipSkillMaster : MasterBase<int32_t, EquipSkillMaster> {
  int32_t id = 0;  ///< Ability id
  /// Base of the text keys: `Name` "_Name" is the shown name (a single space when missing) and `Name` "_Desc" the
  /// description header
  std::string Name;
  std::string Icon;
  std::string SkillType;  ///< Name of an E_AbilitySkillType: what the ability does
  /// What the ability points to, read by its kind: a `HeroSkillMaster` key, a `StatusSkillMaster` group, or another
  /// table's key
  std::string SkillId;
  /// Text key of the description; a part of the description that matches the pattern "<<(.*?)>>" and holds a number
  /// is replaced by that number times the ability's value times `DescPointMultiply`, shown through the `DescPointKey`
  /// format
  std::string DescKey;
  std::string Desc;             ///< Description used when `DescKey` has no text
  std::string DescPoint;        ///< Value text of the description
  float DescPointMultiply = 0;  ///< Factor applied to the ability's value before it is shown
  std::string DescPointKey;     ///< Text key of the format that shows the value
  /// Exclusion group: two abilities with the same non-zero key are never drawn together for one item
  int32_t OverlapKey = 0;
  int32_t MaxLevel = 0;  ///< Level cap of the ability as a random ability
  /// Type group of the ability among random abilities; a type that has reached its cap is left out of further draws
  int32_t RandomAbilityType = 0;
  int32_t HideDamageMeter = 0;  ///< 1: the ability is not listed in the damage meter
  FIELDS(id, Name, Icon, SkillType, SkillId, DescKey, Desc, DescPoint, DescPointMultiply, DescPointKey, OverlapKey,
         MaxLevel, RandomAbilityType, HideDamageMeter)
};
