#pragma once
#include "framework/master/MasterBase.h"

/// Damage to all around a character or a point.
struct RadiusDamageMaster : MasterBase<std::string, RadiusDamageMaster> {
  int32_t id = 0;
  std::string SkillId;       ///< Area key; hero skills and enemy special skills name areas by it
  std::string TimeEffectId;  ///< `TimeEffectMaster` key applied, at level 1, to characters in the area; empty for none
  std::string AttachEffectPos;  ///< Where the area's effect sits
  std::string AttachEffect;     ///< Effect asset of the area
  std::string HitEffect;        ///< Effect asset at each damaged character
  int32_t Radius = 0;           ///< Radius in hundredths
  int32_t DamageValue = 0;      ///< Damage rate in thousandths, applied on top of the owning skill's value rate
  float DamageRepeatTime = 0;   ///< Seconds between damage updates; 0 or less: `UpdateDamageParamTime` (default 0.5)
  /// 1: the area's effect takes the size of the collider; otherwise it is scaled to twice `Radius`
  int32_t UseColliderSize = 0;
  FIELDS(id, SkillId, TimeEffectId, AttachEffectPos, AttachEffect, HitEffect, Radius, DamageValue, DamageRepeatTime,
         UseColliderSize)
};
