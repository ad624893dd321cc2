/*
 * Fills the slots for random abilities one pick at a time and checks when they count as complete.
 * One ability is raised level by level to its last, then other families take the remaining slots
 * at their first level.
 */
#include <gmock/gmock.h>

#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/ProjectUtilAbilities.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

TEST(RandomAbilitySlots, LevelsOfOneAbilityShareASlotUntilItIsComplete) {
  Player player;
  auto firstLevels = EquipSkillMaster::By<&EquipSkillMaster::RandomAbilityType>(1).Where(
      [](auto& row) { return row->id % DataCharacterAbility::FamilySize == 0 && row->MaxLevel > 1; });
  List<Ref<DataCharacterAbility>> picks;
  // With no picks there is nothing unfinished, so the answer is true.
  EXPECT_TRUE(ProjectUtil::IsRandomAbilityMaxLevelAll(picks));

  auto first = firstLevels.First();
  for (int32_t level = 0; level < first->MaxLevel; ++level) {
    // The levels of an ability have consecutive ids, starting at the first row of its family.
    picks.Add(DataCharacterAbility::Create(first->id + level));
    EXPECT_EQ(ProjectUtil::IsRandomAbilityMaxLevelAll(picks), level + 1 == first->MaxLevel);
  }
  // Counting starts at 1 because all levels of the first ability share one slot. The types stay
  // empty while a slot is free.
  for (int32_t slot = 1; slot < GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilitySlotCount); ++slot) {
    EXPECT_TRUE(ProjectUtil::GetRandomAbilityMaxTypes(nullptr, picks).empty());
    picks.Add(DataCharacterAbility::Create(firstLevels[slot]->id));
  }
  // The complete ability is reported by the id of its first level, not by that of the last pick.
  EXPECT_THAT(ProjectUtil::GetRandomAbilityMaxLevel(picks).Items(), testing::ElementsAre(first->id));
  EXPECT_THAT(ProjectUtil::GetRandomAbilityMaxTypes(nullptr, picks).Items(), testing::ElementsAre(1));
  EXPECT_FALSE(ProjectUtil::IsRandomAbilitySlotFull(nullptr, picks));
}
