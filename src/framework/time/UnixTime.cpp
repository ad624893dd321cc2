#include "framework/time/UnixTime.h"

#include "engine/core/DateTime.h"

namespace {
DateTime savedLocalTime = DateTime::FromUnixSeconds(0);
int64_t savedUnixTime = 0;
}  // namespace

int64_t UnixTime::Now() { return savedUnixTime + int64_t((DateTime::UtcNow() - savedLocalTime).TotalSeconds()); }

void UnixTime::SetNow(int64_t seconds) {
  savedLocalTime = DateTime::UtcNow();
  savedUnixTime = seconds;
}
