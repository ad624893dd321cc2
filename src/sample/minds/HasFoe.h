#pragma once
#include "engine/trees/ConditionTask.h"
#include "engine/trees/Parameter.h"
#include "sample/battle/Fighter.h"

/// Whether there is a foe to fight: the nearest one, which stays the foe for a while even if others come nearer. Who
/// has a place to guard leaves alone whoever is too far from that.
class HasFoe : public ConditionTask {
  Parameter<float> _within = 12;
  Parameter<Handle<Node>> _guarding;
  float _loyalty = 1;  // seconds until it looks for a nearer one
  FIELDS(_within, _guarding, _loyalty)

private:
  bool OnCheck() override;
  Handle<Fighter> _self;
  double _chooseAgain = 0;
};
