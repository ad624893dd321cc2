#pragma once
#include <functional>
#include <string_view>

#include "engine/core/Easing.h"
#include "engine/core/Handle.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"

/// Something that changes over time. It runs by itself from the next frame on and ends silently with its target:
///
///   Tween(this, 0.3f, [this](float t) { SetAlpha(t); }).Ease(Easing::OutBack).On(Clock::Real);
///   co_await Tween::To(this, [this] { return _shown; }, coins, 0.5f, [this](float v) { Show(v); });
///
/// Of two that change one property, the one started last wins: it writes after the other, and where both name the
/// property (`Of`), the other doesn't come back afterwards. A wait for one that is killed ends as cancelled.
class Tween {
public:
  /// `step` gets the eased part of the way: 0 at the start, exactly 1 at the end, in between also beyond.
  Tween(const Object* target, float seconds, std::function<void(float)> step);

  /// Goes from the value that `get` has when the tween begins to `to`.
  template <class Get, class T, class Set>
  static Tween To(const Object* target, Get get, T to, float seconds, Set set) {
    return Tween(target, seconds, [=, from = std::optional<T>()](float t) mutable {
      if (!from) from = T(get());
      set(t == 1 ? to : T(*from + (to - *from) * t));
    });
  }

  // Settings, to be chained right after the start. Without them: quadratic ease-out, once, at once, on the game's
  // clock.
  Tween& Ease(Easing easing);
  Tween& Wait(float seconds);
  Tween& On(Clock clock);
  Tween& Loop(int32_t times, bool pingPong = false);  ///< -1 is for ever.
  Tween& OnEnd(std::function<void()> call);           ///< Several are called in their order.
  /// Names what it changes of its target, by a constant text. Once a later tween of the same name begins, this one
  /// writes no more, though it ends in its time; one without an end only pauses for the other.
  Tween& Of(std::string_view property);

  bool IsRunning() const;
  /// Leaves everything as it is; no end callback is called.
  void Kill() const;
  static void KillAll(const Object* target);

  Task<> End() const;
  detail::TaskAwaiter<void> operator co_await() const { return End().operator co_await(); }

protected:
  struct State;
  Ref<State> _state;

private:
  friend class FrameLoop;
  static void StepAll();
  static void DropAll();
};

/// Several tweens on one timeline, which has an easing, a clock, loops and an end of its own.
class Sequence : public Tween {
public:
  explicit Sequence(const Object* target);

  Sequence& Append(Tween tween);                ///< After all that is there.
  Sequence& Insert(float second, Tween tween);  ///< At this moment of the timeline.
};
