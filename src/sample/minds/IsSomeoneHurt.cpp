/*
 * Looks for a hurt fighter on its own side.
 */
#include "sample/minds/IsSomeoneHurt.h"

#include <algorithm>

#include "engine/trees/TreeRunner.h"
#include "sample/battle/Arena.h"

bool IsSomeoneHurt::OnCheck() {
  const Side side = Runner().Get<Fighter>()->GetSide();
  // With a _share of 0.4, health of 0.5 counts as hurt and 0.7 doesn't.
  return std::ranges::any_of(Arena::Current().Fighters(side),
                             [this](auto& friendly) { return friendly->HealthShare() < 1 - _share; });
}
