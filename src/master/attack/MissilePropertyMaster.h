#pragma once
#include "framework/master/MasterBase.h"

/// What a projectile carries beyond its damage; all rows of a skill count.
struct MissilePropertyMaster : MasterBase<int32_t, MissilePropertyMaster> {
  int32_t id = 0;
  std::string SkillId;  ///< Skill id of the group
  int32_t Priority = 0;
  std::string SkillType;               ///< Name of an E_MissileSkillType: what the property does
  std::string TargetId;                ///< The record that the property kind uses
  std::string TimeEffectId;            ///< `TimeEffectMaster` key of the timed effect that hits carry; empty for none
  std::string MonsterDamageBonusId;    ///< `MonsterDamageBonusMaster` key of a damage bonus; empty for none
  std::string AttachEffectPos;         ///< Name of an E_MissileAttachPos; empty keeps the default
  std::string AttachEffect;            ///< Effect asset attached to the projectile
  std::string CustomEffect;            ///< Extra effect asset of the kind
  int32_t LimitInheritCount = 0;       ///< How many generations of child projectiles inherit the property
  int32_t StartMin = 0, StartMax = 0;  ///< Value range by roll
  int32_t SkillValue = 0;              ///< Value at roll 0
  int32_t Param1 = 0, Param2 = 0, Param3 = 0;  ///< Parameters of the kind
  int32_t IsApplyActiveSkill = 0;              ///< 1: the property also applies to the projectiles of active skills
  FIELDS(id, SkillId, Priority, SkillType, TargetId, TimeEffectId, MonsterDamageBonusId, AttachEffectPos, AttachEffect,
         CustomEffect, LimitInheritCount, StartMin, StartMax, SkillValue, Param1, Param2, Param3, IsApplyActiveSkill)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
