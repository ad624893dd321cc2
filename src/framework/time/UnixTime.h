#pragma once
#include <cstdint>

/// The server's clock in whole seconds since 1970. Between two corrections it runs on a clock that the player can't
/// set; before the first one it is the device's.
struct UnixTime {
  static int64_t Now();
  static void SetNow(int64_t seconds);
  /// As before the first correction.
  static void Forget();
};
