#pragma once
#include <cstdint>

/// The server's clock in whole seconds since 1970. Between two corrections it runs at the pace of the device's clock;
/// before the first one it is that clock.
struct UnixTime {
  static int64_t Now();
  static void SetNow(int64_t seconds);
};
