#pragma once
#include "engine/ui/input/BackKey.h"

/// The back key's main switch. `BackKey` keeps the buttons, `DefaultInputBlocker` the times at which the key is still.
class AndroidBackButton {
public:
  static void Enable() { _enabled = true; }
  static void Disable() { _enabled = false; }
  static bool IsEnabled() { return _enabled; }
  /// As if the player had pressed the key.
  static void OnTap() { BackKey::Press(); }

private:
  static inline bool _enabled = true;
};

/// A screen names its close button when it opens, and takes it back when it closes.
namespace ButtonExtensionForAndroidBackButton {
inline void SetAndroidBackButton(Handle<Button> button) { BackKey::Register(std::move(button)); }
inline void UnsetAndroidBackButton(Handle<Button> button) { BackKey::Unregister(std::move(button)); }
}  // namespace ButtonExtensionForAndroidBackButton
