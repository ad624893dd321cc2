/*
 * Strikes the first few living foes in a sphere ahead of the fighter.
 */
#include "sample/battle/BladeAttack.h"

#include "sample/battle/Arena.h"

void BladeAttack::Hit() {
  auto fighter = Get<Fighter>();
  // With a reach of 2.1 the centre is 1.26 ahead and the radius also 1.26, so the sphere ends 2.52
  // ahead.
  const Vec3 ahead = GetNode().Position() + GetNode().Forward() * (_reach * 0.6f) + Vec3(0, 0.8f, 0);
  int32_t left = _victims;
  for (auto& foe : Arena::FoesNear(fighter->GetSide(), ahead, _reach * 0.6f)) {
    if (left-- == 0) return;
    foe->Take(fighter->MakeBlow(_strength));
  }
}
