#pragma once
#include "framework/master/MasterBase.h"

/// Skills that a hero casts for mana. Their value at a level is `SkillValue + AddSkillByLevel * (level - 1)`. Names
/// and descriptions stand in `L_HeroActiveSkillMaster`.
struct HeroActiveSkillMaster : MasterBase<int32_t, HeroActiveSkillMaster> {
  int32_t id = 0;
  /// In the atlas "AbilityIcon".
  std::string Icon;
  std::string Name;       ///< For designers; players see `L_HeroActiveSkillMaster`.
  std::string Category;   ///< `E_ActiveSkillCategory`.
  std::string SkillType;  ///< `E_ActiveSkillType`.
  /// The price of a cast; of a held skill that of each beat.
  int32_t Mana = 0;
  float Cooltime = 0;  ///< Seconds.
  /// The motion of the cast, 1 or 2; 0 casts on the move, without one.
  int32_t MotionIndex = 0;
  std::string MissileScript;  ///< `MissileScriptMaster::Key`.
  std::string TimeEffect;     ///< `TimeEffectMaster` key.
  std::string ParamString;    ///< By the kind: a timed effect that the description shows, or an asset.
  /// Damage in thousandths of the skill attack, or what else the kind makes of it.
  int32_t SkillValue = 0;
  int32_t AddSkillByLevel = 0;  ///< For each level above 1.
  /// By the kind of the skill; rates in thousandths, times in milliseconds.
  int32_t Param1 = 0, Param2 = 0, Param3 = 0, Param4 = 0, Param5 = 0;
  int32_t FocusCamera = 0;  ///< Above 0: how near the camera comes for a moment when the skill is cast.
  /// Nothing reads it.
  int32_t MaxLevel = 0;
  std::string ParamString2;  ///< By the kind: an effect or a sound that repeats.
  /// By the kind: the script of a full charge.
  std::string ParamString3;
  int32_t CheckDistance = 0;  ///< Only cast at a target within this range, in hundredths of a unit.
  /// 1: the cool-down can't be reduced. Above: by no more than this percentage. 0: without limit.
  int32_t ReduceCooltimeOption = 0;
  int32_t BattleRateWeight = 0;  ///< Weight in the battle power, in thousandths; 0 means 1000.
  int32_t BalanceRate = 0;       ///< Factor on the value for casters who fight against the player, in thousandths.
  FIELDS(id, Icon, Name, Category, SkillType, Mana, Cooltime, MotionIndex, MissileScript, TimeEffect, ParamString,
         SkillValue, AddSkillByLevel, Param1, Param2, Param3, Param4, Param5, FocusCamera, MaxLevel, ParamString2,
         ParamString3, CheckDistance, ReduceCooltimeOption, BattleRateWeight, BalanceRate)
};
