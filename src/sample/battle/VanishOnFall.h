#pragma once
#include "sample/battle/Fighter.h"

/// A fallen monster is gone in a puff, and its figure free for the next one.
class VanishOnFall : public Component {
  float _seconds = 0.6f;  // until the fall has been played
  std::string _effect = "Sample/Battle/FallPuff";
  FIELDS(_seconds, _effect)

protected:
  void Awake() override;

private:
  void Vanish();
};
