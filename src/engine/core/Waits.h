#pragma once
#include "engine/core/FrameLoop.h"

// What an operation may wait for: `co_await Delay(0.5f, Clock::Real);`

Task<> NextFrame();
Task<> EndOfFrame();  ///< After drawing.
Task<> Delay(float seconds, Clock clock = Clock::Game);
inline Task<> DelayMs(int64_t milliseconds, Clock clock = Clock::Game) {
  return Delay(float(milliseconds) / 1000, clock);
}
/// Tests the condition once a frame, from the next one on, for as long as anybody awaits or holds the task: what it
/// looks at may go with a routine that was stopped, or when another task of a `WhenAny` came first.
Task<> Until(std::function<bool()> condition);

/// A stream of ticks, counted from 0: `Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Refresh(); })`. The
/// first comes after one period, or with the next frame where asked; there is at most one a frame.
class Interval {
public:
  explicit Interval(float seconds, Clock clock = Clock::Game, bool atOnce = false)
      : _seconds(seconds), _clock(clock), _atOnce(atOnce) {}

  template <class Handler>
  Link Subscribe(const Object* owner, Handler handler) const {
    auto ticks = New<Ticks>();
    Link link = ticks->stream.Subscribe(owner, std::move(handler));
    Start(ticks);
    return link;
  }

protected:
  struct Ticks : Object {
    Subject<int64_t> stream;
    double due = 0;
    int64_t count = 0, last = INT64_MAX;
  };
  void Start(Ref<Ticks> ticks) const;

private:
  void WaitForNext(Ref<Ticks> ticks) const;
  float _seconds;
  Clock _clock;
  bool _atOnce;
};

/// One tick: `Timer(8, Clock::Real).Subscribe(this, [this] { GiveUp(); })`.
class Timer : Interval {
public:
  using Interval::Interval;

  template <class Handler>
  Link Subscribe(const Object* owner, Handler handler) const {
    auto ticks = New<Ticks>();
    ticks->last = 0;
    detail::KeptLambda<Handler>();
    Link link = ticks->stream.Subscribe(owner, [handler = std::move(handler)](int64_t) mutable { return handler(); });
    Start(ticks);
    return link;
  }
};
