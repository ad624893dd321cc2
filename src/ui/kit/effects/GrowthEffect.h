#pragma once
#include "engine/scene/Component.h"

/// Sparks for a new level. Its piece is `GrowthSparks`.
class GrowthEffect : public Component {
public:
  /// From the start, also where it is running.
  void Play();

private:
  Subscription _end;
  Handle<Node> _effect;
  FIELDS(_effect)
};
