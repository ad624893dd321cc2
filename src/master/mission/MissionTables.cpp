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

void Tables::AddMissions() {
  Add<&MissionMaster::MissionId>()
      .Where("Category", {"Quest"})
      .WithoutGap({}, "MissionId")
      .WithoutGap({"Category", "Group"}, "index")
      .Member<E_MissionCategory>({"Category"})
      .Filled({"Category", "MissionType", "TargetValue", "Reward"})
      .Kind<E_Mission>("MissionType", {"battle/missions/"})
      .Unless("MissionType", {"UpgradeEquip", "UpgradeEquipTarget", "UseShopPayGacha", "GetEquip"})
      .Text("Mission*", {"MissionType"})
      .Where("MissionType", {"UpgradeEquip"})
      .Text("MissionUpgradeEquip*", {"Param"})
      .Where("MissionType", {"UpgradeEquipTarget"})
      .Text("MissionUpgradeEquipTarget*", {"Param"})
      .Where("MissionType", {"UseShopPayGacha"})
      .Text("MissionUseShopPayGacha*", {"Param"})
      .Where("MissionType", {"GetEquip"})
      .Text("MissionGetEquip*", {"Param"})
      .OptionalText("Mission*WithParam", {"MissionType"})
      .Where("MissionType", {"UseItem"})
      .HeldItem({"Param"})
      .Needed()
      .Where("MissionType", {"UseShopPayGacha"})
      .Row("ChestLevelMaster.GroupKey", {"Param"})
      .Needed()
      .Where("MissionType", {"PlayWorldType"})
      .Member<E_WorldType>({"Param"})
      .Where("MissionType", {"ChallengeTowerClear"})
      .Row("ChallengeBattleMaster", {"Param"})
      .Needed()
      .Where("MissionType", {"WorldClear"})
      .Row("WorldMaster.World", {"TargetValue"})
      .Where("MissionType", {"WorldClearCount", "AscendTarget"})
      .Row("WorldMaster.World", {"Param"})
      .Needed()
      .Unless("MissionType",
              {"AscendTarget", "ChallengeTowerClear", "ChangeEquip", "CharacterGrowLevelUp", "CharacterLevelUp",
               "GetEquip", "Patrol", "PlayWorldType", "UpgradeAbyss", "UpgradeEquip", "UpgradeEquipTarget",
               "UpgradeLegend", "UpgradeMythic", "UseItem", "UseShopPayGacha", "WorldClear", "WorldClearCount"})
      .Unread({"Param"})
      .Unless("MissionType", {"WorldClearCount", "UseItem"})
      .Unread({"Param2"})
      .Unless("MissionType", {"WorldClearCount"})
      .And("Category", {"Daily", "Weekly", "Challenge", "Period", "CreateTime"})
      .Unread({"Param3"})
      .Where("Category", {"CreateTime"})  // these last as long for each player
      .MayFall({"Start"})
      .Row("RewardMaster.GroupKey", {"Reward"});

  Add<&EventPassMaster::Key>()
      .Text("EventPassName_*", {"Key"})
      .Text("EventPassDesc_*", {"Key"})
      .Text("EventPassInfo_*", {"Key"})
      .Member<E_EventPassType>({"EventType"})
      .Where("EventType", {"BossDrop"})
      .Row("DropMaster.GroupKey", {"Param1"})
      .Unless("EventType", {"BossDrop"})
      .Unread({"Param1"})
      .HeldItem({"EventItemId", "PassItemId", "PassItemId2"})
      .With("PassItemId", {"ShopId"})
      .With("PassItemId2", {"ShopId2"})
      .Where("End", {"0"})
      .MayFall({"Start"})
      .Row("ShopMaster", {"ShopId", "ShopId2"});

  Add<&EventPassRewardMaster::id>()
      .WithoutGap({"GroupKey"}, "Index")
      .Filled({"RewardGoldType", "RewardGoldType2"})
      .Row("EventPassMaster", {"GroupKey"})
      .Needed()
      .Row("RewardMaster.GroupKey", {"Reward", "RewardGold", "RewardGold2"})
      .Member<E_EventPassRewardGoldType>({"RewardGoldType", "RewardGoldType2"});

  Add<&PatrolRewardMaster::id>()
      .Filled({"World", "Time"})
      .Row("WorldMaster.World", {"World"})
      .Reward("ItemType", "ItemId");

  Add<&RankEventMaster::Key>()
      .Text("RankEventName_*", {"Key"})
      .Text("RankEventDesc_*", {"Key"})
      .Member<E_Ranking>({"Type"})
      .Sprite("RankEventIcon/*", {"Type"})
      .Row("RankRewardMaster.Key", {"RewardKey"})
      .Needed();

  Add<&RankRewardMaster::pid>()
      .Named({"Key"})
      .Need("Key", {"PVP"})
      .Filled({"rank_type", "reward_id"})
      .Member<E_RankType>({"rank_type"})
      .Row("RewardMaster.GroupKey", {"reward_id"});
}
