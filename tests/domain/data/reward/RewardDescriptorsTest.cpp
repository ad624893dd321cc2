/*
 * Checks how rewards, gifts, chests and patrols turn table rows or JSON into items that can be
 * shown and granted. Some tests walk the tables as loaded; others put a few rows in their place
 * with ReplaceRows to check a rule with known numbers. Random contents hang on a seed, so the same
 * seed has to give the same reward each time. The language is shared state, which the first test
 * saves and sets back.
 */
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <set>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataLevelReward.h"
#include "domain/data/reward/DataPatrolReward.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "framework/util/SeedRandom.h"
#include "master/define/E_Language.h"
#include "master/define/ItemEnums.h"
#include "master/growth/LevelRewardMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/ChestLevelMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/ItemMaster.h"
#include "master/item/RewardMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"
#include "master/mission/PatrolRewardMaster.h"
#include "master/text/Localize.h"

namespace {
void ExpectFinishedText(const std::string& text, int32_t id) {
  EXPECT_TRUE(!text.empty() && !text.starts_with('[') && !text.contains('{')) << id << ": " << text;
}

void ExpectShowable(const List<Ref<DataRewardItem>>& rewards, int32_t id) {
  EXPECT_FALSE(rewards.empty()) << id;
  for (auto& reward : rewards) {
    reward->OpenChest();
    EXPECT_FALSE(reward->IsClosedChest()) << id;
    EXPECT_GT(reward->ItemValue(), 0) << id;
    if (!reward->TreasureData() && !reward->IsItemForIcon()) continue;
    ExpectFinishedText(reward->Name(), id);
    ExpectFinishedText(reward->Desc(), id);
  }
}
}  // namespace

