#include <cstdio>

#include "tools/playtest/Plan.h"
#include "tools/playtest/Veteran.h"

int PlayWalls(const Plan& plan) {
  constexpr int32_t worlds = 10, stages = 10, tries = 3;
  Veteran hero(plan.Seed);
  for (int32_t world = 1; world <= worlds; ++world) {
    std::printf("world %2d:", world);
    for (int32_t stage = 1; stage <= stages; ++stage) {
      std::printf(" %4.0f", hero.Reach(world, stage, tries));
      std::fflush(stdout);
    }
    std::printf("\n");
  }
  return 0;
}
