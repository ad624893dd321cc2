#pragma once
#include "sample/battle/BeamAttack.h"
#include "sample/minds/FighterAction.h"

/// Turns to the foe and lets the beam go; ends with it.
class FireBeam : public FighterAction {
private:
  void OnExecute() override;
  void OnUpdate() override;
  Handle<BeamAttack> _beam;
};
