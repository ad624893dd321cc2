/*
 * Looks up the fighter and its motion for the derived actions.
 */
#include "sample/minds/FighterAction.h"

#include "engine/trees/TreeRunner.h"

std::string FighterAction::OnInit() {
  _self = Runner().Get<Fighter>();
  _motion = Runner().Get<FighterMotion>();
  return _self && _motion ? "" : "only a fighter can do this";
}

// Asks anew each time, since a foe may fall meanwhile.
Fighter* FighterAction::Foe() const {
  Fighter* foe = _self->Foe().get();
  return foe && foe->IsAlive() ? foe : nullptr;
}
