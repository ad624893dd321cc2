/*
 * Faces the foe, sets off the attack and waits for its end.
 */
#include "sample/minds/Strike.h"

void Strike::OnExecute() {
  if (Fighter* foe = Foe()) Motion().Face(foe->GetNode().Position());
  // The type is set before the trigger, so that it is there when the attack starts.
  Self().Figure().SetInt("AttackType", _type);
  Self().Figure().SetTrigger("Attack");
  _end = Self().Figure().NextStateEnd();
}

void Strike::OnUpdate() {
  if (_end->IsDone()) EndAction();
}
