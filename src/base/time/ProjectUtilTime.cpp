/*
 * Writes spans and dates as localized text and answers questions about ends, starts and weeks,
 * often by a thin call into TimeUtility. Where a span is what remains of a period, the units are
 * tested from the largest down, and zero or less falls through to the text for an expired period.
 * The clock in App::Ntp() is read by the one-argument IsCloseTime and awaited by
 * CheckInternetTime; the other time functions work on the values they are given.
 */
#include "base/time/ProjectUtilTime.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/time/TimeUtility.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/device/Device.h"

namespace {
// Counts the hours of the whole span, where Hours() gives those beyond the full days: 1 day 2
// hours is 26 here. The ticks are divided before the cast, as they would not fit 32 bits.
int32_t WholeHours(TimeSpan span) { return int32_t(span.Ticks / TimeSpan::Hour); }
int32_t WholeMinutes(TimeSpan span) { return int32_t(span.Ticks / TimeSpan::Minute); }

std::string ToTheMinute(E_Localize format, DateTime time) {
  return Localize::GetWithArgs(format, time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute());
}

// Days are rounded up and hours down: 2 days 5 hours gives 3 days, 23 hours 59 minutes gives 23
// hours. A negative span fails both tests above the expiry check.
std::string LargestUnit(TimeSpan span, E_Localize days, E_Localize hours, E_Localize minutes) {
  if (span.Days() >= 1) return Localize::GetWithArgs(days, span.Days() + 1);
  if (WholeHours(span) >= 1) return Localize::GetWithArgs(hours, WholeHours(span));
  if (span.Ticks <= 0) return Localize::Get(E_Localize::PERIOD_EXPIRED);
  // With 40 seconds left this says 1 minute, so that a running period never reads as 0.
  return Localize::GetWithArgs(minutes, std::max(1, WholeMinutes(span)));
}
}  // namespace

bool ProjectUtil::IsCloseTime(DateTime to, DateTime current) { return TimeUtility::IsCloseTime(to, current); }
// The clock is in UTC and nothing is converted, so the end must be in UTC as well.
bool ProjectUtil::IsCloseTime(DateTime to) { return IsCloseTime(to, App::Ntp()->UtcNow()); }
bool ProjectUtil::IsStartTime(DateTime from, DateTime current) { return TimeUtility::IsStartTime(from, current); }

std::string ProjectUtil::GetTimeFormat(DateTime time) { return ToTheMinute(E_Localize::SAVE_DATA_TIME_FORMAT, time); }
std::string ProjectUtil::GetTimeFormatShort(DateTime time) {
  return ToTheMinute(E_Localize::DATA_TIME_FORMAT_SHORT, time);
}

std::string ProjectUtil::GetTimeFormatFull(DateTime time) {
  // With the format written here, 5 March 2024 at 9:07:03 becomes "24/3/5.09:07:03".
  return Localize::WithArgs(Localize::Get(E_Localize::DATA_TIME_FORMAT_FULL, "{0}/{1}/{2}.{3:D2}:{4:D2}:{5:D2}"),
                            time.Year() % 100, time.Month(), time.Day(), time.Hour(), time.Minute(), time.Second());
}

std::string ProjectUtil::GetRemainTimeShort(TimeSpan timegap) {
  return LargestUnit(timegap, E_Localize::REMAIN_TIME_FORMAT_DAY, E_Localize::REMAIN_TIME_FORMAT_HOUR,
                     E_Localize::REMAIN_TIME_FORMAT_MINUTE);
}

std::string ProjectUtil::GetD_DayShort(TimeSpan timegap) {
  return LargestUnit(timegap, E_Localize::TIME_FORMAT_DDAY_DAY, E_Localize::TIME_FORMAT_DDAY_HOUR,
                     E_Localize::TIME_FORMAT_DDAY_MINUTE);
}

// Days are not rounded up here, since the hours stand beside them: 1 day 3 hours gives 1 and 3.
std::string ProjectUtil::GetRemainTime(TimeSpan timegap) {
  if (timegap.Days() >= 1)
    return Localize::GetWithArgs(E_Localize::REMAIN_TIME_FORMAT_DAY_HOUR, timegap.Days(), timegap.Hours());
  if (WholeHours(timegap) >= 1) {
    return Localize::GetWithArgs(E_Localize::REMAIN_TIME_FORMAT_HOUR_MINUTE_SEC, WholeHours(timegap), timegap.Minutes(),
                                 timegap.Seconds());
  }
  if (timegap.Ticks <= 0) return Localize::Get(E_Localize::PERIOD_EXPIRED);
  return Localize::GetWithArgs(E_Localize::REMAIN_TIME_FORMAT_MINUTE_SEC, WholeMinutes(timegap), timegap.Seconds());
}

