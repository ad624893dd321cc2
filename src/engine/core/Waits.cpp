#include "engine/core/Waits.h"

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
  do co_await NextFrame();
  while (!condition());
}

void Interval::Start(Ref<Ticks> ticks) const {
  ticks->due = Time::Now(_clock) + (_atOnce ? 0 : _seconds);
  WaitForNext(ticks);
}

void Interval::WaitForNext(Ref<Ticks> ticks) const {
  FrameLoop::After(ticks->due - Time::Now(_clock), _clock, [interval = *this, ticks] {
    ticks->stream.Send(ticks->count);
    if (++ticks->count > ticks->last || !ticks->stream.HasSubscribers()) return;
    ticks->due = std::max(ticks->due + interval._seconds, Time::Now(interval._clock));
    interval.WaitForNext(ticks);
  });
}
