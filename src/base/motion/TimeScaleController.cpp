/*
 * Keeps a base scale and further scales by id, and passes one resulting value to `Time`.
 */
#include "base/motion/TimeScaleController.h"

void TimeScaleController::AddTimeScale(const std::string& id, float timeScale) {
  if (timeScale < 1) return;
  _layers[id] = timeScale;
  SetTimeScale();
}

void TimeScaleController::RestoreTimeScale(const std::string& id) {
  // An id that isn't held changes nothing, so restoring twice does no harm.
  if (_layers.erase(id)) SetTimeScale();
}

void TimeScaleController::SetBaseScale(float ts) {
  _baseScale = ts;
  if (_layers.empty()) Time::SetScale(ts);
}

// The base is kept. Since the ids are gone, a later `RestoreTimeScale` leaves the forced scale
// standing, until a new layer or base is set.
void TimeScaleController::ForceSetTimeScale(float scale) {
  _layers.clear();
  Time::SetScale(scale);
}

void TimeScaleController::SetTimeScale() {
  float slowest = _baseScale;
  for (auto& [_, scale] : _layers) slowest = std::min(slowest, scale);
  Time::SetScale(slowest);
}
