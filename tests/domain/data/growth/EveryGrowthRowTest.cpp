/*
 * Builds the data object for each row of the growth, mission, pass and ranking tables and checks
 * that its texts, prices and rewards come out complete. The helpers with text run once per
 * language, after the language is set, because the texts depend on it. Curves and plain rewards
 * have no text to check and are tested once at the end. Upgrades are tried only at level 0 and at
 * their cap, where the next level or the price is most likely to be missing.
 */
#include <regex>

#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataAscendReward.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/data/mission/DataRankReward.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/shop/DataPay.h"
#include "master/define/E_Language.h"
#include "master/define/MissionEnums.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/UnionLevelTableMaster.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/mission/RankEventMaster.h"
#include "master/text/Localize.h"

namespace {

void ExpectFinishedText(const std::string& text) {
  // Catches placeholders that were never filled, such as {0}, failed arithmetic, and a bracketed
  // name of six or more characters, which is how a raw key looks. So [AscendHp] fails, while a
  // short [Boss] passes.
  static const std::regex fault(R"(\{\d|NaN|Infinity|\[[A-Za-z_0-9]{6,}\])");
  EXPECT_FALSE(text.empty());
  EXPECT_FALSE(std::regex_search(text, fault)) << text;
}

void ExpectAbilityUpgrade(const DataAbilityUpgrade& upgrade) {
  SCOPED_TRACE(Format("upgrade {0} at level {1}", upgrade.Id(), upgrade.Level()));
  ExpectFinishedText(upgrade.Name());
  ExpectFinishedText(upgrade.AbilityNextLevel()->DescResult());
  // A price of 0 has to mean the cap and nothing else, or a step would be free. At the cap the
  // next level must still have a description.
  EXPECT_EQ(upgrade.Price() > 0, !upgrade.IsMaxLevel());
  // INT32_MAX is the price an upgrade gives when its level table is missing.
  EXPECT_LT(upgrade.Price(), INT32_MAX);
}

void ExpectUpgradeRows() {
  for (auto& row : AscendStatusMaster::GetList()) {
    for (int32_t level : {0, row->MaxLevel}) ExpectAbilityUpgrade(*New<DataAscendStatus>(row, level, 0));
  }
  // Sums what all steps add, so the highest level tried is the one after the last step: a cap of
  // 10 and two steps of 5 make 20. The sum is also passed to the upgrade, whose own cap has to
  // rise with it.
  int32_t added = 0;
  for (auto& row : VarkelUpgradeLevelMaster::GetList()) added += row->AddMaxLevel;
  for (auto& row : VarkelUpgradeMaster::GetList()) {
    for (int32_t level : {0, row->MaxLevel + added}) ExpectAbilityUpgrade(*New<DataVarkelUpgrade>(row, level, added));
  }
  for (auto& row : AscendUpgradeMaster::GetList()) {
    for (int32_t level : {0, row->MaxLevel}) {
      auto upgrade = New<DataAscendUpgrade>(row, level);
      for (auto& text : {upgrade->Name(), upgrade->CurrentInfo(), upgrade->UpgradeInfo()}) ExpectFinishedText(text);
      // Holds at the cap as well, where there is nothing left to buy.
      EXPECT_FALSE(upgrade->PayInfo()->PayItems().empty()) << row->Type;
    }
  }
}

void ExpectGoalRows() {
  for (auto& row : MissionMaster::GetList()) {
    SCOPED_TRACE(Format("mission {0}", row->MissionId));
    auto mission = New<DataMission>(row);
    if (mission->Category() == E_MissionCategory::Tally) continue;  // shown nowhere
    ExpectFinishedText(mission->Desc());
    // The time text is asked for only where the mission is timed, as it may rightly be empty
    // elsewhere.
    if (mission->IsCheckTime()) ExpectFinishedText(mission->DescCheckTime());
    EXPECT_TRUE(mission->Reward());
  }
  for (auto& row : EventPassMaster::GetList()) {
    auto pass = New<DataEventPass>(row->Key);
    for (auto& text : {pass->Name(), pass->Tip(), pass->InfoDesc()}) ExpectFinishedText(text);
    for (auto& step : pass->RewardMasters()) ExpectFinishedText(pass->GetCurrentStatusText(0, step->NeedPoint));
  }
  for (auto& row : RankEventMaster::GetList()) {
    auto event = New<DataRankEvent>(row->Key);
    for (auto& text : {event->Name(), event->Tip()}) ExpectFinishedText(text);
    EXPECT_FALSE(event->RewardMasters().empty());
  }
}

}  // namespace

TEST(EveryGrowthRow, BuildsAtItsLowestAndHighestLevelInEveryLanguage) {
  Player player;
  for (auto language : {E_Language::Kor, E_Language::Jpn, E_Language::Chn, E_Language::Eng}) {
    SCOPED_TRACE(ToText(language));
    // The language is set globally, so after the loop the last one, Eng, stays in force.
    Localize::SetLanguage(language);
    ExpectUpgradeRows();
    ExpectGoalRows();
  }

  for (auto& row : UnionLevelTableMaster::GetList()) {
    auto table = New<DataUnionLevelTable>(row, 0);
    // With no digits cut, a curve has to meet both ends exactly; rounding in the power would show
    // here.
    EXPECT_EQ(table->GetLevel(1), row->Min) << row->Key;
    EXPECT_EQ(table->GetLevel(row->MaxLevel), row->Max) << row->Key;
  }
  for (auto& row : AscendRewardMaster::GetList()) {
    auto reward = New<DataAscendReward>(row);
    for (auto& group : reward->RewardGroups()) EXPECT_FALSE(group->Rewards().empty()) << row->Stage;
  }
  for (auto& row : RankRewardMaster::GetList()) {
    EXPECT_FALSE(New<DataRankReward>(row)->Rewards()->Rewards().empty()) << row->pid;
  }
}
