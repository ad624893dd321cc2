/*
 * Tells the time from the device's clocks or, while a SteppedCalendar lives, from a count of ticks
 * that grows with the frames and with Skip. Both ways of moving it end in MoveCalendar, which lets
 * the followers catch up. The counts are atomic because other threads read them; the list of
 * followers has a mutex.
 */
#include "engine/core/Calendar.h"

#include <time.h>

#include <atomic>
#include <mutex>
#include <stdexcept>
#include <vector>

#include "engine/core/FrameLoop.h"

namespace {
using CalendarTicks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::Second>>;

std::atomic<bool> isCalendarStepped = false;
// The skipped ticks are contained in the stepped ones as well.
std::atomic<int64_t> steppedTicks = 0, skippedTicks = 0;
// Where the stepped calendar began, on both of its clocks.
std::atomic<int64_t> firstSteppedTicks = 0;
std::atomic<Calendar::Moment> firstSteppedMoment;

std::mutex followersMutex;
std::vector<CalendarFollower*> calendarFollowers;

void MoveCalendar(TimeSpan span) {
  int64_t before = steppedTicks.fetch_add(span.Ticks);
  // Settles once if the move enters another second, however far it goes: from 2.9 to 3.1 seconds
  // it does, from 3.1 to 3.9 it doesn't.
  if (before / TimeSpan::Second != steppedTicks / TimeSpan::Second) Calendar::Settle();
}
}  // namespace

DateTime Calendar::UtcNow() {
  if (isCalendarStepped) return DateTime::FromTicks(steppedTicks, DateKind::Utc);
  auto sinceEpoch = std::chrono::duration_cast<CalendarTicks>(std::chrono::system_clock::now().time_since_epoch());
  return DateTime::FromUnixSeconds(0) + TimeSpan{sinceEpoch.count()};
}

int64_t Calendar::UnixSeconds() { return UtcNow().UnixSeconds(); }
int64_t Calendar::UnixMs() { return UtcNow().UnixMs(); }

Calendar::Moment Calendar::Steady() {
  if (!isCalendarStepped) return std::chrono::steady_clock::now();
  // Skipped time counts as sleep. After 5 seconds of frames and a skip of 60, SteadyThroughSleep
  // has moved by 65 seconds and this by 5.
  return SteadyThroughSleep() - CalendarTicks(skippedTicks);
}

Calendar::Moment Calendar::SteadyThroughSleep() {
  if (isCalendarStepped) return firstSteppedMoment.load() + CalendarTicks(steppedTicks - firstSteppedTicks);
  timespec sinceBoot{};
  // This clock goes on while the device is suspended.
  clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
  return Moment(std::chrono::seconds(sinceBoot.tv_sec) + std::chrono::nanoseconds(sinceBoot.tv_nsec));
}

bool Calendar::IsStepped() { return isCalendarStepped; }

void Calendar::Skip(TimeSpan span) {
  if (!isCalendarStepped) throw std::logic_error("only a SteppedCalendar can skip time");
  if (span.Ticks < 0) throw std::logic_error("the calendar doesn't go back");
  skippedTicks += span.Ticks;
  MoveCalendar(span);
}

void Calendar::SkipTo(DateTime date) { Skip(date - UtcNow()); }

void Calendar::Settle() {
  if (!isCalendarStepped) return;
  // Held during the calls, so no follower can be destroyed while it catches up. A `_catchUp` that
  // makes or destroys a follower would wait for this lock forever.
  std::lock_guard lock(followersMutex);
  for (auto* follower : calendarFollowers) follower->_catchUp();
}

SteppedCalendar::SteppedCalendar(FrameLoop& loop, DateTime start) {
  if (isCalendarStepped) throw std::logic_error("there is a stepped calendar already");
  steppedTicks = firstSteppedTicks = start.Ticks();
  skippedTicks = 0;
  // Must be read before the flag is set, while it still comes from the device's clock: the stepped
  // moments go on from there.
  firstSteppedMoment = Calendar::SteadyThroughSleep();
  isCalendarStepped = true;
  // Whole times are rounded, not the frames, whose errors would add up.
  loop.Do(Phase::Transfers, [last = TimeSpan::FromSeconds(Time::Now(Clock::Real))]() mutable {
    TimeSpan now = TimeSpan::FromSeconds(Time::Now(Clock::Real));
    MoveCalendar(now - std::exchange(last, now));
  });
}

SteppedCalendar::~SteppedCalendar() { isCalendarStepped = false; }

CalendarFollower::CalendarFollower(std::function<void()> catchUp) : _catchUp(std::move(catchUp)) {
  std::lock_guard lock(followersMutex);
  calendarFollowers.push_back(this);
}

CalendarFollower::~CalendarFollower() {
  std::lock_guard lock(followersMutex);
  std::erase(calendarFollowers, this);
}
