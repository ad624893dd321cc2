#pragma once
#include <map>
#include <string>

#include "engine/core/Time.h"

/// The game's speed: that of the base or of the slowest layer. Layers bring a hastened game down to its normal speed,
/// never below it.
class TimeScaleController {
public:
  /// A scale below 1 is ignored.
  static void AddTimeScale(const std::string& id, float timeScale);
  static void RestoreTimeScale(const std::string& id);
  static void RestoreAll() { ForceSetTimeScale(_baseScale); }
  /// While there are layers, it counts from their next change on.
  static void SetBaseScale(float ts);
  /// Drops all layers; the base stays what it is for later.
  static void ForceSetTimeScale(float scale);
  /// Works the speed out anew.
  static void SetTimeScale();
  static float GetTimeScale() { return Time::Scale(); }

private:
  static inline float _baseScale = 1;
  static inline std::map<std::string, float> _layers;
};
