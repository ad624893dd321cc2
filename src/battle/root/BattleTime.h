#pragma once
#include <array>

#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "master/define/CharacterEnums.h"

/// The frame time of each team: the game's, times a factor by which one side can be slowed.
class BattleTime {
public:
  static float DeltaTime() { return Time::Delta(); }
  static float DeltaTimePlayer() { return GetDeltaTime(E_Team::Player); }
  static float DeltaTimeEnemy() { return GetDeltaTime(E_Team::Enemy); }
  static float GetDeltaTime(E_Team team) { return Time::Delta() * GetTimeScale(team); }
  static float GetTimeScale(E_Team team) { return size_t(team) < _scales.size() ? _scales[size_t(team)] : 1; }

  static void _SetTimeScale(E_Team team, float scale) { _scales.at(size_t(team)) = scale; }
  static void ClearTimeScale() { _scales.fill(1); }

private:
  static inline std::array<float, 3> _scales{1, 1, 1};
};

namespace ProjectUtil {
/// Waits these seconds of the team's time, a frame at least.
Task<> DelayByBattleTime(E_Team team, float delayTime);
}  // namespace ProjectUtil
