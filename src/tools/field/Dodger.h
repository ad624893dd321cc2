#pragma once
#include <optional>

#include "engine/core/Vector.h"

class BattleManager;

/// The eyes and the finger of a player who leads the hero out of a boss's attacks: some time after a mark has shown
/// below the hero, it taps on the nearest clear ground, or taps twice to dash there.
class Dodger {
public:
  enum class Way { Walk, Dash };
  explicit Dodger(Way way = Way::Walk, double secondsToReact = 0.5) : _way(way), _secondsToReact(secondsToReact) {}

  /// Each frame.
  void Look();
  /// It also minds the marks of lesser foes, and fetches what helps from the ground while there is none below the hero.
  void MindEverything() { _mindsAll = true; }

private:
  bool IsInDanger(BattleManager& battle, Vec3 point, double now);
  void Fetch(BattleManager& battle, Vec3 from);

  Way _way;
  bool _mindsAll = false;
  double _secondsToReact;
  double _signAt = -9, _inDangerSince = -1, _restsUntil = 0;
  std::optional<Vec2> _secondTap;
  double _secondTapAt = 0;
};
