#pragma once
#include "engine/core/Enum.h"

// Characters of a battle and how they move. Tables and saves hold these members by name or by number: both stay as they
// are.

ENUM(E_Team, Player, Enemy, Neutral)

ENUM(E_CharacterStatus, Attack, Hp, AttackSpeed, Critical, CriticalDamage, MoveSpeed, SkillDamage, RecoveryHp, Mana,
     RecoveryMana, Evasion, DamageReduce, Splash, SuperCritical, CriticalSkill, CriticalSkillDamage, DashSpeed,
     DashCooltimeReduce, AttackWeaponBonus, PropertyIce, PropertyFire, PropertyEarth, PropertyElectric, PropertyActive,
     PropertyAutoCast, PropertyTrigger, PropertyCooltimeAutoCast, SuperCriticalSkill)

ENUM(E_CharacterPosition, Bottom, Center, Top)

ENUM(E_MoveType, Walk, Flying, Fixed)

ENUM(E_AnimationTrigger, Attack, Dead, Damage, Get, Win)

ENUM(E_EnemyGrade, Normal, Boss, All)

ENUM(E_MonsterType, All, Sky, Ground, Melee, Range, Undead, Plant, Dragon)

ENUM(E_ReinforceColor, Blue, Red, Green, Yellow, Orange, Cyan, Puple)

ENUM(E_ShadowMode, Default, ForcePlane, ForceMeshShadow)

ENUM(E_TargetForAI, Player, Enemy, CurrentTarget, TargetTeam, MyTeam, MyTeamHero, Self)

ENUM(E_MoveStopTypeForAI, DistanceOrTime, Distance, Time, AttackRange)

ENUM(E_AutoDashType, Balance, Back, Foward)
