#pragma once
#include <string>

#include "engine/core/Enum.h"

ENUM(DeviceKind, Other, Android, IPhone)

struct Battery {
  float Level = -1;  ///< 0 to 1; negative where the device doesn't tell.
  bool IsCharging = false;
};

/// The machine on which the game runs.
struct Device {
  static DeviceKind Kind();
  /// The player's language: "ko", "ja", "es"; Chinese is "zh-Hans", "zh-Hant" or, where the device doesn't tell, "zh".
  static std::string Language();
  static Battery GetBattery();

  /// Whether there is a way to this address: always one to the device itself, to others over any network.
  static bool CanReach(const std::string& address);
  /// Puts a text into the clipboard; an empty one leaves it as it is.
  static void Copy(const std::string& text);
  /// Opens a web page, a letter or a page of the store outside the game, without waiting. Addresses of other kinds,
  /// which could start programs or open files, are refused.
  static void Open(const std::string& link);
  /// The screen stays on while the game runs.
  static void KeepAwake();
};
