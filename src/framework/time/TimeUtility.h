#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Enum.h"
#include "framework/time/CountDownObservable.h"

/// The periods after which limits begin anew.
ENUM(TimeType, Day, Week, Month)

/// Dates as the game's rules count them. All take the times as they are: the callers pass UTC of the server-corrected
/// clock, so days, weeks (from Monday) and months begin at 00:00 UTC.
struct TimeUtility {
  using TimeType = ::TimeType;

  static inline const DateTime UnixEpoch = DateTime::FromUnixSeconds(0);
  /// What `ToDateTime` passes over.
  static constexpr std::string_view ReplacedChar = " -:/\\";

  static DateTime FromUnixTime(int64_t seconds) { return DateTime::FromUnixSeconds(seconds); }
  static DateTime FromUnixTimeMs(int64_t milliseconds) { return DateTime::FromUnixMs(milliseconds); }
  static int64_t ConvertUnixMsToSec(int64_t milliseconds) { return milliseconds / 1000; }
  /// For showing: moved by the offset that the device's time zone has today.
  static DateTime FromUnixTimeInCurrentTimeZone(int64_t seconds);
  static int64_t ToUnixTime(DateTime time) { return time.ToUtc().UnixSeconds(); }
  static int64_t ToUnixTimeMs(DateTime time) { return time.ToUtc().UnixMs(); }
  /// Monday is 1, Sunday 7.
  static int32_t ConvertDayOfWeekToCustomNumber(DayOfWeek day);
  /// 10 March 2024 is 20240310.
  static int32_t GetTimeStringToInt(DateTime time);

  /// Dates of tables, with "/" or "-" between their parts. Others are reported and read as 1970.
  static DateTime ParseString(const std::string& date);
  /// Digits with separators between them, "yyyyMMddHHmmss" without. Throws `std::invalid_argument` for others.
  static DateTime ToDateTime(std::string text);

  static bool IsRangeDateTime(DateTime target, DateTime from, DateTime to) { return from <= target && target <= to; }
  /// A start exactly now has not started, an end exactly now has closed.
  static bool IsStartTime(DateTime from, DateTime current) { return current > from; }
  static bool IsCloseTime(DateTime to, DateTime current) { return current >= to; }
  /// Whether a new period has begun since the stamp.
  static bool IsTimeOver(TimeType type, DateTime stamp, DateTime current);

  static DateTime GetStartOfWeek(DateTime current, DayOfWeek startOfWeek);
  static DateTime GetNextWeek(DateTime current, DayOfWeek startOfWeek);
  static DateTime GetPreviousWeek(DateTime current);
  /// The number of the week, by the Monday that begins it; week 1 is that of the year's first Monday.
  static int32_t GetWeekOfYear(DateTime current);
  /// The same behind the year of that Monday: 202401. The setting `WeekYearBugfixRollBack` 1 leaves the year out.
  static int32_t GetWeekOfYearWithYear(DateTime current);
  /// The week of the month, by its Monday: the month's first Monday begins week 1.
  static int32_t GetMonthlyWeek(DateTime current);

  /// How often the day has changed, at this hour, from one time to the other.
  static int32_t CalcElapsedDays(DateTime target, DateTime init, int32_t dateChangeHour);
  /// The next change of the day that isn't before the target.
  static DateTime CalcNextDateChangeTime(DateTime target, int32_t dateChangeHour);

  /// "2일5시간", "3시간0분7초", "0분30초"; empty for nothing left. The days count the one under way.
  static std::string GetRemainTimeString(TimeSpan rest);
  static std::string GetRemainTimeString(DateTime to, DateTime current) { return GetRemainTimeString(to - current); }
  static std::string GetRemainTimeString(int32_t seconds);
  static CountDownObservable CreateCountDownObservable(double seconds, int32_t interval) {
    return {seconds, float(interval)};
  }
};
