#pragma once
#include "engine/core/Enum.h"

// Skills and abilities. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_HeroSkillType, Missile, Status, Guardian, EnemyKillTimeEffect, EnemyKillHeal, EnemyKillTagCooltimeReduce,
     EnemyHitTimeEffect, EnemyHitDebuff, EnemyHitMissile, TagSkillMissile, TagSkillTimeEffect, TagCountAttackUp,
     TagCountMoveSpeedUp, TagCoolReduceByTagSkill, TagLockWithStatus, ShareDamage, AttackCountMissile,
     AttackCountMissileMotion, AttackCountMissileByPartner, AttackCountMissileByWeapon, AttackCountTimeEffect,
     AttackCountCriticalUp, AttackProbMissile, BattleClearHealSelf, BattleClearHealAll, DamageReduce, RadiusDamage,
     MonsterDamageBonus, ThornsMissile, ThornsChargeSkill, PartnerAttackByTime, DistanceUnderMoveSpeedDown,
     DistanceUnderAttackDown, DistanceUnderSpeedDown, AllCharacterMoveSpeedUp, MaxHpUpWithHeal, Levitation,
     TimeStopByDamage, MissileAndStatus, IgnoreDotDamage, DotDamageUp, DistanceUnderMissileByPartner,
     DistanceUnderMissile, DistanceUnderExplosionByPartner, DistanceUnderNotExistEnemyAttackSpeedUp,
     DamageReduceByPartnerDead, ChangeRelicProbMainTable, FixedBodyAttackDamage, SyncTagSkill, SyncChargeAttack,
     SummonPet, IgnoreMoveSpeedDown, DropHealByTrapDamage, PetAttackUp, VIPTicket, IgnoreFirstDamage,
     RepeatMissileRandomTarget, ChargeMissile, PlayerHitTimeEffect, PlayerHitPartnerHeal, AttackUpUntilDamage,
     ActiveSkillTimeEffect, ActiveSkillTimeEffectProb, ActiveSkillReduceCooltime, ActiveSkillMissileProb,
     ActiveSkillMissileTarget, ActiveSkillMissileTargetRandom, ActiveSkillMissileHoldRepeatTime,
     ActiveSkillMissileHoldRepeatTimeRandom, ActiveSkillBless, ActiveSkillDashCooltime, HpUnderAttackUp,
     HpUnderAttackNormalUp, HpUnderAttackSkillUp, HpUnderAttackSpeedUp, HpUnderCriticalUp, HpUnderCriticalDamageUp,
     HpUnderCriticalDamageSkill, HpUnderRecoveryHpUp, HpUnderRecoveryManaUp, HpUnderDamageReduce,
     HpUnderRecoveryHpCustom, HpOverAttackUp, HpOverAttackNormalUp, HpOverAttackSkillUp, HpOverAttackSpeedUp,
     HpOverCriticalUp, HpOverCriticalDamageUp, HpOverRecoveryHpUp, HpOverRecoveryManaUp, HpOverDamageReduce,
     DashSkillTimeEffect, DashSkillHeal, DashSkillHealMana, DashSkillReduceCooltime, DashSkillMissile, DashSkillBless,
     Thorns, MoveRecoveryHp, MoveRecoveryMana, MoveDamageReduce, MoveAutoAttack, LastPowerTimeEffect,
     ManaReduceActiveSKillAll, ManaReduceActiveSkill, ManaReduceHoldSkill, ManaReduceNormalSkill,
     ManaReduceSpecialSkill, MainSkillLevelUp, PlayerHitHeal, PlayerHitHealMana, PlayerHitDashCooltime,
     EnemyHitLifeSteal, AttackNormalUseMana, AttackCountReduceCooltime, CriticalReduceCooltime, PlayerHitReduceCooltime,
     EnemyKillManaHealByHold, EnemyKillManaHealBySpecial, EnemyKillManaHealByNormal, EnemyKillManaHealBySkill,
     EnemyKillReduceCooltime, EquipLevelAll, EquipLevelWeapon, EquipLevelArmor, EquipLevelHelmet, EquipLevelBoots,
     EquipLevelRunes, CriticalHitTimeEffect, ConvertAttackToSkill, ConvertSkillToAttack, ConvertSkillToAttackSpecial,
     EvasionReduceCooltime, EvasionTimeEffect, DamageUpByManaRate, SkillPropertyUpByManaRate,
     ActiveSkillMissileByManaRate, MissileBySec, TimeEffectBySec, NoHitStatusUpBySec, MoveStatusUpBySec,
     ChangeActiveSkill, ChangeActiveSkillNormal, ChangeActiveSkillNormalNoMotion, ChangeActiveSkillTimeEffect,
     ChangeActiveSkillTimeEffectNoMotion, ChangeActiveSkillTimeEffectNormal, ChangeActiveSkillTimeEffectNormalNoMotion,
     RotationAround, ActiveSkillAdd, SummonSupporter, DashMoveMissile, DashStartEndMissile, MoveMissileBySec,
     MoveMissileByDistance, MoveChargeAttack, ActiveSkillMissileCount, RerollCountAdd, RerollCountSpecialAdd,
     StartRandomSkillAdd, StartAttackSkillAdd, StartActiveSkillAdd, StartSupportSkillAdd, RandomAbilitySlotAdd,
     RandomAbilitySlotAttack, RandomAbilitySlotSupport, RandomAbilitySlotActive, RandomAbilitySelectAll, BossEquipDrop,
     EquipStatusUp, EquipStatusUpHp, StatisticsActiveSkill, StatisticsDash, StatisticsEnemyKill,
     StatisticsKillByActiveSkill, StatisticsKillByAttackNormal, StatisticsPlayerHit, ExpGetTimeEffect,
     RandomAbilityUpgrade, SkillPropertyUp, SkillPropertyCooltimeReduce, SamePropertyUp, SameElementMissile,
     AttackCountReduceDashCooltime, CriticalMissile, CooltimeReduce, RangeTimeEffect, RecoveryHealSec,
     ManaUnderConditionUp, ManaOverConditionUp, MoveToSkill, MoveToAttack, MoveProperty)

