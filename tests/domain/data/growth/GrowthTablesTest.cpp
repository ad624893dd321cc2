/*
 * Pins down how level tables are read, cached and turned into upgrade prices. Curve tables compute
 * a value from a few parameters, while grouped tables look up one line per level, and the two
 * answer a missing table or level differently. Prices of the ability upgrades are then built on
 * the curves, with a cut to a floor and a stop at the cap. The last test guards the real price
 * tables, whose totals are what resets pay back.
 */
#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/growth/LevelRefund.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "master/define/E_UnionTable.h"
#include "master/define/EquipEnums.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/growth/UnionLevelTableMaster.h"

namespace {

/// A straight line: level n is worth `first + (n - 1) * step`.
void UseStraightTable(const std::string& key, int32_t first, int32_t step) {
  // The key must already have a row. Two levels are enough, as the curve goes on past its last
  // one. The cache is cleared after the change, or a table built from the old numbers could still
  // be returned.
  auto row = UnionLevelTableMaster::Get(key);
  row->MaxLevel = 2, row->Min = first, row->Max = first + step, row->PowRate = 1;
  App::LevelTable()->Clear();
}

}  // namespace

TEST(LevelTables, CurvesRiseBeyondTheirLastLevelAndAreCutTowardsZero) {
  Player player;
  ReplaceRows<UnionLevelTableMaster>(&UnionLevelTableMaster::Key, R"([
      {"Key": "Line", "MaxLevel": 10, "Min": 100, "Max": 1000, "PowRate": 1},
      {"Key": "Plus", "MaxLevel": 2, "Min": 12345, "Max": 12345, "PowRate": 1},
      {"Key": "Minus", "MaxLevel": 2, "Min": -12345, "Max": -12345, "PowRate": 1},
      {"Key": "Huge", "MaxLevel": 2, "Min": 2000000000, "Max": 2000000000, "PowRate": 1}])");
  struct Case {
    const char* key;
    int32_t zeros, level, value;
  };
  // Level 0 reads as level 1, and level 11 adds another step of 100. The zero count blanks the
  // last digits towards zero: -12345 becomes -12300, where rounding down would give -12400.
  for (auto [key, zeros, level, value] : {Case{"Line", 0, 0, 100},
                                          {"Line", 0, 10, 1000},
                                          {"Line", 0, 11, 1100},
                                          {"Plus", 2, 1, 12300},
                                          {"Minus", 2, 1, -12300},
                                          {"Missing", 0, 5, 0}}) {
    EXPECT_EQ(New<DataUnionLevelTable>(key, zeros)->GetLevel(level), value) << key << " at " << level;
  }
  EXPECT_FALSE(New<DataUnionLevelTable>("Missing", 0)->IsValid());
  // The 3 passed here wins over the table's own zero count of 1: a level is worth 12000, not
  // 12340, and the list holds running totals.
  EXPECT_THAT(New<DataUnionLevelTable>("Plus", 1)->GetTotalTable(2, 3), testing::ElementsAre(12000, 24000));
  // The true total of 6,000,000,000 doesn't fit, so the sum stops at the largest int32_t instead
  // of wrapping round.
  EXPECT_EQ(New<DataUnionLevelTable>("Huge", 0)->Sum(3), INT32_MAX);
}

TEST(LevelTables, GroupsAnswerAMissingLevelWithTheirHighest) {
  Player player;
  ReplaceRows<SimpleLevelTableMaster>(&SimpleLevelTableMaster::id, R"([
      {"id": 1, "GroupKey": 7, "Level": 5, "Value": 49},
      {"id": 2, "GroupKey": 7, "Level": 1, "Value": 10, "Custom1": 1},
      {"id": 3, "GroupKey": 7, "Level": 5, "Value": 50, "Custom1": 5},
      {"id": 4, "GroupKey": 7, "Level": 2, "Value": 20, "Custom1": 2}])");
  auto table = New<DataUnionLevelTable>(7, 0);
  // Level 3 has no line and takes 50 from the highest level, so the totals are 10, 10 + 20 and 30
  // + 50.
  EXPECT_THAT(table->GetTotalTable(3), testing::ElementsAre(10, 30, 80));
  // Of two lines for the same level, an exact lookup takes the first, while the fallback for
  // missing levels takes the 50 of the other one.
  EXPECT_EQ(table->GetLevel(5), 49);
  EXPECT_EQ(table->CustomAt(2), 2);
  EXPECT_EQ(table->Sum(7), 10 + 20 + 50 + 50 + 49 + 50 + 50);
  EXPECT_EQ(table->Sum(INT32_MAX), INT32_MAX) << "a level that another player's record may name";

  auto empty = New<DataUnionLevelTable>(8, 0);
  // As a price this can't be paid, unlike the 0 that a missing curve gives.
  EXPECT_EQ(empty->GetLevel(1), INT32_MAX);
  EXPECT_EQ(empty->CustomAt(1), 0);
  EXPECT_EQ(empty->Sum(1), 0) << "is paid back";
}

TEST(LevelTables, TheCacheKeepsTheZeroCountOfTheFirstRequest) {
  Player player;
  UseStraightTable("EquipWeapon", 1234, 0);
  // GetEquip cuts one digit and comes first, so the later request for no cut receives the same
  // table and still reads 1230. After a clear, the first request decides anew.
  auto table = App::LevelTable()->GetEquip(E_EquipType::Weapon);
  EXPECT_EQ(App::LevelTable()->Get("EquipWeapon", 0), table);
  EXPECT_EQ(table->GetLevel(1), 1230);

  App::LevelTable()->Clear();
  EXPECT_EQ(App::LevelTable()->Get(E_UnionTable::EquipWeapon, 0)->GetLevel(1), 1234);
}

