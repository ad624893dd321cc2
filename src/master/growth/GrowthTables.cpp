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
  Add<&SimpleLevelTableMaster::id>()
      .WithoutGap({"GroupKey"}, "Level")
      .Need("GroupKey", {"100", "101", "4001..4004", "5001..5004"});
  Add<&UnionLevelTableMaster::Key>().NeedEach<E_UnionTable>("Key");

  Add<&AccountSkillMaster::id>()
      .Member<E_AccountSkill>({"SkillType"})
      .Where("SkillType", {"Exp", "Coin", "Energy", "AscendPoint", "PatrolFast", "PatrolBonus", "RemoveAds"})
      .Text("AccountSkill_*", {"SkillType"})
      .Where("SkillType", {"EquipSkill"})
      .Row("EquipSkillMaster", {"SkillValue"});

  Add<&VarkelUpgradeMaster::id>().Sprite("VarkelUpgradeIcon/*", {"Icon"}).Row("EquipSkillMaster", {"EquipSkill"});
  Add<&VarkelUpgradeLevelMaster::Index>().WithoutGap({}, "Index");

  Add<&AscendStatusMaster::id>()
      .Sprite("VarkelUpgradeIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill"})
      .Row("UnionLevelTableMaster", {"LevelTable"});

  Add<&AscendUpgradeMaster::id>()
      .Member<E_AscendUpgradeType>({"Type"})
      .Sprite("VarkelUpgradeIcon/*", {"Icon"})
      .Text("Ascend*", {"Type"})
      .Row("PayMaster.GroupId", {"PayGroupId"});

  Add<&AscendRewardMaster::id>()
      .Row("TreasureGroupMaster.GroupKey", {"TreasureGroupId", "FirstTreasureGroupId"})
      .Row("RewardMaster.GroupKey", {"RewardId", "RewardId#"});

  Add<&LevelRewardMaster::id>()
      .Need("GroupKey", {"1"})
      .Where("GroupKey", {"1"})
      .WithoutGap({}, "Level", 2)
      .Row("RewardMaster.GroupKey", {"Reward"});
}
