#pragma once
#include "engine/trees/Parameter.h"
#include "sample/minds/FighterAction.h"

/// Steps back from a foe that has come too near, but not for long: then it fights all the same.
class KeepAway : public FighterAction {
  Parameter<float> _gap = 3;
  float _seconds = 0.8f;
  FIELDS(_gap, _seconds)

private:
  void OnUpdate() override;
  void OnStop() override { Motion().Stop(); }
};
