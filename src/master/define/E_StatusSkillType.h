#pragma once
#include "engine/core/Enum.h"

/// What abilities change in the values of a hero. Tables and saves hold these members by name or by number: both stay
/// as they are.
ENUM(E_StatusSkillType, Attack, AttackNormal, AttackSkill, Splash, AttackSpeed, MoveSpeed, Critical, CriticalNormal,
     CriticalSkill, SuperCritical, CriticalDamage, CriticalDamageNormal, CriticalDamageSkill, MaxHp, RecoveryHpUp,
     MaxMana, RecoveryManaUp, HpUpByAttack, AttackUpByHp, ChargeTimeReduce, Evasion, DamageReduce, CoinAdd, ExpAdd,
     ItemRange, CoinDrop, ExpDrop, DashCoolTime, DashCount, AttackSword, AttackDagger, AttackAxe, AttackBow,
     AttackHammer, AttackSpeedSword, AttackSpeedDagger, AttackSpeedAxe, AttackSpeedBow, AttackSpeedHammer,
     AttackSkillSword, AttackSkillDagger, AttackSkillAxe, AttackSkillBow, AttackSkillHammer, SkillUpNormal, SkillUpHold,
     SkillUpSpecial, SkillUpDash, PetAttackUp, DashSpeed, AttackWeaponBonus, HealBonus, PropertyUp, PropertyCooltime,
     PropertyMana, Fire, Ice, Electric, Earth, AutoCast, PropertyDash, PropertyActiveSkill, PropertyAttack,
     EquipStatusUp, HpPure, HpRecoveryPure, DamageReducePure, AttackPure, AttackSkillPure, ManaPure, SuperCriticalSkill)
