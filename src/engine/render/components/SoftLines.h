#pragma once
#include "engine/scene/Component.h"

/// Draws the lines around all that stands below it partly in the things' own colours. Scenery with softer lines stays
/// behind the figures.
class SoftLines : public Component {
public:
  float Strength = 0.75f;  ///< 0 changes nothing, 1 leaves no plum.
  FIELDS(Strength)

protected:
  void Start() override;  // what stands there may have been made by its neighbours
};
