/*
 * Registers the tables of missions, event passes, patrol rewards and ranking events with `Tables`,
 * each with the rules that its columns must keep. Missions, pass steps and rank rewards pay
 * through `RewardMaster` groups, while patrol rows name their item themselves. Passes and ranking
 * events are parent tables whose keys lead to the rows of a second table. A condition holds for
 * the next rule only, which is why the same one often stands several times in a row. The ceilings
 * `_worlds` and `_accountLevels` serve both missions and pass steps, so a change to them reaches
 * both.
 */
#include "master/Tables.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/mission/MissionMaster.h"
#include "master/mission/PatrolRewardMaster.h"
#include "master/mission/RankEventMaster.h"
#include "master/mission/RankRewardMaster.h"

// `And` and `AndNot` tighten the condition before them instead of starting a new one. The group
// rule of the missions, for example, takes rows whose `Group` is not 0 and whose `Category` is not
// "Quest": a "Daily" row of group 3 is covered, one of group 0 is not. A rule put between a
// condition and its `AndNot` would break this pairing.
void Tables::AddMissions() {
  // `MissionType` decides what `Param` to `Param3` mean, so their links, texts and ceilings are
  // chosen by it. A type that starts to use `Param` must also join the list before
  // `Unread({"Param"})`, or its value counts as unread. For "CharacterGrowLevelUp" `Param` is a
  // level: at 20, `TargetValue` counts heroes and is capped by `HeroMaster`; at 0 that cap does
  // not apply. `CheckTime` is a duration for "CreateTime" and a moment for other categories, hence
  // `Span` for the one and `Moment` for the rest.
  Add<&MissionMaster::MissionId>()
      .Where("Category", {"Quest"})
      .WithoutGap({}, "MissionId")
      .Where("Category", {"Quest"})
      .WithoutGap({}, "index")
      .Unless("Group", {"0"})         // those without a group stand by themselves
      .AndNot("Category", {"Quest"})  // which are one chain
      .WithoutGap({"Category", "Group"}, "index")
      .Where("Category", {"Period"})  // those of one event share a hundred of ids, and are issued together
      .Agree("MissionId", {"Start"}, 100)
      .Member<E_MissionCategory>({"Category"})
      .Filled({"Category", "MissionType", "TargetValue"})
      .Unless("Category", {"Tally"})
      .Filled({"Reward"})
      .Kind<E_Mission>("MissionType", {"battle/missions/"})
      .Unless("MissionType", {"UpgradeEquip", "UpgradeEquipTarget", "UseShopPayGacha", "GetEquip", "LookAt"})
      .Text("Mission*", {"MissionType"})
      .Where("MissionType", {"UpgradeEquip"})
      .Text("MissionUpgradeEquip*", {"Param"})
      .Where("MissionType", {"UpgradeEquipTarget"})
      .Text("MissionUpgradeEquipTarget*", {"Param"})
      .Where("MissionType", {"UseShopPayGacha"})
      .Text("MissionUseShopPayGacha*", {"Param"})
      .Where("MissionType", {"GetEquip"})
      .Text("MissionGetEquip*", {"Param"})
      .Where("MissionType", {"LookAt"})
      .Text("MissionLookAt*", {"Param"})
      .OptionalText("Mission*WithParam", {"MissionType"})
      .Where("MissionType", {"UseItem"})
      .HeldItem({"Param"})
      .Needed()
      .Where("MissionType", {"UseShopPayGacha"})
      .Row("ChestLevelMaster.GroupKey", {"Param"})
      .Needed()
      .Where("MissionType", {"PlayWorldType"})  // whose text speaks of the gate
      .OneOf({"4"}, {"Param"})
      .Where("MissionType", {"UpgradeLegend"})
      .OneOf({"5"}, {"Param"})
      .Where("MissionType", {"UpgradeMythic"})
      .OneOf({"6"}, {"Param"})
      .Where("MissionType", {"UpgradeAbyss"})
      .OneOf({"7"}, {"Param"})
      .Where("MissionType", {"ChallengeTowerClear"})
      .Row("ChallengeBattleMaster", {"Param"})
      .Needed()
      .Where("MissionType", {"WorldClear"})
      .Row("WorldMaster.World", {"TargetValue"})
      .Where("MissionType", {"WorldClear"})  // the stage with which the world is cleared
      .Filled({"Param"})
      .Where("MissionType", {"WorldClearCount"})
      .Filled({"Param2"})
      .Where("MissionType", {"WorldClearCount"})
      .Text("WorldDifficulty_*", {"Param3"})
      .Where("MissionType", {"WorldClearCount", "AscendTarget"})
      .Row("WorldMaster.World", {"Param"})
      .Needed()

      // A goal out of reach would hold up all quests behind it, and so would a fight that the player puts off.
      .Where("MissionType", {"PlayChallenge", "PlayDefence", "PlayDungeon", "PlayDungeonGroup", "PlayLeague",
                             "PlayNoDieBoss", "PlayRaid", "PlayWorldType", "RaidCreate", "RaidJoin"})
      .OneOf({"Daily", "Weekly", "Challenge", "Period", "CreateTime"}, {"Category"})
      .Where("MissionType", {"StageClearTarget", "StageClearTargetCount"})
      .AtMost(_worlds, {"TargetValue"}, 10)
      .Where("MissionType", {"WorldClear"})
      .AtMost({{"WorldMaster.Index", "WorldType", "Normal"}}, {"Param"}, 10)
      .Where("MissionType", {"WorldClearCount"})
      .AtMost({{"WorldMaster.Index", "WorldType", "Normal"}}, {"Param2"}, 10)
      .Where("MissionType", {"ChallengeTowerClear"})
      .AtMost({{"WorldMaster.Index", "WorldType", "Challenge"}}, {"TargetValue"})
      .Where("MissionType", {"FarmingDungeonClear"})
      .AtMost({{"WorldMaster.Index", "WorldType", "FarmingDungeon"}}, {"TargetValue"})
      .Where("MissionType", {"CharacterLevelUp"})
      .AtMost({{"GlobalConfigMaster.ValueInt", "Key", "MaxCharacterLevel"}}, {"Param"})
      .Where("MissionType", {"CharacterGrowLevelUp"})
      .AtMost({{"GlobalConfigMaster.ValueInt", "Key", "MaxGrowLevel"}}, {"Param"})
      .Where("MissionType", {"CharacterGrowLevelUp"})
      .AndNot("Param", {"0"})  // with a level, the target is a number of heroes
      .AtMost({{"HeroMaster.id"}}, {"TargetValue"}, 1)
      .Where("MissionType", {"UserLevel"})
      .AtMost(_accountLevels, {"TargetValue"})
      .Where("MissionType", {"PetUpgradeTarget"})
      .AtMost({{"GlobalConfigMaster.ValueInt", "Key", "MaxPetLevel"}}, {"TargetValue"})
      .Where("MissionType", {"LabAbility"})
      .AtMost({{"LabAbilityMaster.Level"}}, {"TargetValue"})
      .Where("MissionType", {"UpgradeAscendTarget"})
      .AtMost({{"AscendUpgradeMaster.MaxLevel"}}, {"TargetValue"})

      .Unless("MissionType",
              {"AscendTarget", "ChallengeTowerClear", "ChangeEquip", "CharacterGrowLevelUp", "CharacterLevelUp",
               "GetEquip", "LookAt", "Patrol", "PlayWorldType", "UpgradeAbyss", "UpgradeEquip", "UpgradeEquipTarget",
               "UpgradeLegend", "UpgradeMythic", "UseItem", "UseShopPayGacha", "WorldClear", "WorldClearCount"})
      .Unread({"Param"})
      .Unless("MissionType", {"WorldClearCount", "UseItem"})
      .Unread({"Param2"})
      .Unless("MissionType", {"WorldClearCount"})
      .And("Category", {"Daily", "Weekly", "Challenge", "Period", "CreateTime"})
      .Unread({"Param3"})
      .Moment({"Start", "End"})
      .Unless("Category", {"CreateTime"})
      .Moment({"CheckTime"})
      .Where("Category", {"Period"})
      .Filled({"Start", "End"})
      .Where("Category", {"CreateTime"})  // how long each player has
      .Filled({"CheckTime"})
      .Where("Category", {"CreateTime"})
      .Span({"CheckTime"})
      .Where("Category", {"Quest"})  // one that can't be done now would hold up all behind it
      .OneOf({"0"}, {"Start", "End", "CheckTime"})
      .Where("Category", {"Quest"})  // they are one chain
      .Unread({"Group"})
      .Unless("Category", {"CreateTime"})
      .AndNot("CheckTime", {"0"})
      .Text("MissionCheckTime*", {"MissionType"})
      .Row("RewardMaster.GroupKey", {"Reward"});

  // A pass item has to be obtainable: some reward of type "Item" must give it, unless a treasure
  // table already does, which is what `ButNamed` exempts. A filled pass item also calls for its
  // shop id, and `SoldBy` ties that shop row to the same item, so the first and second tracks
  // can't be swapped by mistake. `Param1` is a drop group for "BossDrop" and unread for other
  // types. A pass with `Start` filled and `End` 0 is accepted although the pair falls.
  Add<&EventPassMaster::Key>()
      .Row("EventPassRewardMaster.GroupKey", {"Key"})
      .Moment({"Start", "End"})
      .Text("EventPassName_*", {"Key"})
      .Text("EventPassDesc_*", {"Key"})
      .Text("EventPassInfo_*", {"Key"})
      .Member<E_EventPassType>({"EventType"})
      .Where("EventType", {"BossDrop"})
      .Row("DropMaster.GroupKey", {"Param1"})
      .Needed()
      .Where("EventType", {"Ascend", "BossDrop"})
      .Filled({"EventItemId"})
      .Unless("EventType", {"BossDrop"})
      .Unread({"Param1"})
      .HeldItem({"EventItemId", "PassItemId", "PassItemId2"})
      .ButNamed("PassItemId", {{"TreasureProbTableMaster.TargetId", "RewardType", "Item"}})
      .Row("RewardMaster.TargetId", {"PassItemId"})  // of the shop's row, or of a pack or mission
      .Having("ItemType", "Item")
      .ButNamed("PassItemId2", {{"TreasureProbTableMaster.TargetId", "RewardType", "Item"}})
      .Row("RewardMaster.TargetId", {"PassItemId2"})
      .Having("ItemType", "Item")
      .With("PassItemId", {"ShopId"})
      .With("PassItemId2", {"ShopId2"})
      .Where("End", {"0"})
      .MayFall({"Start"})
      .Row("ShopMaster", {"ShopId", "ShopId2"})
      .SoldBy("ShopId", "Item", "PassItemId")
      .SoldBy("ShopId2", "Item", "PassItemId2");

  // Here the closing `true` turns `ButNamed` round: the next rule covers just the steps of the
  // passes that match. So a pass whose `PassItemId2` is 0 leaves `RewardGold2` unread, and one
  // whose `PassItemId` is 0 may offer its first paid reward only as "Ads" or "Free". Within a pass
  // `NeedPoint` rises with `Index`: 10, 20, 30 fits, 10, 30, 20 does not. For "StageTarget" and
  // "UserLevel" the points are capped by the worlds or account levels, since a step beyond them
  // could not be reached.
  Add<&EventPassRewardMaster::id>()
      .WithoutGap({"GroupKey"}, "Index")
      .Rising("NeedPoint")
      .Filled({"RewardGoldType"})
      .Together("RewardGold2", "RewardGoldType2")
      .ButNamed("GroupKey", {{"EventPassMaster.Key", "PassItemId2", "0", true}})
      .Unread({"RewardGold2"})
      .ButNamed("GroupKey", {{"EventPassMaster.Key", "PassItemId", "0", true}})  // without one nobody could open it
      .OneOf({"Ads", "Free"}, {"RewardGoldType"})
      .ButNamed("GroupKey", {{"EventPassMaster.Key", "EventType", "StageTarget", true}})
      .AtMost(_worlds, {"NeedPoint"}, 10)
      .ButNamed("GroupKey", {{"EventPassMaster.Key", "EventType", "UserLevel", true}})
      .AtMost(_accountLevels, {"NeedPoint"})
      .Row("EventPassMaster", {"GroupKey"})
      .Needed()
      .Row("RewardMaster.GroupKey", {"Reward", "RewardGold", "RewardGold2"})
      .Member<E_EventPassRewardGoldType>({"RewardGoldType", "RewardGoldType2"});

  // `World` is matched with `WorldMaster.World`, not with that table's key. `Min` is required just
  // for the two kinds that grow by it; `ItemType` also decides what `ItemId` refers to.
  Add<&PatrolRewardMaster::id>()
      .Filled({"World", "Time"})
      .Row("WorldMaster.World", {"World"})
      .Where("ItemType", {"Coin", "AscendPoint"})  // they rise from row to row by this share
      .Filled({"Min"})
      .Reward("ItemType", "ItemId");

  // The icon goes by `Type` while the texts go by `Key`, so events of one type share a sprite but
  // each needs its own name and description.
  Add<&RankEventMaster::Key>()
      .Moment({"Start", "End", "CheckStart"})
      .Filled({"Start", "End", "CheckStart"})
      .Text("RankEventName_*", {"Key"})
      .Text("RankEventDesc_*", {"Key"})
      .Member<E_Ranking>({"Type"})
      .Sprite("RankEventIcon/*", {"Type"})
      .Row("RankRewardMaster.Key", {"RewardKey"})
      .Needed();

  // Within a `Key` the rank ranges must join up: after a row for ranks 1 to 3 the next one starts
  // at 4. A hole would leave the ranks in it without a reward row.
  Add<&RankRewardMaster::pid>()
      .Named({"Key"})
      .Need("Key", {"PVP"})
      .WithoutGap({"Key"}, "rank_min")
      .UpTo("rank_max")
      .Filled({"rank_type", "reward_id"})
      .Member<E_RankType>({"rank_type"})
      .Row("RewardMaster.GroupKey", {"reward_id"});
}
