/*
 * Pins down how a seed turns into equipment abilities and treasures. The fixture adds a small
 * ability table to a Player, and two tests then run a second random generator beside the one under
 * test, step by step, so that the number and order of the draws are checked along with the
 * results. The other two look at the outcome alone: which abilities may stand together, and what
 * is left when a table has no more to give.
 */
#include <gtest/gtest.h>

#include <set>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/data/DataError.h"
#include "framework/util/SeedRandom.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/ability/EquipSkillTreeMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/RandomRuleMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"

namespace {
/// The abilities 1 to 6 in one table; 1 and 2 exclude each other there, and 3 and 4 everywhere. 5 and 6 are of kind 1.
struct Generators : testing::Test {
  static constexpr int32_t Table = 77'777, Ring = 900'001;
  Player player;
  Ref<EquipMaster> ring = AddRow<EquipMaster>(Ring);

  Generators() {
    RandomRuleMaster::GetDictionary().Clear();
    // With the other rules cleared, this one is picked for each ability. Its Max is a possible
    // value, so a roll equals Range(1, 1001), whose upper end is not.
    auto rule = AddRow<RandomRuleMaster>();
    rule->Key = "EquipSkill", rule->Weight = 1, rule->Min = 1, rule->Max = 1000;
    for (int32_t id = 1; id <= 6; ++id) {
      auto skill = AddRow<EquipSkillMaster>(id);
      auto line = AddRow<EquipSkillTableMaster>();
      line->GroupKey = Table, line->TargetId = id, line->Prob = 1;
      // For the ids 1 to 4, (id + 1) / 2 gives the keys 1, 1, 2, 2. The first pair goes to the
      // table's line and so excludes within this table; the second goes to the ability itself.
      if (id <= 4) (id <= 2 ? line->OverlapKey : skill->OverlapKey) = (id + 1) / 2;
      skill->RandomAbilityType = id >= 5;
    }
    auto tree = AddRow<EquipSkillTreeMaster>("TestTree");
    tree->Grade1 = tree->Grade5 = Table;
    ring->EquipSkillTree = "TestTree";
    ring->StartEquipSkill2 = 1;
  }

  // Also fails the test where an ability occurs twice, which the set alone would hide.
  static std::set<int32_t> IdsOf(const List<Ref<UserEquipSkill>>& skills) {
    std::set<int32_t> ids;
    for (auto& skill : skills) EXPECT_TRUE(ids.insert(skill->SkillId).second);
    return ids;
  }
};

// Saved treasures hold seeds: another order of the draws would change what they open to.
TEST_F(Generators, APieceDrawsRuleAndValueThenAbilityRuleAndValue) {
  ring->Grade = 4;
  ring->StartEquipSkill1 = 987'654;
  for (int32_t seed = 1; seed <= 20; ++seed) {
    auto piece = EquipGenerateSystem::Generate(5, Ring, seed);
    ASSERT_EQ(std::pair(piece->MainSkills.Count(), piece->Skills.Count()), std::pair(1, 1));

    Random draws(seed);
    // Choosing the rule uses up a number even though there is just one to choose.
    draws.Next();
    EXPECT_EQ(piece->MainSkills[0]->SkillValue, draws.Range(1, 1001));
    // The fixed ability 1 rules out 2, which leaves 3 to 6 with equal weight: 3 plus a draw of 0
    // to 3 is the id. The start ability 987'654 takes neither a place nor a draw.
    EXPECT_EQ(piece->Skills[0]->SkillId, 3 + draws.Range(0, 4));
    draws.Next();
    EXPECT_EQ(piece->Skills[0]->SkillValue, draws.Range(1, 1001));
  }
  EXPECT_THROW(EquipGenerateSystem::Generate(0, Ring + 1, 1), DataError);
}

TEST_F(Generators, HighGradesDrawOnUntilNothingIsLeftThatFits) {
  ring->Grade = 9;
  std::set<std::set<int32_t>> results;
  // A seed of 0 doesn't fix the result, so 100 pieces show both outcomes.
  for (int i = 0; i < 100; ++i) results.insert(IdsOf(EquipGenerateSystem::Generate(0, Ring, 0)->Skills));
  EXPECT_EQ(results, (std::set<std::set<int32_t>>{{3, 5, 6}, {4, 5, 6}}));
}

TEST_F(Generators, OffersMindExclusionsFullKindsAndTheDeck) {
  List<int32_t> taken{1, 3};
  // Each call adds what it gave to taken, so the order of the calls matters: 6 first, then 5, then
  // nothing. Kind 1 is full in the first call, which leaves of 5 and 6 the one that the deck
  // holds.
  EXPECT_EQ(IdsOf(EquipGenerateSystem::GenerateSkills(Table, 9, 0, taken, {1}, {6})), std::set{6});
  EXPECT_EQ(IdsOf(EquipGenerateSystem::GenerateSkills(Table, 9, 0, taken)), std::set{5});
  EXPECT_TRUE(EquipGenerateSystem::GenerateSkills(Table, 9, 0, taken).empty());
  EXPECT_EQ(IdsOf(EquipGenerateSystem::RandomAbility({2, 5}, Table, 9, 0)), (std::set{2, 5}));
  EXPECT_FALSE(EquipGenerateSystem::RandomAbility({99}, Table, 9, 0));
  EXPECT_FALSE(EquipGenerateSystem::GenerateSkills(Table + 1, 1, 0));
}

TEST_F(Generators, ATreasureDrawsTableRowSeedAndAnOpenCount) {
  auto group = AddRow<TreasureGroupMaster>();
  group->GroupKey = group->TreasureProbKey = Table, group->Weight = 1;
  auto content = AddRow<TreasureProbTableMaster>();
  content->GroupKey = Table, content->Prob = 1, content->RewardType = "Gem";

  struct Row {
    int32_t min, max;
    std::set<int32_t> counts;
  };
  // CountMax itself isn't reached: 1 to 3 gives 1 or 2. Where it isn't above CountMin, the count
  // is CountMin.
  for (auto& row : {Row{1, 3, {1, 2}}, {0, 2, {0, 1}}, {5, 5, {5}}, {5, 0, {5}}}) {
    content->CountMin = row.min, content->CountMax = row.max;
    auto source = New<SeedRandom>(42);
    Random draws(42);
    std::set<int32_t> counts;
    for (int i = 0; i < 40; ++i) {
      auto treasure = TreasureGenerateSystem::GenerateByGroupId(Table, source);
      counts.insert(treasure->ItemValue);
      draws.Next(), draws.Next();
      ASSERT_EQ(treasure->Seed, draws.Next());
      // A fixed count costs no draw. As source runs on through the 40 treasures, one draw too many
      // would put the later seeds out of step.
      if (row.counts.size() > 1) draws.Next();
    }
    EXPECT_EQ(counts, row.counts);
  }

  content->Prob = 0;
  for (int32_t empty : {0, Table, Table + 1}) EXPECT_TRUE(TreasureGenerateSystem::GenerateByGroupId(empty, 3).empty());
}
}  // namespace
