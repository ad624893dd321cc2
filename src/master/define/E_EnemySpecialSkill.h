#pragma once
#include "engine/core/Enum.h"

/// What enemies do besides their attacks: each kind has a class of its own in the battle. Tables and saves hold these
/// members by name or by number: both stay as they are.
ENUM(E_EnemySpecialSkill, DestroyClone, DestroyMissile, DestroyExplosion, TimeClone, RepeatMissile, DisappearByTime,
     TagSkillLock, CCIgnore, CounterAttack, ChainCharacter, HpLink, RotationAround, Bomb, DamageReduce, TimeEffect,
     HpRecovery, Shield, None)
