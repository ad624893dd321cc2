#pragma once
#include <optional>

#include "engine/core/Vector.h"

/// The eyes and the finger of a player who leads the hero out of a boss's attacks: some time after a mark has shown
/// below the hero, it taps on the nearest clear ground, or taps twice to dash there.
class Dodger {
public:
  enum class Way { Walk, Dash };
  explicit Dodger(Way way = Way::Walk, double secondsToReact = 0.5) : _way(way), _secondsToReact(secondsToReact) {}

  /// Each frame.
  void Look();

private:
  Way _way;
  double _secondsToReact;
  double _signAt = -9, _inDangerSince = -1, _restsUntil = 0;
  std::optional<Vec2> _secondTap;
  double _secondTapAt = 0;
};
