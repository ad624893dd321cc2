/*
 * Turns the rising ticks of an interval into falling seconds for one subscriber.
 */
#include "framework/time/CountDownObservable.h"

#include <memory>

#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"

Link CountDownObservable::Subscribe(const Object* owner, std::function<void(int32_t)> handler) const {
  auto link = std::make_shared<Link>();
  *link = Interval(_interval, Clock::Game, true).Subscribe(owner, [link, handler, seconds = _seconds](int64_t tick) {
    // For 3 seconds, tick 3 sends 0 and tick 4, giving -1, ends the subscription.
    const int32_t rest = ToInt32(seconds - double(tick));
    rest >= 0 ? handler(rest) : link->Dispose();
  });
  return *link;
}
