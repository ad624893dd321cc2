/*
 * Converts dates to and from texts, numbers and periods. The week methods build on GetStartOfWeek,
 * which steps back to the first day and cuts off the time, so that all moments of a week yield the
 * same date. The day counts take the hour at which a day changes instead.
 */
#include "framework/time/TimeUtility.h"

#include <cmath>
#include <stdexcept>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "framework/GameServices.h"

DateTime TimeUtility::FromUnixTimeInCurrentTimeZone(int64_t seconds) {
  DateTime now = DateTime::UtcNow();
  return FromUnixTime(seconds) + (now.ToLocal() - now);
}

int32_t TimeUtility::ConvertDayOfWeekToCustomNumber(DayOfWeek day) {
  constexpr const char* names[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};
  // Sunday, 0 in the enum, becomes (0 + 6) % 7 + 1 = 7, and Monday (1 + 6) % 7 + 1 = 1.
  const int32_t number = (int32_t(day) + 6) % 7 + 1;
  Log(LogLevel::Debug, Format("{0} : {1}", names[number - 1], number));
  return number;
}

int32_t TimeUtility::GetTimeStringToInt(DateTime time) { return time.Year() * 10000 + time.Month() * 100 + time.Day(); }

DateTime TimeUtility::ParseString(const std::string& date) {
  if (auto time = DateTime::Parse(date, "yyyy/MM/dd HH:mm:ss")) return *time;
  LogError("cant parsing end date : " + date);
  if (auto time = DateTime::Parse(date, "yyyy-MM-dd HH:mm:ss")) return *time;
  LogError("2 cant parsing end date : " + date);
  return DateTime(1970, 1, 1);
}

DateTime TimeUtility::ToDateTime(std::string text) {
  // "2024-03-10 05:06:07" becomes "20240310050607", so one format is enough for all separators.
  std::erase_if(text, [](char c) { return ReplacedChar.contains(c); });
  if (auto time = DateTime::Parse(text, "yyyyMMddHHmmss")) return *time;
  throw std::invalid_argument("this is no date: " + text);
}

bool TimeUtility::IsTimeOver(TimeType type, DateTime stamp, DateTime current) {
  switch (type) {
    // The year counts too, or March of one year would pass for March of the next.
    case TimeType::Month: return stamp.Month() != current.Month() || stamp.Year() != current.Year();
    case TimeType::Week: return GetStartOfWeek(stamp, DayOfWeek::Monday) != GetStartOfWeek(current, DayOfWeek::Monday);
    case TimeType::Day: return stamp.Date() != current.Date();
  }
  return false;
}

DateTime TimeUtility::GetStartOfWeek(DateTime current, DayOfWeek startOfWeek) {
  // Adding 7 keeps the remainder from going negative: for a Sunday and weeks from Monday, (0 - 1 +
  // 7) % 7 steps back 6 days.
  return current.AddDays(-((int32_t(current.DayOfWeek()) - int32_t(startOfWeek) + 7) % 7)).Date();
}

DateTime TimeUtility::GetNextWeek(DateTime current, DayOfWeek startOfWeek) {
  return GetStartOfWeek(current.AddDays(7), startOfWeek);
}

DateTime TimeUtility::GetPreviousWeek(DateTime current) {
  return GetStartOfWeek(current.AddDays(-7), DayOfWeek::Monday);
}

int32_t TimeUtility::GetWeekOfYear(DateTime current) {
  // Going by the Monday keeps a week whole across New Year: 1 January 2023, a Sunday, belongs to
  // 26 December 2022 and gives 52.
  return GetStartOfWeek(current, DayOfWeek::Monday).WeekOfYear(WeekRule::FirstFullWeek, DayOfWeek::Monday);
}

int32_t TimeUtility::GetWeekOfYearWithYear(DateTime current) {
  int32_t week = GetWeekOfYear(current);
  if (GameServices::Current().Setting("WeekYearBugfixRollBack", 0) == 1) return week;
  // The year must come from the same Monday as the week: 1 January 2023 gives 202252, not 202352.
  return GetStartOfWeek(current, DayOfWeek::Monday).Year() * 100 + week;
}

int32_t TimeUtility::GetMonthlyWeek(DateTime current) {
  // 1 March 2024 is a Friday; its Monday is 26 February, so it gives (26 - 1) / 7 + 1 = 4.
  return (GetStartOfWeek(current, DayOfWeek::Monday).Day() - 1) / 7 + 1;
}

int32_t TimeUtility::CalcElapsedDays(DateTime target, DateTime init, int32_t dateChangeHour) {
  // Starting the count at the change hour moves the border between days there: with hour 5, 04:59
  // and 05:00 of one date are a day apart.
  DateTime base(1970, 1, 1, dateChangeHour);
  return (target - base).Days() - (init - base).Days();
}

DateTime TimeUtility::CalcNextDateChangeTime(DateTime target, int32_t dateChangeHour) {
  DateTime change = target.Date().AddHours(dateChangeHour);
  // With hour 5, 04:00 and 05:00 both give 05:00 of that date, 06:00 that of the next.
  return target > change ? change.AddDays(1) : change;
}

std::string TimeUtility::GetRemainTimeString(TimeSpan rest) {
  if (rest.TotalDays() >= 1) {
    return Format("{0}일{1}시간", int32_t(std::floor(float(rest.TotalDays()))) + 1, rest.Hours());
  }
  if (rest.TotalHours() >= 1) {
    return Format("{0}시간{1}분{2}초", int32_t(rest.TotalHours()), rest.Minutes(), rest.Seconds());
  }
  // Half a second still gives "0분0초"; zero and negative spans give the empty text.
  if (rest.Ticks > 0) return Format("{0}분{1}초", int32_t(rest.TotalMinutes()), rest.Seconds());
  return "";
}

std::string TimeUtility::GetRemainTimeString(int32_t seconds) {
  return GetRemainTimeString(TimeSpan::FromSeconds(seconds));
}