TEST(AbilityUpgrades, PricesAreCutToTheFloorButNeverToNothing) {
  Player player;
  auto row = AscendStatusMaster::GetList().First();
  struct Case {
    int32_t value, floor, price;
  };
  // A floor of 5 takes 1234 down to a multiple of 5. The 3 would become 0 and is kept as it is,
  // and a floor of 0 cuts nothing.
  for (auto [value, floor, price] : {Case{1234, 5, 1230}, {3, 5, 3}, {1234, 0, 1234}}) {
    UseStraightTable(row->LevelTable, value, 0);
    UseStraightTable("VarkelUpgradePrice", value, 0);
    SetConfig("AscendStatusFloor", floor);
    SetConfig("VarkelUpgradeFloor", floor);
    EXPECT_EQ(New<DataAscendStatus>(row, 0, 0)->Price(), price);
    EXPECT_EQ(DataVarkelUpgrade::GetPrice(1), price);
  }
  // The curve itself would answer 0 here, which would make the step free.
  row->LevelTable = "Gone";
  EXPECT_EQ(New<DataAscendStatus>(row, 0, 0)->Price(), INT32_MAX);
}

TEST(AbilityUpgrades, AStepIsPricedFromTheNextTableLevelAndEndsAtTheCap) {
  Player player;
  auto row = AscendStatusMaster::GetList().First();
  row->MaxLevel = 100;
  UseStraightTable(row->LevelTable, 0, 10);  // reaching level n costs 10 n
  struct Case {
    int32_t level, step, price, nextLevel;
  };
  // From level 0 three steps cost 10 + 20 + 30 = 60. From 98 only two of the ten steps fit under
  // the cap, 990 + 1000 = 1990, and at the cap nothing is charged.
  for (auto [level, step, price, nextLevel] : {Case{0, 3, 60, 3}, {98, 10, 1990, 100}, {100, 1, 0, 100}}) {
    auto status = New<DataAscendStatus>(row, level, 0);
    status->UpdateLevel(level, step);
    EXPECT_EQ(status->Price(), price);
    EXPECT_EQ(status->AbilityNextLevel()->Level(), nextLevel);
  }
}

TEST(AscendUpgrades, ValuesReadAsPercentOrAsLevels) {
  Player player;
  ReplaceRows<AscendUpgradeMaster>(&AscendUpgradeMaster::id, R"([
      {"id": 1, "Type": "Hp", "Param1": 50, "MaxLevel": 30},
      {"id": 2, "Type": "MaxLevelEquip", "Param1": 3, "MaxLevel": 30}])");
  // Param1 is thousandths per level: 29 levels make 1450, shown as 145%, and the next one 150%. At
  // the cap no further value may be shown. Level caps count whole levels instead, so 2 * 3 reads
  // as +6.
  auto health = New<DataAscendUpgrade>(AscendUpgradeMaster::Get(1), 29);
  EXPECT_EQ(health->GetUpString(false), "5%");
  EXPECT_THAT(health->UpgradeInfo(), testing::AllOf(testing::HasSubstr("145%"), testing::HasSubstr("150%")));
  health->UpdateLevel(30);
  EXPECT_EQ(health->SkillValue(), 1500);
  EXPECT_THAT(health->UpgradeInfo(), testing::Not(testing::HasSubstr("155%")));
  EXPECT_EQ(New<DataAscendUpgrade>(AscendUpgradeMaster::Get(2), 2)->GetUpString(true), "+6");
}

/// Resets pay these back by the table. Whoever lowers one takes away from those who have paid more: records have to
/// tell what was paid before, as those of the ascension's stats do.
TEST(LevelTables, PricesThatResetsPayBackDoNotFall) {
  Player player;
  struct Case {
    int32_t group, first, last;
    int64_t paid;
  };
  for (auto [group, first, last, paid] : {Case{1000, 1, 10, 87},
                                          {1000, 1, 60, 4814},
                                          {2001, 2, 10, 65},
                                          {2001, 2, 70, 6744},
                                          {2004, 2, 10, 264},
                                          {2004, 2, 70, 26984},
                                          {3001, 1, 10, 179},
                                          {3001, 1, 2000, 71605985},
                                          {3010, 1, 10, 219},
                                          {3010, 1, 2000, 71613985}}) {
    // Refunds of the same item are merged, so the first entry holds the whole sum. Only totals up
    // to these levels are compared, and higher ones are allowed.
    const auto refund = ProjectUtil::Summed(RefundOfLevels(DataPayGroup(group), first, last));
    EXPECT_GE(refund.First()->ItemValue(), paid) << "group " << group << " up to level " << last;
  }
  // Sum(39) is what it takes to bring a rune from level 1 to 40.
  for (auto [grade, paid] : {std::pair{1, 3900}, {4, 15600}})
    EXPECT_GE(App::LevelTable()->Get(1000 + grade)->Sum(39), paid) << "runes of grade " << grade;
  int64_t training = 0;
  // Adds the prices one by one because each is cut to the floor by itself; cutting the total could
  // give a different sum.
  for (int32_t level = 1; level <= 200; ++level) training += DataVarkelUpgrade::GetPrice(level);
  EXPECT_GE(training, 469160);
}
