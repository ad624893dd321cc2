/*
 * Builds waits from callbacks that FrameLoop runs later: the callback sets a Completion, and the
 * caller gets the task waiting on it. Interval chains such callbacks, each tick ordering the next.
 */
#include "engine/core/Waits.h"

namespace {
void TestLater(std::function<bool()> condition, Completion<> met) {
  FrameLoop::Post([condition = std::move(condition), met]() mutable {
    if (!met.IsWanted()) return;
    try {
      condition() ? met.Set() : TestLater(std::move(condition), met);
    } catch (...) {
      // Hands the condition's exception to whoever waits.
      met.Fail(std::current_exception());
    }
  });
}
}  // namespace

Task<> NextFrame() {
  Completion<> next;
  FrameLoop::Post([next] { next.Set(); });
  return next.Wait();
}

Task<> EndOfFrame() { return EveryFrameEnd().First(); }

Task<> Delay(float seconds, Clock clock) {
  Completion<> over;
  FrameLoop::After(seconds, clock, [over] { over.Set(); });
  return over.Wait();
}

Task<> Until(std::function<bool()> condition) {
  Completion<> met;
  TestLater(std::move(condition), met);
  return met.Wait();
}

void Interval::Start(Ref<Ticks> ticks) const {
  ticks->due = Time::Now(_clock) + (_atOnce ? 0 : _seconds);
  WaitForNext(ticks);
}

void Interval::WaitForNext(Ref<Ticks> ticks) const {
  FrameLoop::After(ticks->due - Time::Now(_clock), _clock, [interval = *this, ticks] {
    ticks->stream.Send(ticks->count);
    // A Timer has `last` 0: after its tick the count is 1, and the chain ends.
    if (++ticks->count > ticks->last || !ticks->stream.HasSubscribers()) return;
    // What was missed is left out: it would come in the next frame, even on a clock that stands still by then.
    const double now = Time::Now(interval._clock);
    // Counting from `due` keeps late frames from adding up: with period 1 and due 5, a tick at
    // 5.02 leads to 6, one at 7.5 to 8.5.
    ticks->due += interval._seconds;
    if (ticks->due <= now) ticks->due = now + interval._seconds;
    interval.WaitForNext(ticks);
  });
}
