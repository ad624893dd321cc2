#pragma once
#include "app/flow/FlowPart.h"

class BattleCamera;
class SceneParam;

/// Builds a battle, field and screen by turns, until it is ready to start.
class BattleSetup : public FlowPart {
public:
  using FlowPart::FlowPart;

  Task<> InitializeAsync(Ref<SceneParam> sceneParam, Handle<BattleCamera> battleCamera);
};
