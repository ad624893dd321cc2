#include "framework/time/CountDownTimer.h"

#include <memory>

#include "engine/core/Waits.h"

void CountDownTimer::StartBySeconds(int32_t seconds) {
  _value = seconds;
  _ticks = Interval(1, Clock::Game, true).Subscribe(this, [this, seconds](int64_t tick) {
    auto rest = int32_t(seconds - tick);
    if (rest > 0) {
      _value = rest;
      return _subject.Send(rest);
    }
    _ticks.Dispose();
    _subject.Close();
  });
}

Link CountDown(double seconds, float interval, const Object* owner, std::function<void(int32_t)> handler) {
  auto link = std::make_shared<Link>();
  *link = Interval(interval, Clock::Game, true).Subscribe(owner, [=](int64_t tick) {
    const auto rest = int32_t(seconds - double(tick));
    rest >= 0 ? handler(rest) : link->Dispose();
  });
  return *link;
}