TEST(RewardDescriptors, EveryRowCanBeShownInEveryLanguage) {
  Player player;
  // From here on a log entry of Warning or worse fails the test, so a row that leads to a
  // complaint is found even if its texts look right.
  LogListener silence([](LogLevel level, std::string_view text) { EXPECT_LT(level, LogLevel::Warning) << text; });
  E_Language before = Localize::Language();
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    SCOPED_TRACE(ToText(language));
    Localize::SetLanguage(language);
    for (auto& row : ItemMaster::GetList())
      ExpectShowable({New<DataRewardItem>(E_ItemType::Item, row->id, 1)}, row->id);
    for (auto& row : RewardMaster::GetList())
      ExpectShowable(New<DataRewardGroup>(row->GroupKey)->Rewards(), row->GroupKey);
    for (auto& row : LevelRewardMaster::GetList()) {
      ExpectShowable(New<DataLevelReward>(row->GroupKey)->Get(row->Level), row->Level);
    }
    for (auto& row : PatrolRewardMaster::GetList()) {
      // Index counts tens of stages, so Index * 10 is the last stage of its ten. Twice the row's
      // Time is long enough for its reward to fall due.
      ExpectShowable(New<DataPatrolReward>(row->World, row->Index * 10)->GetReward(row->Time * 2, 1), row->id);
    }
    for (auto& row : TreasureGroupMaster::GetList()) {
      ExpectShowable({New<DataRewardItem>(row->GroupKey, E_ItemType::Treasure, 1)}, row->GroupKey);
      EXPECT_NE(New<DataTreasure>(row->GroupKey)->Icon(), "") << row->GroupKey;
    }
    EXPECT_NE(New<DataTreasure>(987'654)->Icon(), "") << "a chest in the bag whose kind has gone from the tables";
    for (auto& row : ChestLevelMaster::GetList()) {
      // Exp is the total at which a level ends, so one point less still lies within the row's own
      // level.
      auto chest = New<DataChestLevel>(row->GroupKey, row->Exp - 1);
      EXPECT_EQ(chest->Level(), row->Level) << row->GroupKey;
      EXPECT_TRUE(chest->ExpRate() >= 0 && chest->ExpRate() <= 1) << row->GroupKey;
      ExpectFinishedText(chest->Name(), row->GroupKey);
      ExpectFinishedText(chest->Tip(), row->GroupKey);
    }
  }
  Localize::SetLanguage(before);
}

TEST(RewardDescriptors, EachStageRaisesThePayOfPatrolsAlsoOnHard) {
  Player player;
  std::map<E_ItemType, int64_t> before;
  for (int32_t stage = 41, last = 100, onHard = 30; stage <= last + onHard; ++stage) {
    // Stage 41 is stage 1 of world 5, and stage 100 is stage 10 of world 10. Beyond that the world
    // stays 10 and the number within it runs on, so 130 becomes stage 40.
    const int32_t world = std::min((stage - 1) / 10 + 1, 10);
    for (auto& item : New<DataPatrolReward>(world, stage - 10 * (world - 1))->GetReward(1440, 1)) {
      if (item->ItemType() != E_ItemType::Coin && item->ItemType() != E_ItemType::AscendPoint) continue;
      EXPECT_GT(item->ItemValue(), before[item->ItemType()]) << stage;
      before[item->ItemType()] = item->ItemValue();
    }
  }
  EXPECT_EQ(before.size(), 2);
}

TEST(RewardDescriptors, ADayOfPatrolBringsUpToTheMostCoinsAlsoOnHard) {
  Player player;
  for (int32_t index : {1, 10, 40}) {
    std::set<int64_t> days;
    for (int32_t seed = 0; seed < 50; ++seed) {
      for (auto& item : New<DataPatrolReward>(10, index)->GetReward(1440, seed)) {
        if (item->ItemType() == E_ItemType::Coin) days.insert(item->ItemValue());
      }
    }
    EXPECT_GT(double(*days.rbegin()), 1.15 * double(*days.begin())) << index;  // the row says 1.2
  }
}

/// The chance that a chest brings at least each grade, from the second on.
std::array<double, 3> ChancesOfGrades(int32_t chest) {
  std::array<double, 3> chances{};
  double all = 0;
  // Each part of the chest takes its Weight in the whole and shares it out by Prob, scaled by the
  // part's own sum. With weights 1 and 3, the first part all of grade 1 and the second half of
  // grade 3, the chance of at least grade 2 is 3 * 0.5 / 4 = 0.375, and so is that of grade 3.
  for (auto& part : TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(chest)) {
    const auto contents = TreasureProbTableMaster::By<&TreasureProbTableMaster::GroupKey>(part->TreasureProbKey);
    double sum = 0;
    for (auto& content : contents) sum += content->Prob;
    for (auto& content : contents) {
      const bool isGear = content->RewardType == "Equip";
      const int32_t grade = isGear ? EquipMaster::Get(content->TargetId)->Grade
                                   : MainSkillMaster::By<&MainSkillMaster::Key>(content->TargetId).First()->Grade;
      // Content of grade 4 adds to the chances for 2, 3 and 4. The array has room for just these,
      // so a higher grade would need a longer one.
      for (int32_t least = 2; least <= grade; ++least) chances[least - 2] += part->Weight * content->Prob / sum;
    }
    all += part->Weight;
  }
  for (double& chance : chances) chance /= all;
  return chances;
}

TEST(RewardDescriptors, AChestOfAHigherLevelBringsEachGradeAtLeastAsOften) {
  Player player;
  std::map<int32_t, std::array<double, 3>> before;
  for (auto& row : ChestLevelMaster::GetList()) {
    const auto chances = ChancesOfGrades(row->TreasureGroupId);
    for (size_t i = 0; i < chances.size(); ++i) {
      // The first level is compared with zeros, and 1e-9 allows for rounding in the sums. The
      // levels of a group have to stand in rising order in the table.
      EXPECT_GE(chances[i], before[row->GroupKey][i] - 1e-9)
          << "grade " << i + 2 << " of chest " << row->GroupKey << " at level " << row->Level;
    }
    before[row->GroupKey] = chances;
  }
  EXPECT_FALSE(before.empty());
}

/// Quests have dressed every hero in it by the end of the first world, and premium chests cost far less than a ticket
/// and hold little else than the grade below.
TEST(RewardDescriptors, ATicketOfOnesChoiceOffersTheBestGradeOfChests) {
  Player player;
  int32_t best = 0;
  for (auto& row : TreasureGroupMaster::GetList()) best = std::max(best, row->GuideGrade);
  for (auto kind : {E_ItemParamType::SelectEquip, E_ItemParamType::SelectSkill}) {
    const auto tickets = ItemMaster::By<&ItemMaster::ParamInt>(int32_t(kind));
    ASSERT_FALSE(tickets.empty());
    for (auto& ticket : tickets) EXPECT_EQ(ticket->Grade, best) << ticket->id;
  }
}

TEST(RewardDescriptors, NothingIsGivenThatNoWindowTakes) {
  Player player;
  const std::set<int32_t> useless{14, 1003, 1004};  // for the offers of a revival and of two buffs, which nobody makes
  for (auto& row : RewardMaster::GetList()) {
    EXPECT_FALSE(row->ItemType == "Item" && useless.contains(row->TargetId)) << row->GroupKey;
  }
}

TEST(RewardDescriptors, ChestsStayClosedUntilTheirGrantAndShowAsOneCellForEachKind) {
  Player player;
  // Chests are split into single rewards while the 20 gems stay one, which makes 3 + 1 + 1 + 2 =
  // 7. For display the two rows of kind 2 join into one cell of 5, and the gems come first.
  ReplaceRows<RewardMaster>(R"([{"GroupKey": 1, "ItemType": "Treasure", "TargetId": 2, "Count": 3},
      {"GroupKey": 1, "ItemType": "Gem", "Count": 20}, {"GroupKey": 1, "ItemType": "Treasure", "TargetId": 1, "Count": 1},
      {"GroupKey": 1, "ItemType": "Treasure", "TargetId": 2, "Count": 2}])");
  auto group = New<DataRewardGroup>(1);
  ASSERT_EQ(group->Rewards().Count(), 7);
  New<RewardUseCase>(player.User(), player.Hero())->Apply(group->Rewards()[0]);
  EXPECT_FALSE(group->Rewards()[0]->IsClosedChest());
  EXPECT_TRUE(group->Rewards()[1]->IsClosedChest());

  std::vector<std::pair<int32_t, int64_t>> cells;
  for (auto& cell : group->RewardsForDisplay()) {
    cells.emplace_back(cell->IsShowTreasure() ? cell->TreasureData()->TreasureId : 0, cell->ItemValue());
  }
  EXPECT_EQ(cells, (decltype(cells){{0, 20}, {2, 5}, {1, 1}}));

  // Two chests of one group differ in seed, yet a second group made from seed 7 has the same last
  // chest: what is shown is what is given.
  auto shown = New<DataRewardGroup>(1, New<SeedRandom>(7)), given = New<DataRewardGroup>(1, New<SeedRandom>(7));
  EXPECT_NE(shown->Rewards()[0]->Seed(), shown->Rewards()[1]->Seed());
  EXPECT_EQ(Json::Write(*shown->Rewards()[6]->TreasureData()), Json::Write(*given->Rewards()[6]->TreasureData()));
}

