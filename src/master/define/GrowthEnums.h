#pragma once
#include "engine/core/Enum.h"

// Growth that lasts across battles. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_AscendUpgradeType, AttackNormal, AttackSkill, CriticalDamage, Hp, RecoveryHp, Coin, OfflineCoin, MaxLevelEquip,
     CharacterExp, MaxLevelCharacter)

ENUM(E_VarkelUpgradeType, AttackSword, AttackDagger, AttackAxe, AttackBow, AttackHammer, AttackSkill, SkillUpNormal,
     SkillUpHold, SkillUpSpecial, SkillUpDash, MaxHp, RecoveryHpUp, BossDamage, MaxMana, RecoveryManaUp, CriticalUp,
     PetAttackUp)

ENUM(E_AccountSkill, Exp, Coin, Energy, AscendPoint, PatrolFast, PatrolBonus, RemoveAds, EquipSkill)
