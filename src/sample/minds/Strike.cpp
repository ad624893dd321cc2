#include "sample/minds/Strike.h"

void Strike::OnExecute() {
  if (Fighter* foe = Foe()) Motion().Face(foe->GetNode().Position());
  Figure().SetInt("AttackType", _type);
  Figure().SetTrigger("Attack");
  _end = Figure().NextStateEnd();
}

void Strike::OnUpdate() {
  if (_end->IsDone()) EndAction();
}