// Minutes run on past an hour, so 3725 seconds gives 62 and 5. Zero is written as 0 and 0, not as
// expired.
std::string ProjectUtil::GetRemainTime(int32_t remainSec) {
  return Localize::GetWithArgs(E_Localize::REMAIN_TIME_FORMAT_MINUTE_SEC, remainSec / 60, remainSec % 60);
}

std::string ProjectUtil::GetRemainTimeSimple(TimeSpan timegap) {
  // Exactly one hour is not above the limit and is written as 60 minutes 0 seconds.
  if (timegap.Ticks > TimeSpan::Hour) {
    return Localize::GetWithArgs(E_Localize::SIMPLE_TIME_FORMAT_HOUR_MINUTE, WholeHours(timegap), timegap.Minutes());
  }
  if (timegap.Ticks <= 0) return Localize::Get(E_Localize::PERIOD_EXPIRED);
  return Localize::GetWithArgs(E_Localize::SIMPLE_TIME_FORMAT_MINUTE_SEC, WholeMinutes(timegap), timegap.Seconds());
}

// A unit that is switched off flows into the next smaller one: 50 hours 10 minutes is 2 days with
// showDay, 50 hours 10 minutes with showHour alone, and 3010 minutes with neither. An empty span
// gives 0 minutes.
std::string ProjectUtil::GetTimeString(TimeSpan timegap, bool showDay, bool showHour) {
  if (showDay && timegap.Days() >= 1) return Localize::GetWithArgs(E_Localize::TIME_FORMAT_DAY, timegap.Days());
  if (showHour && WholeHours(timegap) >= 1) {
    return Localize::GetWithArgs(E_Localize::TIME_FORMAT_HOUR, WholeHours(timegap)) + " " +
           Localize::GetWithArgs(E_Localize::TIME_FORMAT_MINUTE, timegap.Minutes());
  }
  return Localize::GetWithArgs(E_Localize::TIME_FORMAT_MINUTE, WholeMinutes(timegap));
}

std::string ProjectUtil::GetTimeStringHour(TimeSpan timegap) { return GetTimeString(timegap, false, true); }

std::string ProjectUtil::ProcessRemainingTime(const std::string& baseText, int64_t remainingSeconds) {
  // The size is tested without its sign, so -7200 gives -2 hours. Division drops the rest: 7199
  // seconds is 1 hour.
  if (std::abs(remainingSeconds) >= 3600) return baseText + Format("{0}시간", remainingSeconds / 3600);
  if (std::abs(remainingSeconds) < 60) return baseText + "1분 이하";
  return baseText + Format("{0}분", remainingSeconds / 60);
}

DateTime ProjectUtil::GetStartOfWeek(DateTime current, DayOfWeek startOfWeek) {
  return TimeUtility::GetStartOfWeek(current, startOfWeek);
}

int32_t ProjectUtil::GetWeekOfYear(DateTime current) { return TimeUtility::GetWeekOfYear(current); }

std::pair<int32_t, int32_t> ProjectUtil::GetLeagueTime(DateTime current) {
  return {GetYearByStartOfWeek(current), GetWeekOfYear(current)};
}

// The Monday decides, so a week across New Year keeps one year and one league key: 1 January 2025
// belongs to the Monday of 30 December 2024 and gives 2024.
int32_t ProjectUtil::GetYearByStartOfWeek(DateTime current) {
  return GetStartOfWeek(current, DayOfWeek::Monday).Year();
}

DateTime ProjectUtil::GetPreviousWeek(DateTime current) { return TimeUtility::GetPreviousWeek(current); }

DateTime ProjectUtil::GetNextWeek(DateTime current, DayOfWeek startOfWeek) {
  return TimeUtility::GetNextWeek(current, startOfWeek);
}

int32_t ProjectUtil::GetMonthlyWeek(DateTime current) {
  DateTime firstOfMonth(current.Year(), current.Month(), 1);
  return current.WeekOfYear(WeekRule::FirstDay, DayOfWeek::Monday) -
         firstOfMonth.WeekOfYear(WeekRule::FirstFullWeek, DayOfWeek::Sunday) + 1;
}

// Sends no request itself; it only waits for one that is already under way. The indicator lives as
// long as the local variable, so both ways out take it down.
Task<bool> ProjectUtil::CheckInternetTime(bool showError) {
  const auto limit = float(GlobalConfigMaster::GetInt(E_GlobalConfig::MissionExceptionTime));
  Connecting connecting;
  // In real seconds: nothing can be tapped meanwhile, and a fight behind a window stands still.
  if (co_await WhenAny(Until([] { return App::Ntp()->IsCached(); }), Delay(limit, Clock::Real)) == 0) co_return true;
  // The window is not awaited: the caller gets its false while the message is still open.
  if (showError) PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();
  co_return false;
}

bool ProjectUtil::IsNetworkable() {
  auto& platform = App::Services().Platform;
  // Without a platform service the answer is false, and the address is not touched.
  return platform && Device::CanReach(platform->TimeAddress);
}
