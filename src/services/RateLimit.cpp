#include "services/RateLimit.h"

#include "engine/core/Calendar.h"

bool RateLimit::Take(const std::string& who, int64_t amount) {
  // Not by the date: when a clock that was ahead is set right, used up limits would stay so until it is as late again.
  const auto now = Calendar::SteadyThroughSleep();
  if (_uses.size() >= _sweepAt) {
    std::erase_if(_uses, [&](auto& use) { return use.second.until <= now; });
    _sweepAt = _uses.size() * 2 + 1000;
  }
  Use& use = _uses[who];
  if (use.until <= now) use = {.until = now + _period};
  if (use.amount + amount > _most) return false;
  use.amount += amount;
  return true;
}
