/*
 * Lets one veteran hero play with a single ability at a time and prints by how many percent that
 * changes the reach of the same hero without one.
 */
#include <cstdio>

#include "master/ability/EquipSkillMaster.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/Veteran.h"

int PlayAbilities(const Plan& plan) {
  constexpr int32_t firstPick = 10'000, familySize = 100, world = 6, stage = 5, tries = 6;
  Veteran hero(plan.Seed);
  auto measure = [&](const EquipSkillMaster* ability) {
    hero.Learn(ability);
    return hero.Reach(world, stage, tries);
  };
  const double without = measure(nullptr);
  for (auto& ability : EquipSkillMaster::GetList()) {
    if (ability->id < firstPick || ability->id % familySize != 0 || ability->RandomAbilityType == 0) continue;
    // Reaching 12 with the ability against 10 without it prints as +20 %.
    std::printf("%+4.0f %%  %s\n", (measure(&*ability) / without - 1) * 100, ability->Name.c_str());
    std::fflush(stdout);
  }
  return 0;
}
