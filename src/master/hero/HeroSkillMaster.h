#pragma once
#include "framework/master/MasterBase.h"

/// Passive skills of heroes: each kind has a handler of its own in the battle.
struct HeroSkillMaster : MasterBase<std::string, HeroSkillMaster> {
  int32_t id = 0;           ///< Row number; not the key
  std::string HeroSkillId;  ///< Skill id; abilities name it in their `SkillId`
  int32_t Property = 0;     ///< `SkillPropertyMaster::GroupId` of the skill's property tags
  std::string Icon;
  std::string Name;       ///< Display name, shown as written
  std::string SkillType;  ///< Name of an E_HeroSkillType: the kind of passive effect, which picks the battle handler
  /// What the skill works with, read by its kind: for kinds whose name contains "TimeEffect" a time-effect key; for
  /// "ActiveSkillAdd" the decimal id of a `HeroActiveSkillMaster` row
  std::string SkillId;
  int32_t StartMin = 0;         ///< Lower end of the range that a roll from 1 to 1000 maps into (see `GetSkillValue`)
  int32_t StartMax = 0;         ///< Upper end of that range, reached at a roll of 1000
  int32_t SkillValue = 0;       ///< Skill value when there is no roll (roll 0), and the value of skills linked to a pet
  int32_t AddSkillByLevel = 0;  ///< Added to the skill value for each level above 1
  /// Parameters whose meaning the skill kind defines
  int32_t Param1 = 0, Param2 = 0, Param3 = 0, Param4 = 0, Param5 = 0;
  std::string SkillId2;  ///< Second id that some kinds use (a time-effect key)
  /// Name of an effect attached at the bottom position of the character when the skill applies; empty for none
  std::string PenaltyKey;
  int32_t MaxLevel = 0;          ///< Level cap of the skill when copies are merged (a cap below 2 counts as 1)
  int32_t LimitActiveCount = 0;  ///< How many times the skill may act in a battle; 0 for no limit
  std::string Desc;              ///< Description text, shown as written
  int32_t BattleRateWeight = 0;  ///< Weight of the skill in the combat-power formula, in thousandths
  /// Factor in thousandths applied to the skill value when the skill's owner fights on the enemy or neutral team
  int32_t BalanceRate = 0;
  FIELDS(id, HeroSkillId, Property, Icon, Name, SkillType, SkillId, StartMin, StartMax, SkillValue, AddSkillByLevel,
         Param1, Param2, Param3, Param4, Param5, SkillId2, PenaltyKey, MaxLevel, LimitActiveCount, Desc,
         BattleRateWeight, BalanceRate)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
