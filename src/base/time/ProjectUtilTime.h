#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"

/// Periods, weeks and how times are written. Dates are taken as they are: nothing here converts between zones.
namespace ProjectUtil {

/// An end exactly now has closed, a start exactly now has not started.
bool IsCloseTime(DateTime to, DateTime current);
bool IsCloseTime(DateTime to);  ///< By the server's clock.
bool IsStartTime(DateTime from, DateTime current);

std::string GetTimeFormat(DateTime time);
std::string GetTimeFormatShort(DateTime time);
std::string GetTimeFormatFull(DateTime time);

// What is left of a period, or that it is over.
std::string GetRemainTimeShort(TimeSpan timegap);  ///< The largest unit alone; days count the one under way.
std::string GetD_DayShort(TimeSpan timegap);
std::string GetRemainTime(TimeSpan timegap);
std::string GetRemainTimeSimple(TimeSpan timegap);  ///< Like a clock's display.
inline std::string GetRemainTimeShort(DateTime to, DateTime current) { return GetRemainTimeShort(to - current); }
inline std::string GetD_DayShort(DateTime to, DateTime current) { return GetD_DayShort(to - current); }
inline std::string GetRemainTime(DateTime to, DateTime current) { return GetRemainTime(to - current); }
inline std::string GetRemainTimeSimple(DateTime to, DateTime current) { return GetRemainTimeSimple(to - current); }
/// Always minutes and seconds.
std::string GetRemainTime(int32_t remainSec);

// A length of time in whole units.
std::string GetTimeString(TimeSpan timegap, bool showDay, bool showHour);
inline std::string GetTimeString(DateTime to, DateTime current, bool showDay, bool showHour) {
  return GetTimeString(to - current, showDay, showHour);
}
std::string GetTimeStringHour(TimeSpan timegap);
/// In Korean, whatever the player's language.
std::string ProcessRemainingTime(const std::string& baseText, int64_t remainingSeconds);

DateTime GetStartOfWeek(DateTime current, DayOfWeek startOfWeek);
/// The number of the week by its Monday; week 1 is that of the year's first Monday.
int32_t GetWeekOfYear(DateTime current);
/// The key of a league week: the year of its Monday, and its number.
std::pair<int32_t, int32_t> GetLeagueTime(DateTime current);
int32_t GetYearByStartOfWeek(DateTime current);
DateTime GetPreviousWeek(DateTime current);  ///< Its Monday.
DateTime GetNextWeek(DateTime current, DayOfWeek startOfWeek);
int32_t GetMonthlyWeek(DateTime current);

/// Waits, behind the connecting indicator, until the server's time is known; false where that takes too long.
Task<bool> CheckInternetTime(bool showError);
/// Whether the device has a way to the game's services.
bool IsNetworkable();

/// Whole thousands of a time stamp, as the cloud database keeps them.
inline int64_t ConvertTickForFirebaseBug(int64_t tick) { return tick / 1000 * 1000; }

}  // namespace ProjectUtil
