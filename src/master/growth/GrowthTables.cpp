#include "master/Tables.h"
#include "master/define/GrowthEnums.h"
#include "master/growth/AccountSkillMaster.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/LevelRewardMaster.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/growth/UnionLevelTableMaster.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

void Tables::AddGrowth() {
  Add<&SimpleLevelTableMaster::id>();
  Add<&UnionLevelTableMaster::Key>();

  Add<&AccountSkillMaster::id>()
      .Member<E_AccountSkill>({"SkillType"})
      .Where("SkillType", {"Exp", "Coin", "Energy", "AscendPoint", "PatrolFast", "PatrolBonus", "RemoveAds"})
      .Text("AccountSkill_*", {"SkillType"})
      .Where("SkillType", {"EquipSkill"})
      .Row("EquipSkillMaster", {"SkillValue"});

  Add<&VarkelUpgradeMaster::id>().Sprite("VarkelUpgradeIcon/*", {"Icon"}).Row("EquipSkillMaster", {"EquipSkill"});
  Add<&VarkelUpgradeLevelMaster::Index>();

  Add<&AscendStatusMaster::id>()
      .Sprite("VarkelUpgradeIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill"})
      .Row("UnionLevelTableMaster", {"LevelTable"});

  Add<&AscendUpgradeMaster::id>()
      .Member<E_AscendUpgradeType>({"Type"})
      .Text("Ascend*", {"Type"})
      .Row("PayMaster.GroupId", {"PayGroupId"});

  Add<&AscendRewardMaster::id>()
      .Row("TreasureGroupMaster.GroupKey", {"TreasureGroupId", "FirstTreasureGroupId"})
      .Row("RewardMaster.GroupKey", {"RewardId", "RewardId#"});

  Add<&LevelRewardMaster::id>().Row("RewardMaster.GroupKey", {"Reward"});
}
