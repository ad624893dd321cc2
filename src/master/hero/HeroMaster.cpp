/*
 * Picks the hero of one grade from the rows of its group.
 */
#include "master/hero/HeroMaster.h"

Ref<HeroMaster> HeroMaster::GetByGroupKey(int32_t groupkey, int32_t grade) {
  for (auto& hero : By<&HeroMaster::GroupKey>(groupkey)) {
    if (hero->Grade == grade) return hero;
  }
  return nullptr;
}
