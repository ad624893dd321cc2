#pragma once
#include "engine/core/Enum.h"

/// What missions count: each kind has a handler of its own in the battle. Tables and saves hold these members by name
/// or by number: both stay as they are.
ENUM(E_Mission, MonsterKill, MonsterCombo, BossKill, StageClearTarget, StageClearCount, StageClearTargetCount,
     UpgradeEquip, UpgradeEquipTarget, UpgradeAscend, UpgradeAscendTarget, UseGem, UseShopEquip, UseShopSkill,
     UseShopPet, UseSkill, Ascend, FusionEquip, PlayLeague, PlayDungeon, PlayRaid, PlayNormal, PlayGacha, EquipSkill,
     ChangeEquip, PlayDungeonGroup, PlayChallenge, PlayWorldType, PlayDefence, PlayNoDieBoss, UseShopPayGacha,
     UseShopPackage, GetEquip, UpgradeLegend, UpgradeMythic, UseEquipRenewal, RankStage, RankDefence, RankNoDieBoss,
     RaidCreate, RaidJoin, UserLevel, WorldClear, WorldClearCount, LabAbility, LoginCount, FarmingDungeonClear,
     ChallengeTowerClear, UseShopPurchase, CharacterGrowLevelUp, CharacterLevelUp, UseEnergy, UseCoin, UseDash,
     UpgradeEquipRubyLevel, Patrol, VarkelUpgrade, SkillUpgrade, SkillUpgradeTarget, SkillAwaken, UseItem, AscendTarget,
     AutoBattle, AutoSkill, UpgradeAbyss, PetUpgradeTarget, LookAt)
