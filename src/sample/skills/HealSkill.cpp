/*
 * Refuses while no hero is below 0.9 of its health; otherwise heals all of them, even the full
 * ones.
 */
#include "sample/skills/HealSkill.h"

#include <algorithm>

#include "sample/battle/Arena.h"

bool HealSkill::Cast() {
  auto heroes = Arena::Current().Fighters(Side::Heroes);
  if (std::ranges::none_of(heroes, [](auto& hero) { return hero->HealthShare() < 0.9f; })) return false;
  for (auto& hero : heroes) hero->Heal(_amount);
  return true;
}
