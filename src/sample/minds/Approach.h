#pragma once
#include "engine/trees/Parameter.h"
#include "sample/minds/FighterAction.h"

/// Walks up to the foe, until no more than this gap is between them.
class Approach : public FighterAction {
  Parameter<float> _gap = 0.9f;
  FIELDS(_gap)

private:
  void OnUpdate() override;
  void OnStop() override { Motion().Stop(); }
};
