#pragma once
#include "engine/scene/Component.h"

/// What a skill button does.
class Skill : public Component {
public:
  /// False where there is nobody to cast it on.
  virtual bool Cast() = 0;
};
