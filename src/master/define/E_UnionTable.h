#pragma once
#include "engine/core/Enum.h"

/// Growth that follows a formula, by `UnionLevelTableMaster`. Tables and saves hold these members by name or by number:
/// both stay as they are.
ENUM(E_UnionTable, CharacterLevel, ActiveSkillLevel, EquipWeapon, EquipArmor, EquipHelmet, EquipShoes, EquipRing,
     EquipNecklace, WorldCoin, WorldExp, WorldLevel, WorldLevelBoss, AscendPoint, AscendUpgradePrice,
     AscendUpgradePriceAdd, AscendStatusPoint, EquipOverLevelPrice, EquipOverLevelProb, GachaLevel,
     EventPassAscendBonus, EventPassAscendPoint, EventPassBossKillPoint, PetLevel, VarkelUpgradePrice,
     VarkelUpgradePriceAdd, UserLevel, StageClearCoin, StageClearExp, StageClearCoinHard, StageClearExpHard,
     StageClearCoinVeryHard, StageClearExpVeryHard)
