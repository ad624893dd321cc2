/*
 * Heals those fighters of its own side who have the smallest share of their health left, _friends
 * of them at most.
 */
#include "sample/battle/HealingHands.h"

#include <algorithm>

#include "sample/battle/Arena.h"

void HealingHands::Hit() {
  // A copy, because sorting must not reorder the arena's own list.
  auto friends = Arena::Current().Fighters(Get<Fighter>()->GetSide());
  std::ranges::stable_sort(friends, {}, [](auto& each) { return each->HealthShare(); });
  friends.resize(std::min(friends.size(), size_t(_friends)));
  for (auto& each : friends) each->Heal(_amount);
}
