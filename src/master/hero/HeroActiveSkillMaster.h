#pragma once
#include "framework/master/MasterBase.h"

/// Skills that a hero casts for mana. Their value at a level is `SkillValue + AddSkillByLevel * (level - 1)`. Names
/// and descriptions stand in `L_HeroActiveSkillMaster`.
struct HeroActiveSkillMaster : MasterBase<int32_t, HeroActiveSkillMaster> {
  int32_t id = 0;  ///< Skill id; also the key of the skill's cool-down
  std::string Icon;
  /// Internal name; the shown name and description come from the localised active-skill texts by `id`
  std::string Name;
  std::string Category;   ///< Name of an E_ActiveSkillCategory
  std::string SkillType;  ///< Name of an E_ActiveSkillType: the kind of active skill
  /// Mana cost; skill properties may lower it, by at most the fraction `LimitReduceManaRate` (default 0.5)
  int32_t Mana = 0;
  float Cooltime = 0;         ///< Cool-down in seconds
  int32_t MotionIndex = 0;    ///< Index of the casting motion
  std::string MissileScript;  ///< Missile script of the skill
  std::string TimeEffect;     ///< Time-effect key that the skill applies; empty for none
  /// Text parameter: a time-effect key shown in the description, or an asset name, as the kind reads it
  std::string ParamString;
  int32_t SkillValue = 0;       ///< Skill value at level 1
  int32_t AddSkillByLevel = 0;  ///< Added for each level above 1
  /// Parameters whose meaning the skill kind defines (rates in thousandths, times in ms)
  int32_t Param1 = 0, Param2 = 0, Param3 = 0, Param4 = 0, Param5 = 0;
  /// Above 0: when the skill is cast, the battle camera moves in to this distance for 1.5 seconds
  int32_t FocusCamera = 0;
  int32_t MaxLevel = 0;
  std::string ParamString2;  ///< Second text parameter (an effect or a looping sound name in some kinds)
  std::string ParamString3;  ///< Third text parameter
  /// Range of the cast in hundredths of a world unit: the skill is cast only while the current target is no farther
  /// away (without a target, for skills that need no enemy, the distance counts as 0)
  int32_t CheckDistance = 0;
  /// 1: the cool-down cannot be reduced; 2 or more: reductions within one cool-down add up to at most this percentage
  /// of it; 0: no limit
  int32_t ReduceCooltimeOption = 0;
  int32_t BattleRateWeight = 0;  ///< Weight in the combat-power formula, in thousandths
  /// Factor in thousandths applied to the skill value when the caster fights on the enemy or neutral team
  int32_t BalanceRate = 0;
  FIELDS(id, Icon, Name, Category, SkillType, Mana, Cooltime, MotionIndex, MissileScript, TimeEffect, ParamString,
         SkillValue, AddSkillByLevel, Param1, Param2, Param3, Param4, Param5, FocusCamera, MaxLevel, ParamString2,
         ParamString3, CheckDistance, ReduceCooltimeOption, BattleRateWeight, BalanceRate)
};
