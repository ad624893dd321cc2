#pragma once
#include "engine/core/Enum.h"

// Projectiles, damage and timed effects. Tables and saves hold these members by name or by number: both stay as they
// are.

ENUM(E_MissileSpawnPosition, Default, Bottom, Top)

ENUM(E_MissileDamageLogicType, None, ByScale, ByDistance, ByTime)

ENUM(E_MissileShootPos, Center, Custom)

ENUM(E_MissileAttachPos, Front, Back, Center)

ENUM(E_WarningAttackGuideType, Line, Trail, Ground)

ENUM(E_DamageType, Unknown, Missile, MeleeMissile, Trap, GroundTrap, DotDamage, DotDamage_Poison, DotDamage_Fire,
     DotDamage_Lightning, BodyAttack, Boss, ReinforceMon, AttackNormal, AttackSkill, SkillHold, SkillSpecial,
     SkillNormal, WeaponSword, WeaponBow, WeaponHammer, WeaponDagger, WeaponAttack)

ENUM(E_DamageReduceType, All, Move, Missile, Trap, GroundTrap, DotDamageAll, DotDamage_Poison, DotDamage_Fire,
     DotDamage_Lightning, BodyAttack, MeleeMissile, Boss, AttackNormal, AttackSkill, WeaponSword, WeaponAxe,
     WeaponHammer, WeaponDagger)

ENUM(E_DotDamageType, Fire, Poison, Lightning, All)
