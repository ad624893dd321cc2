/*
 * Keeps the present foe until it falls or its time is up, then looks for the nearest.
 */
#include "sample/minds/HasFoe.h"

#include "engine/core/Time.h"
#include "engine/trees/TreeRunner.h"
#include "sample/battle/Arena.h"

bool HasFoe::OnCheck() {
  if (!_self) _self = Runner().Get<Fighter>();
  const auto& foe = _self->Foe();
  if (foe && foe->IsAlive() && Time::Now() < _chooseAgain) return true;
  _chooseAgain = Time::Now() + _loyalty;
  const Handle<Node> place = _guarding.Get();
  // The search starts from the guarded place, or from the fighter itself where none is set.
  _self->SetFoe(Arena::Current().NearestFoe(*_self, place ? place->Position() : _self->GetNode().Position(), _within));
  return bool(_self->Foe());
}
