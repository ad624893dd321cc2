/*
 * Describes the tables of abilities, of the weighted draws that offer them, and of the conditions
 * and lab levels that open them. Each chain belongs to one table and says which columns must be
 * filled and which rows, texts or sprites they name. Most links lead to `EquipSkillMaster`, so a
 * change of its ids touches nearly every table here.
 */
#include "master/Tables.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/ability/EquipSkillTreeMaster.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_LabApplyType.h"
#include "master/define/E_UnlockCondition.h"
#include "master/define/SkillEnums.h"

void Tables::AddAbilities() {
  // `SkillId` has no fixed target: `SkillType` decides which table it names. With "DamageReduce"
  // it is a `Key` of `DamageReduceMaster`, with "StartRandomAbility" another row of this same
  // table. A new kind that refers to rows needs its own pair of `Where` and `Row`, or nothing here
  // ties its `SkillId` to a table.
  Add<&EquipSkillMaster::id>()
      .Where("RandomAbilityType", {"0"})
      .Named({"id"})
      .Where("RandomAbilityType", {"1", "2", "3"})  // a choice taken again looks for the next row
      .LevelsInBlocks(100, "id", "MaxLevel")
      .Text("*_Name", {"Name"})
      .Where("SkillType", {"HeroSkill"})  // of the others the line with the value says all
      .Text("*_Desc", {"Name"})
      .OptionalText("*_Desc", {"Name"})
      .Text("*", {"DescKey", "DescPointKey"})
      .Together("DescPointKey", "DescPointMultiply")
      .Sprite("AbilityIcon/*", {"Icon"})
      .Where("RandomAbilityType", {"1", "2", "3"})
      .Row("EquipSkillTableMaster.TargetId", {"id"})
      .OrFirstOfBlock(100, 0)
      .Where("RandomAbilityType", {"1", "2", "3"})
      .Row("UnlockRandomAbilityMaster.EquipSkill", {"id"})
      .OrFirstOfBlock(100, 0)
      .OrRow("LabAbilityMaster.EquipSkillId")
      .Filled({"SkillType", "SkillId"})
      .NeedEach<E_AbilitySkillType>("SkillType", {"Missile"})  // does nothing
      .Kind<E_AbilitySkillType>("SkillType", {"domain/data/hero/DataCharacterHeroAbilities"})
      .Where("SkillType", {"HeroSkill"})
      .Row("HeroSkillMaster", {"SkillId"})
      .Where("SkillType", {"Status", "StatusByLevel", "StatusByRubyLevel", "StatusByEquipLevel",
                           "StatusByRubyLevelAverage", "StatusByEquipLevelAverage"})
      .Row("StatusSkillMaster.SkillId", {"SkillId"})
      .Where("SkillType", {"MonsterDamageBonus"})
      .Row("MonsterDamageBonusMaster", {"SkillId"})
      .Where("SkillType", {"DamageReduce"})
      .Row("DamageReduceMaster.Key", {"SkillId"})
      .Where("SkillType", {"StartRandomAbility"})
      .Row("EquipSkillMaster", {"SkillId"})
      .Where("SkillType", {"Missile"})
      .Row("MissilePropertyMaster.SkillId", {"SkillId"});

  // `GroupKey` repeats across the rows of one table of draws, so links to a whole group go by that
  // column and not by `id`.
  Add<&EquipSkillTableMaster::id>().Named({"GroupKey"}).Row("EquipSkillMaster", {"TargetId"}).Needed();
  // `Grade#` covers the columns `Grade1` to `Grade5`.
  Add<&EquipSkillTreeMaster::Key>().Named({"Key"}).Row("EquipSkillTableMaster.GroupKey", {"Grade#"});

  // A row without a table or a count would have nothing to offer, so both must be filled.
  Add<&RandomAbilityLevelTableMaster::Id>()
      .Need("Group", {"0..2", "11..13", "99"})
      .Filled({"EquipSkillTable", "Count"})
      .Member<E_RandomAbilityTableType>({"Group"})
      .Row("EquipSkillTableMaster.GroupKey", {"EquipSkillTable"});

  // `ConditionValue` changes its meaning with `ConditionType`: an ability, a stage, a world or an
  // account level, each with its own bound. If the road had 30 worlds, "StageClear" could ask for
  // at most 300 and "WorldClear" for at most 30.
  Add<&UnlockRandomAbilityMaster::id>()
      .Member<E_RandomAbilityTableType>({"GroupId"})
      .Filled({"ConditionType"})
      .Kind<E_UnlockCondition>("ConditionType", {"domain/data/ability/DataUnlockRandomAbility"})
      .Where("ConditionType", {"AbilityMaxLevel", "HasSkill"})
      .Row("EquipSkillMaster", {"ConditionValue", "ConditionValue2"})
      .Unless("ConditionType", {"AbilityMaxLevel", "HasSkill", "AscendBestWorld"})
      .Unread({"ConditionValue2"})
      .Where("ConditionType", {"StageClear", "AscendBestWorld"})
      .AtMost(_worlds, {"ConditionValue"}, 10)
      .Where("ConditionType", {"WorldClear"})
      .AtMost(_worlds, {"ConditionValue"}, 1)
      .Where("ConditionType", {"UserLevel"})
      .AtMost(_accountLevels, {"ConditionValue"})
      .Row("EquipSkillMaster", {"EquipSkill"})
      .Needed();

  // Levels of a group must follow each other without a gap, as a group grants its rows level by
  // level. `NeedLevel` is held to the highest account level, beyond which no player could open the
  // row.
  Add<&LabAbilityMaster::id>()
      .Need("GroupId", {"1"})
      .WithoutGap({"GroupId"}, "Level")
      .Text("LabGroupName_*", {"GroupId"})
      .Text("LabGroupTip_*", {"GroupId"})
      .Text("LabGroupDesc_*", {"GroupId"})
      .Where("AppyType", {"Character"})  // others are called like the ability that they open
      .Text("LabName_*", {"id"})
      .Text("LabDesc_*", {"id"})
      .Sprite("LabAbilityIcon/*", {"Icon"})
      .Filled({"AppyType", "EquipSkillId"})
      .AtMost(_accountLevels, {"NeedLevel"})
      .Member<E_LabApplyType>({"AppyType"})
      .Row("EquipSkillMaster", {"EquipSkillId"})
      .Row("PayMaster", {"PayId"});
}
