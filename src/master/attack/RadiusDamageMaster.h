#pragma once
#include "framework/master/MasterBase.h"

/// Damage to all around a character or a point.
struct RadiusDamageMaster : MasterBase<std::string, RadiusDamageMaster> {
  int32_t id = 0;
  std::string SkillId;          ///< By which skills name it.
  std::string TimeEffectId;     ///< `TimeEffectMaster` key.
  std::string AttachEffectPos;  ///< Nothing reads it.
  std::string AttachEffect;     ///< In "Effect/": the area itself. Without it there is none.
  std::string HitEffect;        ///< In "Effect/", at whoever is hurt.
  int32_t Radius = 0;           ///< Hundredths of a unit; around a hero, thousandths of the effect's own size.
  int32_t DamageValue = 0;      ///< Thousandths of the skill's own. A missile's area deals the missile's damage.
  float DamageRepeatTime = 0;   ///< Seconds until it hurts the same foe again; 0 for once only.
  int32_t UseColliderSize = 0;  ///< 1: the effect is as large as the collider, else as the radius.
  FIELDS(id, SkillId, TimeEffectId, AttachEffectPos, AttachEffect, HitEffect, Radius, DamageValue, DamageRepeatTime,
         UseColliderSize)
};
