#pragma once
#include "engine/trees/ActionTask.h"
#include "sample/battle/Fighter.h"
#include "sample/battle/FighterMotion.h"

/// What a fighter does of its own will. Once initialised, the components of its node are at hand.
class FighterAction : public ActionTask {
protected:
  std::string OnInit() override;

  Fighter& Self() const { return *_self; }
  FighterMotion& Motion() const { return *_motion; }
  /// Null when the foe has fallen.
  Fighter* Foe() const;

private:
  Handle<Fighter> _self;
  Handle<FighterMotion> _motion;
};
