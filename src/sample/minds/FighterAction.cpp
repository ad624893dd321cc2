#include "sample/minds/FighterAction.h"

#include "engine/trees/TreeRunner.h"

std::string FighterAction::OnInit() {
  _self = Runner().Get<Fighter>();
  _motion = Runner().Get<FighterMotion>();
  _animator = Runner().Get<Animator>();
  return _self && _motion && _animator ? "" : "only a fighter with motion and animator can do this";
}

Fighter* FighterAction::Foe() const {
  Fighter* foe = _self->Foe().get();
  return foe && foe->IsAlive() ? foe : nullptr;
}