ENUM(E_StatusSkillType, Attack, AttackNormal, AttackSkill, Splash, AttackSpeed, MoveSpeed, Critical, CriticalNormal,
     CriticalSkill, SuperCritical, CriticalDamage, CriticalDamageNormal, CriticalDamageSkill, MaxHp, RecoveryHpUp,
     MaxMana, RecoveryManaUp, HpUpByAttack, AttackUpByHp, ChargeTimeReduce, Evasion, DamageReduce, CoinAdd, ExpAdd,
     ItemRange, CoinDrop, ExpDrop, DashCoolTime, DashCount, AttackSword, AttackDagger, AttackAxe, AttackBow,
     AttackHammer, AttackSpeedSword, AttackSpeedDagger, AttackSpeedAxe, AttackSpeedBow, AttackSpeedHammer,
     AttackSkillSword, AttackSkillDagger, AttackSkillAxe, AttackSkillBow, AttackSkillHammer, SkillUpNormal, SkillUpHold,
     SkillUpSpecial, SkillUpDash, PetAttackUp, DashSpeed, AttackWeaponBonus, HealBonus, PropertyUp, PropertyCooltime,
     PropertyMana, Fire, Ice, Electric, Earth, AutoCast, PropertyDash, PropertyActiveSkill, PropertyAttack,
     EquipStatusUp, HpPure, HpRecoveryPure, DamageReducePure, AttackPure, AttackSkillPure, ManaPure, SuperCriticalSkill)

ENUM(E_AbilitySkillType, Status, StatusByLevel, HeroSkill, MonsterDamageBonus, DamageReduce, Missile, StatusByRubyLevel,
     StatusByEquipLevel, StatusByRubyLevelAverage, StatusByEquipLevelAverage, StartRandomAbility)

ENUM(E_AbilityApplyType, Self, All)

ENUM(E_ActiveSkillType, Default, SummonPet, SummonSupporter, MovingShot, Maid, Army, Rogue, Guard, Whirlwind,
     JumpAttack, HoldMissile, HoldHeal, HoldChargeMissile, BackJump, RunToTarget, Passive, BlackHole, HealField, Heal)

ENUM(E_ActiveSkillCategory, Normal, Hold, Special, DashSkill, Other)

ENUM(E_CharacterSkillBaseType, Hero, Equip)

ENUM(E_SkillProperty, Fire, Ice, Electric, AutoCast, Dash, ActiveSkill)

ENUM(E_HeroAttackType, Normal, Skill, Dash)

ENUM(E_MainSkillSlot, Unknown, Attack, Support, ActiveSkill)

ENUM(E_RandomAbilitySlot, Unknown, Attack, Support, ActiveSkill)

ENUM(E_RandomAbilityTableType, Default, Special, Bonus, AttackOnly = 11, ActiveSkillOnly, SupportOnly, Tutorial = 99)

ENUM(E_UnlockCondition, UserLevel, StageClear, WorldClear, AbilityMaxLevel, HasSkill, AscendBestWorld, AscendCount)

ENUM(E_LabApplyType, UnlockAbility, UnlockSpecialAbility, Character)
