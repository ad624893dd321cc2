#pragma once
#include "engine/trees/Parameter.h"
#include "sample/minds/FighterAction.h"

/// Walks to a node, stays there and looks ahead, until something else is to do.
class GoToPlace : public FighterAction {
  Parameter<Handle<Node>> _place;
  FIELDS(_place)

private:
  void OnUpdate() override;
  void OnStop() override { Motion().Stop(); }
};
