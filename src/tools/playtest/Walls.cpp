/*
 * Prints how far one seeded hero gets: a row for each of ten worlds with ten stages, then a row
 * for each of three special modes. A plan that names a world gets that world's row alone.
 */
#include <cstdio>

#include "master/stage/WorldMaster.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/Veteran.h"

namespace {
constexpr int32_t tries = 3;

/// One level for each land whose enemies come.
void PrintMode(Veteran& hero, const char* type, int32_t levelsOfALand) {
  std::printf("%s:", type);
  for (auto& row : WorldMaster::By<&WorldMaster::WorldType>(type)) {
    // With five levels to a land, the indices 1, 6, 11 and so on pass; with one, every index does.
    if (row->World > 2000 || (row->Index - 1) % levelsOfALand != 0) continue;  // the trial of two weeks
    std::printf(" %4.0f", hero.Reach(row, tries));
    // Shows each number as soon as it is known, before the line is complete.
    std::fflush(stdout);
  }
  std::printf("\n");
}
}  // namespace

int PlayWalls(const Plan& plan) {
  constexpr int32_t worlds = 10, stages = 10;
  Veteran hero(plan.Seed);
  const bool isOne = plan.World > 0;
  for (int32_t world = isOne ? plan.World : 1, last = isOne ? plan.World : worlds; world <= last; ++world) {
    std::printf("world %2d:", world);
    for (int32_t stage = 1; stage <= stages; ++stage) {
      std::printf(" %4.0f", hero.Reach(world, stage, tries, plan.IsHard));
      std::fflush(stdout);
    }
    std::printf("\n");
  }
  if (isOne) return 0;
  PrintMode(hero, "Dungeon", 1);
  PrintMode(hero, "FarmingDungeon", 5);
  PrintMode(hero, "Challenge", 10);
  return 0;
}
