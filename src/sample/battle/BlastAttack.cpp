/*
 * Shows the effect at the current foe's place and strikes every living foe around it; without a
 * foe nothing happens.
 */
#include "sample/battle/BlastAttack.h"

#include "sample/battle/Arena.h"
#include "sample/battle/Props.h"

void BlastAttack::Hit() {
  auto fighter = Get<Fighter>();
  if (!fighter->Foe()) return;
  const Vec3 place = fighter->Foe()->GetNode().Position();
  Props::Show(_effect, place);
  for (auto& foe : Arena::FoesNear(fighter->GetSide(), place, _radius)) foe->Take(fighter->MakeBlow(_strength));
}
