/*
 * Registers the tables of lasting growth and states the rules for their rows. Each `Add` names the
 * key column by member pointer, and the chained calls name other columns and tables as text, which
 * the compiler can't check against the fields. Prices, rewards and abilities stand in other
 * tables, so most rules tie a column to a row there.
 */
#include "master/Tables.h"
#include "master/define/E_UnionTable.h"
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
      .Named({"GroupKey"}, {"1001..1004"})
      .WithoutGap({"GroupKey"}, "Level")
      .Need("GroupKey", {"100", "101", "4001..4004", "5001..5004"})
      .Where("GroupKey", {"101"})
      .Row("EquipSkillTableMaster.GroupKey", {"Custom1"});
  // A new member of `E_UnionTable` needs a row here or a place in this list of exceptions. `Min`
  // isn't among the filled columns.
  Add<&UnionLevelTableMaster::Key>()
      .Filled({"MaxLevel", "PowRate"})
      .Named({"Key"})
      .NeedEach<E_UnionTable>(
          "Key", {"ActiveSkillLevel", "WorldLevel", "WorldLevelBoss", "AscendUpgradePrice", "AscendUpgradePriceAdd",
                  "VarkelUpgradePriceAdd", "EquipOverLevelPrice", "EquipOverLevelProb", "GachaLevel", "UserLevel",
                  "EventPassAscendPoint"});  // nothing reads these

  // `SkillType` decides what `SkillValue` means: for `EquipSkill` it is a key, and the text comes
  // from that ability. Others need their own text, as "AccountSkill_Coin" for `Coin`.
  Add<&AccountSkillMaster::id>()
      .Named({"GroupId"})
      .OneOf({"Coin", "Energy", "AscendPoint", "PatrolFast", "RemoveAds", "EquipSkill"}, {"SkillType"})  // have effects
      .Needed()
      .Unless("SkillType", {"EquipSkill"})
      .Text("AccountSkill_*", {"SkillType"})
      .Where("SkillType", {"EquipSkill"})
      .Row("EquipSkillMaster", {"SkillValue"})
      .Where("SkillType", {"RemoveAds"})  // on or off
      .Unread({"SkillValue", "DescPointMultiply"});

  Add<&VarkelUpgradeMaster::id>()
      .Filled({"EquipSkill", "MaxLevel"})
      .Sprite("VarkelUpgradeIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill"});
  Add<&VarkelUpgradeLevelMaster::Index>().WithoutGap({}, "Index");

  // `Upgrade` isn't among the filled columns, as 0 stands for none.
  Add<&AscendStatusMaster::id>()
      .Filled({"EquipSkill", "MaxLevel", "LevelTable"})
      .Sprite("VarkelUpgradeIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill"})
      .Row("UnionLevelTableMaster", {"LevelTable"})
      .Row("AscendUpgradeMaster", {"Upgrade"});

  // The type completes the text key: `Hp` needs "AscendHp".
  Add<&AscendUpgradeMaster::id>()
      .Filled({"Param1", "MaxLevel", "PayGroupId"})
      .Member<E_AscendUpgradeType>({"Type"})
      .Text("Ascend*", {"Type"})
      .Row("PayMaster.GroupId", {"PayGroupId"});

  // "RewardId#" stands for the numbered columns, `RewardId2` and `RewardId3`.
  Add<&AscendRewardMaster::id>()
      .Row("TreasureGroupMaster.GroupKey", {"TreasureGroupId", "FirstTreasureGroupId"})
      .With("TreasureGroupId", {"TreasureCount"})
      .Row("RewardMaster.GroupKey", {"RewardId", "RewardId#"});

  // Rewards are for reaching a level, so track 1 runs 2, 3, 4 and has no row for level 1.
  Add<&LevelRewardMaster::id>()
      .Named({"GroupKey"})
      .Need("GroupKey", {"1"})
      .Where("GroupKey", {"1"})
      .WithoutGap({}, "Level", 2)
      .Row("RewardMaster.GroupKey", {"Reward"});
}
