/*
 * Keeps the last server time with the steady moment it came at, and adds what has passed since.
 */
#include "framework/time/UnixTime.h"

#include "engine/core/Calendar.h"

namespace {
std::optional<int64_t> savedUnixTime;
Calendar::Moment savedAt;
}  // namespace

int64_t UnixTime::Now() {
  if (!savedUnixTime) return Calendar::UnixSeconds();
  // Part seconds are dropped: 2.9 seconds after a correction adds 2.
  return *savedUnixTime + (Calendar::SteadyThroughSleep() - savedAt) / std::chrono::seconds(1);
}

void UnixTime::SetNow(int64_t seconds) {
  savedAt = Calendar::SteadyThroughSleep();
  savedUnixTime = seconds;
}

void UnixTime::Forget() { savedUnixTime.reset(); }
