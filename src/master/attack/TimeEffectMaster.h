#pragma once
#include "framework/master/MasterBase.h"

/// Timed effects: buffs, debuffs, crowd control, damage over time. Value and time grow with each level above 1.
struct TimeEffectMaster : MasterBase<std::string, TimeEffectMaster> {
  int32_t id = 0;
  std::string SkillId;    ///< Effect key
  std::string SkillType;  ///< Name of an E_TimeEffect: the kind of effect
  /// Parameter of the kind: "ConvertSkillToTime" makes the duration the effect's value in ms; damage-over-time kinds
  /// read a damage type; property kinds read a skill-property id; two effects of one kind are the same effect only
  /// when their `SkillTypeParam` is equal
  std::string SkillTypeParam;
  /// `TimeEffectMaster` key of a further effect applied, at the same level, when this one executes
  std::string AddSkillId;
  std::string ExtensionMasterKey;      ///< `MissileScriptMaster` key fired by the delayed-explosion kind
  int32_t IsOverlap = 0;               ///< Above 0: the effect stacks, at most this many times
  int32_t Prob = 0;                    ///< Chance of the effect
  int32_t ProbForBoss = 0;             ///< Chance against bosses
  int32_t StartMin = 0, StartMax = 0;  ///< Value range by roll
  int32_t SkillValue = 0;              ///< Value at roll 0
  int32_t SkillValueForBoss = 0;
  float Time = 0;                    ///< Duration in seconds
  int32_t AddSkillValueByLevel = 0;  ///< Value added per level above 1
  float AddTimeByLevel = 0;          ///< Seconds added per level above 1
  std::string CreateEffect;          ///< Effect asset when the effect starts
  std::string DestroyEffect;         ///< Effect asset when it ends
  std::string CustomEffect;          ///< Effect asset of each damage-over-time tick
  std::string AttachEffect;          ///< Effect asset attached to the target while the effect lasts
  std::string AttachPosition;        ///< Name of an E_CharacterPosition: where `AttachEffect` sits
  /// Name of a screen effect shown while the effect lies on a character of the player's team
  std::string AttachScreenEffect;
  FIELDS(id, SkillId, SkillType, SkillTypeParam, AddSkillId, ExtensionMasterKey, IsOverlap, Prob, ProbForBoss, StartMin,
         StartMax, SkillValue, SkillValueForBoss, Time, AddSkillValueByLevel, AddTimeByLevel, CreateEffect,
         DestroyEffect, CustomEffect, AttachEffect, AttachPosition, AttachScreenEffect)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
