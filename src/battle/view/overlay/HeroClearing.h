#pragma once
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

class GoCharacterHero;

/// Keeps its box over the hero whom the player leads, or over that one's gauge. On a `Hole`, what its later siblings
/// show lies behind them. Without a hero it is empty.
class HeroClearing : public Component {
public:
  FIELDS(_room)

protected:
  void LateUpdate() override;

private:
  void CoverFigure(const GoCharacterHero& hero);
  void CoverGauge(const Node& gauge);

  Vec2 _room{0, 0};  // that of the gauge with all that hangs on it; none for the hero himself
};
