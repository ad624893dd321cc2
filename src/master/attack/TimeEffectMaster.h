#pragma once
#include "framework/master/MasterBase.h"

/// Timed effects: buffs, debuffs, crowd control, damage over time. Value and time grow with each level above 1.
struct TimeEffectMaster : MasterBase<std::string, TimeEffectMaster> {
  int32_t id = 0;
  /// By which skills name it.
  std::string SkillId;
  std::string SkillType;           ///< `E_TimeEffect`.
  std::string SkillTypeParam;      ///< By the kind. "ConvertSkillToTime": the value is the duration in milliseconds.
  std::string AddSkillId;          ///< Another `TimeEffectMaster` key that comes with it.
  std::string ExtensionMasterKey;  ///< `MissileScriptMaster::Key` of a delayed explosion.
  int32_t IsOverlap = 0;           ///< How often it stacks.
  int32_t Prob = 0;                ///< Thousandths.
  /// The same against bosses.
  int32_t ProbForBoss = 0;
  int32_t StartMin = 0, StartMax = 0;  ///< The range of a rolled value.
  int32_t SkillValue = 0;              ///< The value without a roll.
  int32_t SkillValueForBoss = 0;  ///< What `SkillValue` is against bosses; 0 for the same. Levels and rolls follow.
  float Time = 0;                 ///< Seconds.
  /// For each level above 1.
  int32_t AddSkillValueByLevel = 0;
  /// Seconds for each level above 1.
  float AddTimeByLevel = 0;
  /// In "Effect/", where it begins and where it ends.
  std::string CreateEffect, DestroyEffect;
  std::string CustomEffect;        ///< At each tick of damage over time.
  std::string AttachEffect;        ///< While it lasts.
  std::string AttachPosition;      ///< `E_CharacterPosition`.
  std::string AttachScreenEffect;  ///< Nothing reads it.
  FIELDS(id, SkillId, SkillType, SkillTypeParam, AddSkillId, ExtensionMasterKey, IsOverlap, Prob, ProbForBoss, StartMin,
         StartMax, SkillValue, SkillValueForBoss, Time, AddSkillValueByLevel, AddTimeByLevel, CreateEffect,
         DestroyEffect, CustomEffect, AttachEffect, AttachPosition, AttachScreenEffect)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
