/*
 * Does the calendar arithmetic of `DateTime` on a single count of ticks: the parts of a date are
 * worked out from it on demand through `DateOf`, and `TicksOf` leads back. Results of sums and
 * conversions pass through `FromTicks`, which holds them within years 1 to 9999. The zone of the
 * device comes in only through `ZoneTicks`.
 */
#include "engine/core/DateTime.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <stdexcept>
#include "engine/core/Calendar.h"

namespace {
using namespace std::chrono;

// The first tick that is out of range; the last valid one is `EndTicks - 1`.
constexpr int64_t EndTicks = 3'155'378'976'000'000'000;      // the start of year 10000
constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;  // 1970-01-01
constexpr sys_days FirstDay = year(1) / January / 1;

year_month_day DateOf(int64_t ticks) { return FirstDay + days(ticks / TimeSpan::Day); }
int64_t TicksOf(year_month_day date) { return (sys_days(date) - FirstDay).count() * TimeSpan::Day; }

/// What the device's zone adds to UTC at a moment given in UTC.
int64_t ZoneTicks(int64_t ticks) {
  time_t seconds = (ticks - UnixEpochTicks) / TimeSpan::Second;
  tm local{};
  return localtime_r(&seconds, &local) ? local.tm_gmtoff * TimeSpan::Second : 0;
}
}  // namespace

bool DateTime::IsValid(int year, int month, int day, int hour, int minute, int second) {
  year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  return year >= 1 && year <= 9999 && month > 0 && day > 0 && date.ok() && hour >= 0 && hour < 24 && minute >= 0 &&
         minute < 60 && second >= 0 && second < 60;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateKind kind) : _kind(kind) {
  if (!IsValid(year, month, day, hour, minute, second)) throw std::out_of_range("no such date");
  _ticks = TicksOf({std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)}) +
           hour * TimeSpan::Hour + minute * TimeSpan::Minute + second * TimeSpan::Second;
}

DateTime DateTime::FromTicks(int64_t ticks, DateKind kind) {
  DateTime result;
  result._ticks = std::clamp<int64_t>(ticks, 0, EndTicks - 1);
  result._kind = kind;
  return result;
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
  // Clamping before the multiplication keeps the product within 64 bits; `FromTicks` then cuts the
  // sum to the calendar.
  constexpr int64_t most = EndTicks / TimeSpan::Second;
  return FromTicks(UnixEpochTicks + std::clamp(seconds, -most, most) * TimeSpan::Second, DateKind::Utc);
}

DateTime DateTime::FromUnixMs(int64_t milliseconds) {
  constexpr int64_t most = EndTicks / TimeSpan::Millisecond;
  return FromTicks(UnixEpochTicks + std::clamp(milliseconds, -most, most) * TimeSpan::Millisecond, DateKind::Utc);
}

DateTime DateTime::UtcNow() { return Calendar::UtcNow(); }

int32_t DateTime::Year() const { return int(DateOf(_ticks).year()); }
int32_t DateTime::Month() const { return int32_t(unsigned(DateOf(_ticks).month())); }
int32_t DateTime::Day() const { return int32_t(unsigned(DateOf(_ticks).day())); }

int32_t DateTime::DayOfYear() const {
  return int32_t((_ticks - TicksOf(DateOf(_ticks).year() / January / 1)) / TimeSpan::Day) + 1;
}

// `weekStart` is the day of the year on which the date's week began. With weeks from Sunday,
// Thursday 2026-01-01 has -4 and Sunday 2026-01-04 has 3. By `FirstDay` these are weeks (-4 + 6) /
// 7 + 1 = 1 and (3 + 6) / 7 + 1 = 2. By `FirstFullWeek` the Sunday is in week 1, and the Thursday
// takes the week of 2025-12-31, which is 52.
int32_t DateTime::WeekOfYear(WeekRule rule, ::DayOfWeek firstDay) const {
  int day = DayOfYear() - 1;
  int sinceFirstDay = (int(DayOfWeek()) - int(firstDay) + 7) % 7;
  int weekStart = day - sinceFirstDay;  // counted from 1 January; negative where the week began before
  if (rule == WeekRule::FirstDay) return (weekStart + 6) / 7 + 1;
  if (weekStart >= 0) return weekStart / 7 + 1;
  // Year 1 has no year before it to ask.
  if (Year() == 1) return 1;
  return DateTime(Year() - 1, 12, 31).WeekOfYear(rule, firstDay);
}

DateTime DateTime::operator+(TimeSpan span) const {
  // The span is limited first, so that the sum can't overflow before `FromTicks` clamps it.
  return FromTicks(_ticks + std::clamp(span.Ticks, -EndTicks, EndTicks), _kind);
}

DateTime DateTime::ToUtc() const {
  if (_kind == DateKind::Utc) return *this;
  // The first guess may lie on the other side of a change to or from summer time.
  int64_t utc = _ticks - ZoneTicks(_ticks - ZoneTicks(_ticks));
  return FromTicks(utc, DateKind::Utc);
}

DateTime DateTime::ToLocal() const {
  if (_kind == DateKind::Local) return *this;
  return FromTicks(_ticks + ZoneTicks(_ticks), DateKind::Local);
}

// Going through `ToUtc` means that a date of the unspecified kind counts as local here.
int64_t DateTime::UnixSeconds() const { return (ToUtc()._ticks - UnixEpochTicks) / TimeSpan::Second; }
int64_t DateTime::UnixMs() const { return (ToUtc()._ticks - UnixEpochTicks) / TimeSpan::Millisecond; }
