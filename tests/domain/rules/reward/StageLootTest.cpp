/*
 * Draws the loot of a victory in one world 20 times and counts its chests by treasure group, since
 * the number of boss chests may vary between the row's two limits, both included.
 */
#include "domain/rules/reward/StageLoot.h"

#include <gtest/gtest.h>

#include <map>

#include "domain/Player.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/stage/WorldMaster.h"

TEST(StageLoot, AVictoryInTheCaveBringsTheChestsOfItsEnemiesAndNotTheReapers) {
  Player player;
  const DataWorld cave(WorldMaster::Get(1101), 1, 1);
  const WorldMaster& row = *cave.Master();
  for (int victory = 0; victory < 20; ++victory) {
    std::map<int32_t, int32_t> chests;
    for (auto& reward : StageLoot(cave).OfVictory()) {
      // Rewards without a chest are passed over. Reading a missing key of the map gives 0, which
      // the check of the base group relies on.
      if (auto& chest = reward->TreasureData()) ++chests[chest->TreasureId];
    }
    EXPECT_EQ(chests[row.ReinforceTreasureGroupKey], 2);
    EXPECT_EQ(chests[row.BaseTreasureGroupKey], 0);
    EXPECT_GE(chests[row.BossTreasureGroupKey], row.BossTreasureMin);
    EXPECT_LE(chests[row.BossTreasureGroupKey], row.BossTreasureMax);
  }
}
