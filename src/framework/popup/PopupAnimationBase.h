#pragma once
#include <optional>
#include <string>

#include "engine/core/Easing.h"
#include "engine/scene/Component.h"

/// How a window's part moves when it opens or closes; in a prefab "OutBack 0.2".
struct PopupMotion {
  Easing TweenEaseType = Easing::InOutBack;
  float Duration = 0.2f;  ///< In seconds of the real clock: windows also open while the game stands still.

  static std::optional<PopupMotion> Parse(std::string_view text);
  std::string ToText() const;
};

/// Something that moves while a window opens and closes. A frame plays all of its animations at once.
class PopupAnimationBase : public Component {
public:
  bool IsPlaying = false;
  bool IsActive = false;  ///< What it began last was to show. Not the component's own activity.

  Task<> ShowAsync() { return RunAsync(true); }
  Task<> HideAsync() { return RunAsync(false); }
  /// The movement itself.
  virtual Task<> PlayAnimation(bool isShow) = 0;

private:
  Task<> RunAsync(bool isShow);
};
