#pragma once
#include "engine/ui/widgets/Button.h"

/// Gives buttons their sounds: no screen plays one for a click by itself. Each call adds one more sound for as long as
/// the button lives, and it starts before those who subscribe later react.
struct ButtonClickEventHelper {
  /// The button's clicks, now with a sound.
  static Observable<>& OnClickEvent(Handle<Button> button, std::string_view sound = "se_click");
  static void SetClickSound(Handle<Button> button, std::string_view sound = "se_click") { OnClickEvent(button, sound); }
  static void SetCloseSound(Handle<Button> button) { OnClickEvent(button, "se_close"); }
};
