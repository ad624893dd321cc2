#pragma once
#include "sample/battle/Fighter.h"

/// Gives each fighter that enters the arena a health bar: a copy of the one for its side.
class HealthBars : public Component {
  Handle<Node> _heroBar, _monsterBar;
  FIELDS(_heroBar, _monsterBar)

protected:
  void Start() override;

private:
  void Give(Handle<Fighter> fighter);
};