TEST(RewardDescriptors, StageCoinsCountAsMuchOutsideABattleAndNeverOverflow) {
  for (bool hasBattle : {false, true}) {
    Player player{{.session = hasBattle}};
    // The count is near the 32-bit limit, so a factor of 2 already goes past it. The product is
    // formed in 64 bits and then cut to whole tens.
    auto row = Json::Read<Ref<RewardMaster>>(R"({"ItemType": "CoinStage", "Count": 2000000001})");
    EXPECT_EQ(New<DataRewardItem>(row)->ItemValue(), DataWorld::GetBaseCoin(1, 1) * int64_t(row->Count) / 10 * 10);
  }
}

TEST(RewardDescriptors, AGiftBringsAsManyChestsAndPiecesAsItSays) {
  Player player;
  auto gift = New<DataRewardGroup>(Json::Read<List<Ref<CustomItem>>>(
      R"([{"ItemType": "Treasure", "ItemId": 1, "Count": 5}, {"ItemType": "Equip", "ItemId": 11101, "Count": 2},
          {"ItemType": "Item", "ItemId": 20, "Count": 3}])"));
  EXPECT_EQ(gift->Rewards().Count(), 5 + 2 + 1);
  EXPECT_EQ(gift->Rewards().Last()->ItemValue(), 3);
}

TEST(RewardDescriptors, AGiftDropsEntriesWithoutAnIdUnlessTheyAreCurrencies) {
  Player player;
  // The piece without an id is dropped, while the gems need none and turn into item 2. Skill 101
  // has an id and stays, even though its name comes out as Unknown.
  auto gift = New<DataRewardGroup>(Json::Read<List<Ref<CustomItem>>>(
      R"([{"ItemType": "Equip", "Count": 1}, {"ItemType": "Gem", "Count": 5}, {"ItemType": "Skill", "ItemId": 101}])"));
  ASSERT_EQ(gift->Rewards().Count(), 2);
  EXPECT_EQ(gift->Rewards()[0]->ConvertDataItem()->ItemId(), 2);
  EXPECT_EQ(gift->Rewards()[1]->Name(), "Unknown");
}

