/*
 * Registers the configuration tables, each by its key column, and chains onto them the rules that
 * their cells have to meet. The rules tie cells to enum members, rows of other tables, texts and
 * assets. In the general settings one column means something else for each key, so the rules there
 * are picked by key, while the other tables mostly have one rule for a whole column. The limits
 * for worlds and account levels come from members that are only read here.
 */
#include "master/Tables.h"
#include "master/config/ColorMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/config/StartUserMaster.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"

void Tables::AddConfig() {
  // Without a row, the address is that of the game's own time server; the two readers of the icon size take it in
  // different units; of two more, others have the name.
  Add<&GlobalConfigMaster::Key>()
      .Named({"Key"})
      .OneValue("ValueString", {"ValueInt", "ValueFloat"})
      .NeedEach<E_GlobalConfig>("Key", {"UrlTimeServer", "DropIconSize", "EquipChangeSkillSystem", "ContinueTime"})
      .Need("Key", {"EquipGradeColor_1..7", "RuneGradeColor_1..7", "AbilityGradeColor_1..4",
                    "VarkelAbilitySlotLevel_1..3", "RaidNickPrefix"})
      .Else()  // a slip in a number would be read as 0
      .Number({"ValueString"})
      .Where("Key", {"EquipGradeColor_1..7", "RuneGradeColor_1..7", "AbilityGradeColor_1..4", "CharacterTextOutColor"})
      .Color({"ValueString"})
      .Where("Key", {"CharacterGrowLevelItemId", "ContinueItemId", "RenewRuneItemId", "EquipChangeSkillRuneItemId",
                     "ITEM_ID_RUNE_FLOUR", "AscendStatusNeedItem", "VarkelUpgradeRuneId", "VarkelAbilityNeedItem",
                     "FastClearItemId", "DefenceTicketItemId", "NoDieBossTicketItemId", "NoDieRuneItemId",
                     "MistrelShopItemId", "PatrolHourSubItemId", "PatrolHourSubItemId2"})
      .Row("ItemMaster", {"ValueInt"})
      .Where("Key", {"DefenceTicketItemId", "NoDieBossTicketItemId"})  // their dungeons open only with it
      .Row("DailyItemRefillMaster", {"ValueInt"})
      .Where("Key", {"LegendUpNeedPayId", "LegendRerollNeedPayId", "MythicUpNeedPayId", "AbyssUpNeedPayId",
                     "AbyssRerollNeedPayId"})
      .Row("PayMaster", {"ValueInt"})
      .Where("Key", {"UserLevelTableId", "EquipRubyUpgradeProbTable", "EquipRubyUpgradePriceTable",
                     "EquipRuneUnlockSlotLevelTable", "EventWorldPointTable"})
      .Row("SimpleLevelTableMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"AppReviewReward", "EquipSell_0..3"})
      .Row("RewardMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"FusionDrop_1..4"})
      .Row("DropMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"FirstSkillGacha", "FirstBossTreasureGroupId"})
      .Row("TreasureGroupMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"FirstSkillGacha"})  // a page of its own among the odds
      .Text("Treasure_*", {"ValueInt"})
      .Where("Key", {"ChestGachaId"})
      .Row("ChestLevelMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"RandomAbilityAllTableId"})
      .Row("EquipSkillTableMaster.GroupKey", {"ValueInt"})
      .Where("Key", {"DeathReaperEnemyId", "DathReaper_1..99"})
      .Row("EnemyMaster", {"ValueString"})
      .Where("Key", {"AscendBattleStageEnv"})
      .Row("StageEnvMaster", {"ValueString"})
      .Where("Key", {"AscendBattleStagePrefab"})
      .Scene({"ValueString"})
      .Where("Key", {"SoundEnemyDie", "CommonHitSoundEnemy"})
      .Sound("Se/*", {"ValueString"})
      .Where("Key", {"BgmParkingStage"})
      .Sound("Bgm/*", {"ValueString"})
      .Where("Key", {"TradeShopIcon"})
      .Sprite("ItemIcon/*", {"ValueString"})
      .Or({"None"})
      .Where("Key", {"OfflineTreasureIcon"})
      .Sprite("TreasureIcon/*", {"ValueString"})
      .Where("Key", {"AscendBattleLutTexture", "RaidNickPrefix", "UrlTimeServer", "UrlStoreGoogle"})
      .Free({"ValueString"})
      .Where("Key", {"ThornsHitEffect"})
      .Prefab("Effect/*", {"ValueString"});
  // Param1 changes its meaning with Condition, and its rule changes too: a mission for Quest, a
  // world for World, a number with an upper limit for Stage and UserLevel. ComingSoon has no rule
  // for it because such content never unlocks, whatever the threshold. A name added to E_Contents
  // needs a row in this table or a place beside Unknown in the exceptions.
  Add<&ContentsControlMaster::Id>()
      .Member<E_Contents>({"Contents"})
      .Or({"EventPass"})
      .NeedEach<E_Contents>("Contents", {"Unknown"})
      .Filled({"Contents", "Condition"})
      .OneOf({"Stage", "Ascend", "Quest", "World", "UserLevel", "ComingSoon"}, {"Condition"})
      .Where("Condition", {"Quest"})
      .Row("MissionMaster", {"Param1"})
      .Where("Condition", {"World"})
      .Row("WorldMaster.World", {"Param1"})
      .Where("Condition", {"Stage"})
      .AtMost(_worlds, {"Param1"}, 10)
      .Where("Condition", {"UserLevel"})
      .AtMost(_accountLevels, {"Param1"})
      .Date({"StartDate"})
      .Row("CharacterTextMaster.GroupKey", {"Story"});
  // No member is excepted here, so a new one in E_TIMESTAMP needs its row in the same change.
  Add<&TimeStampMaster::StampType>()
      .Named({"StampType"})
      .NeedEach<E_TIMESTAMP>("StampType")
      .Need("StampType", {"LOGDB_SAVE_BLACK"})  // of players under watch, no member
      .Filled({"LogicType"})
      .Member<E_TIME_LOGIC>({"LogicType"});
  // The order of rows matters where ranges overlap: with 1 to 10 ahead of 1 to 3, rank 2 gets the
  // colour of the wider range, so narrow ranges belong first.
  Add<&ColorMaster::pid>().Color({"Color"});
  // The row Default has to exist whatever other keys there are. Hero, gear and skills are ids into
  // three different tables, so one that is removed there must also go from here.
  Add<&StartUserMaster::Key>()
      .Named({"Key"})
      .Need("Key", {"Default"})
      .Row("HeroMaster", {"Hero"})
      .Row("EquipMaster", {"Weapon", "Armor", "Helmet", "Boots", "Ring", "Necklace"})
      .Row("HeroActiveSkillMaster", {"ActiveSkill#"});
}
