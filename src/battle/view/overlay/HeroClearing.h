#pragma once
#include "engine/scene/Component.h"

/// Keeps its box over the hero whom the player leads. On a `Hole`, what its later siblings show lies behind him.
class HeroClearing : public Component {
protected:
  void LateUpdate() override;
};
