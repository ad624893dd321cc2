#pragma once
#include <compare>
#include <cstdint>

#include "engine/core/Numbers.h"

/// A length of time in ticks of 100 ns; negative where the end lies before the start. `Hours()`, `Minutes()` … are the
/// parts of a clock's display, `TotalHours()` … the whole length in that unit.
struct TimeSpan {
  static constexpr int64_t Millisecond = 10'000, Second = 1000 * Millisecond, Minute = 60 * Second, Hour = 60 * Minute,
                           Day = 24 * Hour;

  int64_t Ticks = 0;

  static TimeSpan FromSeconds(double seconds) { return {RoundEven64(seconds * Second)}; }
  static constexpr TimeSpan FromMinutes(int64_t minutes) { return {minutes * Minute}; }
  static constexpr TimeSpan FromHours(int64_t hours) { return {hours * Hour}; }
  static constexpr TimeSpan FromDays(int64_t days) { return {days * Day}; }

  constexpr int32_t Days() const { return int32_t(Ticks / Day); }
  constexpr int32_t Hours() const { return int32_t(Ticks / Hour % 24); }
  constexpr int32_t Minutes() const { return int32_t(Ticks / Minute % 60); }
  constexpr int32_t Seconds() const { return int32_t(Ticks / Second % 60); }

  constexpr double TotalDays() const { return double(Ticks) / Day; }
  constexpr double TotalHours() const { return double(Ticks) / Hour; }
  constexpr double TotalMinutes() const { return double(Ticks) / Minute; }
  constexpr double TotalSeconds() const { return double(Ticks) / Second; }

  constexpr TimeSpan operator-() const { return {-Ticks}; }
  constexpr TimeSpan operator+(TimeSpan o) const { return {Ticks + o.Ticks}; }
  constexpr TimeSpan operator-(TimeSpan o) const { return {Ticks - o.Ticks}; }
  constexpr auto operator<=>(const TimeSpan&) const = default;
};
