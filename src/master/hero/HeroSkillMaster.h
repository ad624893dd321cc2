#pragma once
#include "framework/master/MasterBase.h"

/// Passive skills of heroes: each kind has a handler of its own in the battle.
struct HeroSkillMaster : MasterBase<std::string, HeroSkillMaster> {
  int32_t id = 0;
  std::string HeroSkillId;  ///< The key.
  int32_t Property = 0;     ///< `SkillPropertyMaster::GroupId`.
  /// Shown where no ability brings the skill.
  std::string Icon, Name;
  std::string SkillType;  ///< `E_HeroSkillType`.
  /// What the skill works with, by its kind: a timed effect, a projectile, the id of an active skill.
  std::string SkillId;
  int32_t StartMin = 0, StartMax = 0;  ///< The range of a rolled value.
  /// The value without a roll. The battle power of an attacking card goes by it, whatever the kind makes of it.
  int32_t SkillValue = 0;
  int32_t AddSkillByLevel = 0;                                         ///< For each level above 1.
  int32_t Param1 = 0, Param2 = 0, Param3 = 0, Param4 = 0, Param5 = 0;  ///< By the kind of the skill.
  std::string SkillId2;          ///< By the kind: often a timed effect or an effect to show.
  std::string PenaltyKey;        ///< Effect at the character's feet while the skill applies.
  int32_t MaxLevel = 0;          ///< How far copies merge; below 2 they don't.
  int32_t LimitActiveCount = 0;  ///< Times it may act in a battle; 0 for no limit.
  /// Shown where no ability brings the skill.
  std::string Desc;
  int32_t BattleRateWeight = 0;  ///< Weight of an attacking card in the battle power, in thousandths; 0 means 1000.
  int32_t BalanceRate = 0;       ///< Factor on the value for owners who fight against the player, in thousandths.
  FIELDS(id, HeroSkillId, Property, Icon, Name, SkillType, SkillId, StartMin, StartMax, SkillValue, AddSkillByLevel,
         Param1, Param2, Param3, Param4, Param5, SkillId2, PenaltyKey, MaxLevel, LimitActiveCount, Desc,
         BattleRateWeight, BalanceRate)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
