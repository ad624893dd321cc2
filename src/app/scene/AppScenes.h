#pragma once
#include "app/scene/SceneMove.h"
#include "domain/ports/IScenes.h"

/// The changes of scene that rules and cloud ask for.
class AppScenes : public IScenes {
public:
  void ToTitle() override { SceneMove::ToTitle(); }
};
