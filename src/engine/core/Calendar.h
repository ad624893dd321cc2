#pragma once
#include <chrono>
#include <cstdint>
#include <functional>

#include "engine/core/DateTime.h"

class FrameLoop;

/// The one source of dates and time-outs in this process: for `DateTime::UtcNow`, the embedded server and its clients.
/// It is the device's clock unless a `SteppedCalendar` lives. Any thread may read it.
namespace Calendar {
using Moment = std::chrono::steady_clock::time_point;

DateTime UtcNow();
int64_t UnixSeconds();
int64_t UnixMs();
/// For time-outs: it never goes back, whatever is done to the device's date, and rests while the device sleeps.
Moment Steady();
/// The same for what goes on meanwhile elsewhere, such as a server's time: it counts the sleep as well. Moments of the
/// two don't compare.
Moment SteadyThroughSleep();
bool IsStepped();

/// Moves a stepped calendar on at once, as for a device that sleeps: no frame passes, so waits and timers of the frame
/// loop stay as they are. Throws `std::logic_error` for the device's clock, and for a step back.
void Skip(TimeSpan span);
void SkipTo(DateTime date);

/// Lets all followers catch up with a stepped calendar.
void Settle();
}  // namespace Calendar

/// While it lives the calendar begins at a fixed date and follows the frames. An `Engine` that nobody plays has one; a
/// test with a bare frame loop makes its own:
///
///   SteppedCalendar calendar(loop);
///   Calendar::Skip(TimeSpan::FromDays(7));
class SteppedCalendar {
public:
  /// A Wednesday, and noon in Korea: far from the change of a day, a week or a month.
  static DateTime Start() { return {2027, 1, 6, 3, 0, 0, DateKind::Utc}; }

  explicit SteppedCalendar(FrameLoop& loop, DateTime start = Start());
  ~SteppedCalendar();
  SteppedCalendar(const SteppedCalendar&) = delete;
};

/// Keeps work on another thread in step with a stepped calendar, which would else run away from it. `catchUp` returns
/// when all that is due is done; it is called each second of the calendar, after a skip and after transfers.
class CalendarFollower {
public:
  explicit CalendarFollower(std::function<void()> catchUp);
  ~CalendarFollower();
  CalendarFollower(const CalendarFollower&) = delete;

private:
  friend void Calendar::Settle();
  std::function<void()> _catchUp;
};
