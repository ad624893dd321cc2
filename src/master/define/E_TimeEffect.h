#pragma once
#include "engine/core/Enum.h"

/// What lies on a character for a time. Tables and saves hold these members by name or by number: both stay
/// as they are.
ENUM(E_TimeEffect, Attack, AttackNormal, AttackSkill, AttackDash, Splash, AttackSpeed, RecoveryHp, RecoveryMana,
     MoveSpeed, Stun, Freeze, Snare, SpeedUp, Critical, CriticalDamage, CriticalDamageSkill, AttackSpeedUp,
     Invincibility, DotDamage, DamageReduce, DelayExplosion, ShieldByHpRate, SilenceShootSE, Evasion, StatusImmune,
     CriticalSkill, SuperCritical, AttackWeaponBonus, SkillPropertyUp, AttackAll, Endurance)
