#pragma once
#include "framework/master/MasterBase.h"

/// What a projectile carries beyond its damage; all rows of a skill count.
struct MissilePropertyMaster : MasterBase<int32_t, MissilePropertyMaster> {
  int32_t id = 0;
  std::string SkillId;  ///< The skill.
  /// Nothing reads it.
  int32_t Priority = 0;
  std::string SkillType;  ///< `E_MissileSkillType`.
  /// By the kind: a script, an area of damage, a timed effect, a pet, a beam, or a kind of damage over time.
  std::string TargetId;
  std::string TimeEffectId;            ///< `TimeEffectMaster` key.
  std::string MonsterDamageBonusId;    ///< `MonsterDamageBonusMaster` key.
  std::string AttachEffectPos;         ///< `E_MissileAttachPos`.
  std::string AttachEffect;            ///< In "Effect/", on the projectile.
  std::string CustomEffect;            ///< Nothing reads it.
  int32_t LimitInheritCount = 0;       ///< So many generations of further projectiles have it too.
  int32_t StartMin = 0, StartMax = 0;  ///< The range of a rolled value.
  int32_t SkillValue = 0;              ///< The value without a roll.
  /// By the kind: mostly a count, a distance or a share in thousandths.
  int32_t Param1 = 0, Param2 = 0, Param3 = 0;
  int32_t IsApplyActiveSkill = 0;  ///< 1: also for projectiles of active skills.
  FIELDS(id, SkillId, Priority, SkillType, TargetId, TimeEffectId, MonsterDamageBonusId, AttachEffectPos, AttachEffect,
         CustomEffect, LimitInheritCount, StartMin, StartMax, SkillValue, Param1, Param2, Param3, IsApplyActiveSkill)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};
