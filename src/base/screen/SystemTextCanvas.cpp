/*
 * Hands notices to the view with the display time from the config, and holds back a text that
 * comes again too soon.
 */
#include "base/screen/SystemTextCanvas.h"

#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"

Task<> SystemTextCanvas::Show(std::string text, E_FrameColor color) {
  GetNode().SetActive(true);
  return _view->ShowTextAsync(std::move(text), GlobalConfigMaster::GetFloat(E_GlobalConfig::SystemTextCanvasTime),
                              color);
}

Task<> SystemTextCanvas::ShowIntervalAuto(std::string text, int32_t timeSec) {
  double now = Time::Now(Clock::Real);
  auto [last, isFirst] = _shownAt.try_emplace(text, now);
  // With a `timeSec` of 3, a text shown at 10 is dropped at 12.9 and shown at 13. A dropped one
  // doesn't renew the time.
  if (!isFirst && now - last->second < timeSec) co_return;
  last->second = now;
  co_await Show(std::move(text), E_FrameColor::Blue);
}

Task<> SystemTextCanvas::ShowIntervalAutoAsync(E_Localize localize, int32_t timeSec) {
  return ShowIntervalAuto(Localize::Get(localize), timeSec);
}
