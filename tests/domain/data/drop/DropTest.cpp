/*
 * Checks what drops pay out, first from drop groups and then from pick-ups on the battlefield.
 * Group drops choose among rows that share a stage, test each row's chance and set a count;
 * pick-ups depend on health, play time and what was dropped before. The random parts are either
 * counted over many draws or pinned by a rule, and the clock is the session's, which the fixture
 * therefore asks the player to create.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/session/PlaySession.h"
#include "master/define/E_BattleFieldDropType.h"
#include "master/item/BattleFieldDropMaster.h"
#include "master/item/DropMaster.h"
#include "master/item/RandomRuleMaster.h"
#include "master/item/TreasureGroupMaster.h"

namespace {
struct Drop : testing::Test {
  Player player{{.session = true}};

  Ref<DropMaster> AddItem(int32_t stage, int32_t item, int32_t chance) {
    auto row = AddRow<DropMaster>();
    row->GroupKey = 777, row->Stage = stage, row->DropProb = chance;
    // The same column holds an item's id or a treasure group's key, depending on DropType.
    row->DropType = "Item", row->TreasureGroupId = item;
    row->TreasureCountMin = 2, row->TreasureCountMax = 4;
    return row;
  }
  Ref<BattleFieldDropMaster> AddPickUp(const char* type, int32_t hpMin, int32_t hpMax) {
    auto row = AddRow<BattleFieldDropMaster>();
    row->Key = "Test", row->Type = type, row->Prob = 999;
    row->HpAreaMin = hpMin, row->HpAreaMax = hpMax;
    return row;
  }
};

TEST_F(Drop, RowsOfOneSlotExcludeEachOtherAndChancesCountWhereSwitchedOn) {
  AddItem(1, 1, 1000), AddItem(1, 2, 1000), AddItem(2, 3, 100), AddItem(3, 4, 0);
  // With the switch off, a row alone in its stage drops whatever its chance, unless that is 0.
  // With it on, 100 thousandths of 4000 draws give about 400.
  for (auto [isOn, rare] : {std::pair{0, 4000}, {1, 400}}) {
    SetConfig("DataDropBugFix", float(isOn));
    int32_t paid[5] = {};
    for (int i = 0; i < 4000; ++i) {
      for (auto& item : DataDrop(777).Drop().Items) ++paid[item->ItemId()];
    }
    EXPECT_EQ(paid[1] + paid[2], 4000);
    // The margin is more than six standard deviations, so a fair draw practically never fails
    // here.
    EXPECT_NEAR(paid[1], 2000, 200);
    EXPECT_NEAR(paid[3], rare, 100);
    EXPECT_EQ(paid[4], 0);
  }
}

TEST_F(Drop, TheRulePlacesTheCountBetweenItsBounds) {
  // Other rules are cleared away so that the one added here decides the count.
  RandomRuleMaster::GetDictionary().Clear();
  auto rule = AddRow<RandomRuleMaster>();
  rule->Key = "Drop", rule->Weight = 1;
  auto items = AddItem(1, 20, 1000), treasures = AddItem(2, TreasureGroupMaster::GetList()[0]->GroupKey, 1000);
  treasures->DropType = "Treasure";
  for (auto [value, count] : {std::pair{0, 2}, {250, 2}, {500, 3}, {5000, 4}}) {
    // Equal bounds leave nothing to chance. The value is a position in thousandths between 2 and
    // 4: 250 gives 2.5 and pays 2, 500 gives 3, and 5000 is held at 4.
    rule->Min = rule->Max = value;
    // Items come as one entry with the count as its value, treasures as that many entries.
    EXPECT_EQ(DataDrop::Drop(items).Items[0]->ItemValue(), count);
    EXPECT_EQ(DataDrop::Drop(treasures).Treasures.Count(), count);
  }
}

TEST_F(Drop, PickUpsMindHealthLimitsAndCooldowns) {
  AddPickUp("Heal", 0, 50)->LimitCount = 2;
  auto mana = AddPickUp("Mana", 51, 99);
  mana->StartDelay = 20, mana->Cooltime = 5;
  // The clock is set before the table is made, because the start delay counts from then: mana
  // opens at 120, not at 20.
  App::Session()->SetPlayTime(100);
  DataBattleFieldDrop table("Test");

  struct Row {
    float time, hpRate;
    int32_t item;
  };
  // The steps build on each other and must stay in order. Health is rounded to whole percent, so
  // 0.504 is 50 and heals, while 0.506 is 51 and gives mana. The third heal meets the limit of 2,
  // and mana taken at 120 returns at 125.
  for (auto row : {Row{100, 0.504f, 10001},
                   {100, 0, 10001},
                   {100, 0.1f, 0},
                   {119, 0.506f, 0},
                   {120, 0.506f, 10006},
                   {124, 0.9f, 0},
                   {125, 0.9f, 10006},
                   {200, 1, 0}}) {
    App::Session()->SetPlayTime(row.time);
    // The check asks only whether health is below full; it can pass when nothing is ready to drop.
    EXPECT_EQ(table.IsDropCheck(row.hpRate), row.hpRate < 1);
    auto chosen = table.Drop(row.hpRate);
    EXPECT_EQ(chosen ? DataBattleFieldDrop::ConvertItem(chosen)->ItemId() : 0, row.item) << row.time;
  }
  EXPECT_FALSE(table.IsDropCheck(std::nullopt) || table.Drop(std::nullopt));
  EXPECT_EQ(DataBattleFieldDrop::ConvertType(New<DataItem>(10007, 0)), E_BattleFieldDropType::Thunder);
}
}  // namespace
