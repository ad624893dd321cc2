#pragma once
#include "engine/core/Enum.h"

/// What missiles do besides hitting: each kind has a class of its own in the battle. Tables and saves hold these
/// members by name or by number: both stay as they are.
ENUM(E_MissileSkillType, MissileAddForward, MissileAddBack, MissileAddSide, MissileAddDiagonal, MissileAddStrafe,
     MissileAutoChangeDirection, Snowball, DrainHp, KillHp, Explosion, Penetrait, Reflect, Stun, Enchant, RadiusDamage,
     TargetHpUnderCriticalUp, TargetHpUnderDamageUp, TargetHpOverDamageUp, TargetHpOverCriticalUp,
     ChargeAttackCriticalUp, ChargeAttackTimeEffect, CCDamageUp, FreezeDamageUp, StunDamageUp, DistanceOverDamageUp,
     DistanceUnderDamageUp, SummonPet, AddScale, AddSpeed, ScaleAccelation, OverlapAttack, DotDamageUp, HasDotDamageUp,
     ChampionDamageUp, DamageUpByProb, MoveLazer)
