#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/widgets/Text.h"

/// A number that pops up over a place of the world, rises and fades.
class RisingNumber : public Component {
  float _seconds = 0.75f;
  float _height = 1.4f;  // that it rises, in units of the world
  float _pop = 1.4f;     // its largest size, right at the start
  FIELDS(_seconds, _height, _pop)

public:
  Tween Show(const std::string& number, Vec3 place);
};
