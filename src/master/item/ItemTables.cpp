/*
 * Registers the tables of equipment, items, chests, treasures, rewards and drops with `Tables`,
 * each by its key field and with a chain of rules for its columns. The links follow the path of a
 * draw: a chest level, drop or fusion names a treasure group, its rows name a probability table,
 * and the rows of that name the reward. A condition such as `Where` narrows just the rule after
 * it, so moving a rule within a chain can change which rows it covers.
 */
#include "master/Tables.h"
#include "master/define/E_BattleFieldDropType.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/item/BattleFieldDropMaster.h"
#include "master/item/ChestLevelMaster.h"
#include "master/item/DropMaster.h"
#include "master/item/EquipFusionMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/EquipWeaponMaster.h"
#include "master/item/ItemMaster.h"
#include "master/item/RandomRuleMaster.h"
#include "master/item/RewardMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"

void Tables::AddItems() {
  // The condition on "Weapon" covers the link to `EquipWeaponMaster` alone; the sprite and skill
  // rules after it hold for other types, too. With the link back from `EquipWeaponMaster`, it
  // keeps the two tables paired by id, so a new weapon needs a row in both.
  Add<&EquipMaster::id>()
      .Need("id", {"1"})  // the weapon that every hero falls back to
      .Row("L_EquipMaster", {"id"})
      .Filled({"EquipType", "Icon", "MaxLevel", "MaxLevelForDesign"})
      .Member<E_EquipType>({"EquipType"})
      .Where("EquipType", {"Weapon"})
      .Row("EquipWeaponMaster", {"id"})
      .Sprite("EquipIcon/*", {"Icon"})
      .Row("EquipSkillTreeMaster", {"EquipSkillTree"})
      .Row("EquipSkillMaster", {"StartEquipSkill#", "HiddenEquipSkill#"});

  Add<&EquipWeaponMaster::id>()
      .Row("EquipMaster", {"id"})
      .Filled({"WeaponType", "Animation", "Prefab", "DashSkill", "AttackDistance"})
      .Animator({"Animation"})
      .Member<E_WeaponType>({"WeaponType"})
      .Prefab("EquipWeapon/*", {"Prefab"})
      .Row("MissileScriptMaster.Key", {"BaseSkill#", "DashSkill"});

  Add<&EquipFusionMaster::Grade>()
      .Named({"Grade"})
      .Need("Grade", {"1..4"})
      .Row("TreasureGroupMaster.GroupKey", {"TresureGroupId"});

  Add<&ItemMaster::id>()
      .Named({"id"})
      .Need("id", {"1..3", "5..7", "9", "10", "99", "999", "1001..1004", "1101", "9001", "10001..10008"})
      .Text("ItemName_*", {"id"})
      .Text("ItemDesc_*", {"id"})
      .OneOf({"BattleField", "EventPoint", "Icon", "Pass", "Symbol", "Ticket"}, {"ItemType"})
      .Member<E_ItemParamType>({"ParamInt"})
      .Filled({"ItemType", "Icon"})
      .Sprite("ItemIcon/*", {"Icon"});

  // Levels must run without a gap within each `GroupKey`, not over the whole table.
  // `ShareLevelKey` points back into this same table, to a chest kind and not to a row's id.
  Add<&ChestLevelMaster::id>()
      .Named({"GroupKey"})
      .WithoutGap({"GroupKey"}, "Level")
      .Row("TreasureGroupMaster.GroupKey", {"TreasureGroupId"})
      .Text("Treasure_*", {"TreasureGroupId"})
      .Row("RewardMaster.GroupKey", {"RewardId"})
      .Row("ChestLevelMaster.GroupKey", {"ShareLevelKey"})
      .Text("*", {"NameKey", "TipKey"});

  Add<&TreasureGroupMaster::id>()
      .Named({"GroupKey"})
      .Row("TreasureProbTableMaster.GroupKey", {"TreasureProbKey"})
      .Needed()
      .Text("TreasureName_*", {"GroupKey"})
      .Text("TreasureDesc_*", {"GroupKey"})
      .Sprite("TreasureIcon/*", {"Icon"});
  // A `CountMax` of 0 means exactly `CountMin`, so a row with 5 and 0 gives 5. That is why the
  // pair may fall there, while otherwise the upper bound has to reach the lower one.
  Add<&TreasureProbTableMaster::id>()
      .Named({"GroupKey"})
      .Reward("RewardType", "TargetId")
      .Where("RewardType", {"Treasure"})  // nobody opens a chest that lies in another
      .Unread({"TargetId"})
      .Filled({"CountMin"})
      .Where("CountMax", {"0"})
      .MayFall({"CountMin"});
  Add<&RewardMaster::id>().Named({"GroupKey"}).Undivided("GroupKey").Reward("ItemType", "TargetId").Filled({"Count"});
  // `DropType` decides whether `TreasureGroupId` is a treasure group or an item id. The upper
  // bound must be filled because it is the count itself when no "Drop" rule applies.
  Add<&DropMaster::id>().Named({"GroupKey"}).Reward("DropType", "TreasureGroupId").Filled({"TreasureCountMax"});

  Add<&BattleFieldDropMaster::id>()
      .Named({"Key"})
      .Kind<E_BattleFieldDropType>("Type", {"battle/rules/BattleTallyWiring"})
      .Filled({"HpAreaMax"})
      .With("Cooltime", {"StartDelay"})
      .Where("Type", {"Item"})
      .Row("ItemMaster", {"Value"});

  Add<&RandomRuleMaster::id>().Named({"Key"}).Need(
      "Key", {"EquipSkill", "Drop", "BossTreasure", "FarmingDungeonTreasure", "FarmingDungeonBoss"});
}
