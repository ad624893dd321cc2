/*
 * Fires the beam at the foe's place, then waits until it has stopped.
 */
#include "sample/minds/FireBeam.h"

void FireBeam::OnExecute() {
  _beam = Self().Get<BeamAttack>();
  if (Fighter* foe = Foe()) _beam->Fire(foe->GetNode().Position());
}

void FireBeam::OnUpdate() {
  if (!_beam->IsFiring()) EndAction();
}
