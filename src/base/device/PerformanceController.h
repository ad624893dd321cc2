#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Subject.h"

ENUM(PerformanceType, Default, HighQuality, LowQuality, BatterySave, ScreenSaver)

/// Sets how hard the device works: frame rate, sharpness of the field, steps of the physics, and glow.
class PerformanceController {
public:
  static void UpdatePerformance(PerformanceType type);
  static PerformanceType CurrentType() { return _currentType; }
  /// The share of the screen's pixels, along each side, that the field is drawn with.
  static void SetRenderScale(float scale);
  /// Whether the battle shall glow; told each time a profile is applied.
  static Observable<bool>& OnGlow() { return _subjectGlow; }
  static void SetGlow(bool glows) { _subjectGlow.Send(glows); }

private:
  static inline PerformanceType _currentType = PerformanceType::Default;
  static inline Subject<bool> _subjectGlow;
};
