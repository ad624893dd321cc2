#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/TimeSpan.h"

enum class DateKind : uint8_t { Unspecified, Utc, Local };
enum class DayOfWeek : uint8_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
/// Which week of a year is its first: the one with 1 January, or the first whole one. Days before it belong to the last
/// week of the year before.
enum class WeekRule : uint8_t { FirstDay, FirstFullWeek };

/// A date with its time of day in ticks of 100 ns since the start of year 1. A new one is that start, which stands for
/// "never". The kind tells whose clock the date was read from: only `ToUtc` and `ToLocal` heed it, comparisons and
/// differences don't. Results beyond year 1 to 9999 stop at its ends.
class DateTime {
public:
  constexpr DateTime() = default;
  /// Throws `std::out_of_range` where the calendar has no such date.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           DateKind kind = DateKind::Unspecified);
  static bool IsValid(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static DateTime FromTicks(int64_t ticks, DateKind kind = DateKind::Unspecified);
  static DateTime FromUnixSeconds(int64_t seconds);
  static DateTime FromUnixMs(int64_t milliseconds);

  /// The device's clock, or the stepped `Calendar`. Game rules ask the server-corrected one instead.
  static DateTime UtcNow();
  static DateTime Now() { return UtcNow().ToLocal(); }

  /// Reads a text that follows a pattern exactly: yyyy MM M dd d HH H mm m ss s fff, everything else as it stands.
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern,
                                       DateKind kind = DateKind::Unspecified);
  /// Reads the common forms of servers and people ("2026-12-26T07:23:04Z", "Sat, 26 Dec 2026 07:23:04 GMT",
  /// "2026/12/26 7:23", "12/26/2026"). With a time zone the result is UTC, without one it is local.
  static std::optional<DateTime> Parse(std::string_view text);

  /// Prints by a pattern of the above, and of ddd dddd MMM for English names.
  std::string ToText(std::string_view pattern = "yyyy/MM/dd HH:mm:ss") const;

  int64_t Ticks() const { return _ticks; }
  DateKind Kind() const { return _kind; }

  int32_t Year() const;
  int32_t Month() const;
  int32_t Day() const;
  int32_t Hour() const { return TimeOfDay().Hours(); }
  int32_t Minute() const { return TimeOfDay().Minutes(); }
  int32_t Second() const { return TimeOfDay().Seconds(); }
  DateTime Date() const { return FromTicks(_ticks - TimeOfDay().Ticks, _kind); }
  TimeSpan TimeOfDay() const { return {_ticks % TimeSpan::Day}; }
  ::DayOfWeek DayOfWeek() const { return ::DayOfWeek((_ticks / TimeSpan::Day + 1) % 7); }
  int32_t DayOfYear() const;
  int32_t WeekOfYear(WeekRule rule, ::DayOfWeek firstDay) const;

  DateTime AddDays(double days) const { return *this + TimeSpan::FromSeconds(days * 86400); }
  DateTime AddHours(double hours) const { return *this + TimeSpan::FromSeconds(hours * 3600); }
  DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const { return *this + -span; }
  TimeSpan operator-(DateTime other) const { return {_ticks - other._ticks}; }

  bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
  auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }

  /// The same moment on the other clock, by the device's time zone. Of the unspecified kind, `ToUtc` takes a local date
  /// and `ToLocal` one in UTC.
  DateTime ToUtc() const;
  DateTime ToLocal() const;

  /// Since 1970-01-01 UTC, cut towards zero.
  int64_t UnixSeconds() const;
  int64_t UnixMs() const;

private:
  int64_t _ticks = 0;
  DateKind _kind = DateKind::Unspecified;
};