TEST(RewardDescriptors, APatrolPaysLikeTheLatestStageWithRowsAndTheSameForOneStamp) {
  Player player;
  ReplaceRows<PatrolRewardMaster>(R"([
      {"World": 1, "Index": 1, "ItemType": "UserExp", "ItemId": 9, "Min": 57, "Max": 57, "Time": 300},
      {"World": 2, "Index": 1, "ItemType": "Item", "ItemId": 20, "Min": 2, "Max": 4, "Time": 60},
      {"World": 2, "Index": 3, "ItemType": "Item", "ItemId": 30, "Min": 1, "Max": 1, "Time": 301},
      {"World": 2, "Index": 3, "ItemType": "Treasure", "ItemId": 1, "Min": 1, "Max": 1, "Time": 100}])");
  // Index 1 covers stages 1 to 10. A ten without rows goes back to the latest one before it, also
  // across worlds: 2-20 uses index 1 of world 2, and 2-0 the row of world 1.
  for (auto [world, stage, itemId] :
       {std::tuple{1, 50, 9}, {2, 0, 9}, {2, 10, 20}, {2, 20, 20}, {2, 21, 30}, {3, 1, 30}}) {
    EXPECT_EQ(New<DataPatrolReward>(world, stage)->Masters()[0]->ItemId, itemId) << world << "-" << stage;
  }
  // Stage 0 of world 1 has no earlier row to go back to and pays nothing. The 57 is cut to 50. In
  // 300 minutes the chest with Time 100 comes three times, the item with Time 301 not at all.
  EXPECT_TRUE(New<DataPatrolReward>(1, 0)->GetReward(300, 1).empty());
  EXPECT_EQ(New<DataPatrolReward>(1, 1)->GetReward(300, 1)[0]->ItemValue(), 50);
  EXPECT_EQ(New<DataPatrolReward>(3, 1)->GetReward(300, 1).Count(), 3);

  std::set<int64_t> counts;
  // Five lots of 2 to 4 span 10 to 20, and the upper end is left out of the draw. The stamp acts
  // as the seed, so asking again with the same stamp gives the same count.
  auto patrol = New<DataPatrolReward>(2, 1);
  for (int64_t stamp = 1'800'000'000'000; stamp < 1'800'000'000'300; ++stamp) {
    int64_t count = patrol->GetReward(300, stamp)[0]->ItemValue();
    EXPECT_EQ(patrol->GetReward(300, stamp)[0]->ItemValue(), count);
    counts.insert(count);
  }
  EXPECT_EQ(std::pair(*counts.begin(), *counts.rbegin()), (std::pair<int64_t, int64_t>(10, 19)));
}

TEST(RewardDescriptors, AChestsLastLevelBeginsWhereTheOneBeforeEnds) {
  Player player;
  ReplaceRows<ChestLevelMaster>(R"([{"GroupKey": 1, "Level": 3, "Exp": 600, "TreasureGroupId": 13},
      {"GroupKey": 1, "Level": 1, "Exp": 100, "TreasureGroupId": 11},
      {"GroupKey": 1, "Level": 2, "Exp": 300, "TreasureGroupId": 12}, {"GroupKey": 2, "Level": 1, "Exp": 5}])");
  auto chest = New<DataChestLevel>(1, 0);
  // The rows stand out of order, so levels go by Level, not by position. Exp is a running total:
  // 150 lies 50 past the 100 of level 1, and level 2 needs 300 - 100 = 200. The last level begins
  // at 300 and needs nothing more, whatever its own Exp says.
  for (auto [exp, level, have, need] :
       {std::tuple{0, 1, 0, 100}, {150, 2, 50, 200}, {300, 3, 0, 0}, {10000, 3, 0, 0}}) {
    chest->UpdateExp(exp);
    EXPECT_EQ(std::tuple(chest->Level(), chest->CurrentExp(), chest->NeedExp(), chest->TreasureGroupId()),
              std::tuple(level, have, need, 10 + level));
  }
  // A level without a row falls back to the chest of level 1, and a group without rows isn't
  // valid.
  EXPECT_EQ(chest->GetChestIdByLevel(9), 11);
  EXPECT_EQ(New<DataChestLevel>(2, 50)->Level(), 1);
  EXPECT_FALSE(New<DataChestLevel>(3, 50)->IsValid());
}
