#pragma once
#include "base/screen/SystemTextView.h"

enum class E_Localize : int32_t;

/// Short notices above all windows, in every scene.
class SystemTextCanvas : public Component {
public:
  Task<> Show(std::string text, E_FrameColor color = E_FrameColor::Blue);
  /// In blue, unless it has shown the same text within the last `timeSec` real seconds.
  Task<> ShowIntervalAuto(std::string text, int32_t timeSec);
  Task<> ShowIntervalAutoAsync(E_Localize localize, int32_t timeSec);
  void ShowIntervalAuto(E_Localize localize, int32_t timeSec) { ShowIntervalAutoAsync(localize, timeSec).Forget(); }

  FIELDS(_view)

protected:
  void Awake() override { GetNode().KeepAcrossScenes(); }

private:
  Handle<SystemTextView> _view;
  std::unordered_map<std::string, double> _shownAt;
};
