#pragma once
#include "sample/battle/Fighter.h"

/// Puts a fallen hero back on its feet after a while.
class RiseAgain : public Component {
  float _seconds = 8;
  FIELDS(_seconds)

protected:
  void Awake() override;
};
