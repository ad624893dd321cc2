/*
 * Checks the calendar rules for daily, weekly and monthly limits, the reading of dates, the
 * countdowns, and the waiting for a named lock. The calendar checks are plain calls with fixed
 * dates. Countdowns and locks move on with a frame loop, which the tests step by hand.
 */
#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "framework/time/CountDownTimer.h"
#include "framework/time/TimeUtility.h"
#include "framework/util/SyncObject.h"

TEST(TimeUtility, LimitsBeginAnewWithTheDayTheWeekAndTheMonth) {
  struct Case {
    TimeType type;
    DateTime stamp, current;
    bool isOver;
  };
  // What counts is whether both dates lie in the same day, week or month, not how far apart they
  // are: one minute can be enough, and the 9th of March and of April differ. Weeks begin on
  // Monday, here the 11th of March 2024. A stamp from a later period than the present is over too,
  // and a type outside the three is not.
  for (auto& [type, stamp, current, isOver] : {
           Case{TimeType::Day, {2024, 3, 9, 23, 59}, {2024, 3, 10}, true},
           {TimeType::Day, {2024, 3, 9, 0, 0}, {2024, 3, 9, 23, 0}, false},
           {TimeType::Day, {2024, 3, 9}, {2024, 4, 9}, true},
           {TimeType::Week, {2024, 3, 10, 23, 0}, {2024, 3, 10, 23, 59}, false},  // a Sunday
           {TimeType::Week, {2024, 3, 10, 23, 0}, {2024, 3, 11}, true},
           {TimeType::Week, {2024, 3, 11}, {2024, 3, 17, 23, 59}, false},
           {TimeType::Week, {2024, 4, 11}, {2024, 3, 11}, true},  // the clock was ahead
           {TimeType::Day, {2024, 4, 11}, {2024, 3, 11}, true},
           {TimeType::Month, {2024, 3, 31}, {2025, 3, 1}, true},
           {TimeType(3), {2024, 3, 31}, {2025, 3, 1}, false},
       }) {
    EXPECT_EQ(TimeUtility::IsTimeOver(type, stamp, current), isOver) << stamp.ToText() << " " << current.ToText();
  }
}

TEST(TimeUtility, WeeksBelongToTheYearOfTheirMonday) {
  // The number is the year times 100 plus the week. The 1st of January 2025 belongs to the week of
  // Monday, the 30th of December 2024, which is that year's 53rd, so it gives 202453.
  EXPECT_EQ(TimeUtility::GetWeekOfYearWithYear({2024, 1, 1}), 202401);
  EXPECT_EQ(TimeUtility::GetWeekOfYearWithYear({2024, 12, 31}), 202453);
  EXPECT_EQ(TimeUtility::GetWeekOfYearWithYear({2025, 1, 1}), 202453);
  EXPECT_EQ(TimeUtility::GetWeekOfYearWithYear({2023, 1, 1}), 202252);
}

TEST(TimeUtility, DaysChangeAtTheGivenHour) {
  const DateTime before(2024, 3, 10, 4, 59), at(2024, 3, 10, 5, 0), after(2024, 3, 10, 5, 1);
  // The later time comes first. With the change at 5, 4:59 still belongs to the 9th, so a single
  // minute makes a day, while 23 hours from 5:01 end at 4:01 and make none.
  EXPECT_EQ(TimeUtility::CalcElapsedDays(at, before, 5), 1);
  EXPECT_EQ(TimeUtility::CalcElapsedDays(after.AddHours(23), at, 5), 0);
  // The moment of the change itself counts as the next change; one minute later it is a day ahead.
  EXPECT_EQ(TimeUtility::CalcNextDateChangeTime(at, 5), at);
  EXPECT_EQ(TimeUtility::CalcNextDateChangeTime(after, 5), at.AddDays(1));
}

TEST(TimeUtility, ReadsTheDatesOfTables) {
  const DateTime noon(2024, 3, 10, 12);
  EXPECT_EQ(TimeUtility::ParseString("2024/03/10 12:00:00"), noon);
  EXPECT_EQ(TimeUtility::ParseString("2024-03-10 12:00:00"), noon);
  // ParseString answers an unknown form with the epoch, whereas ToDateTime throws. ToDateTime also
  // takes mixed separators, but not a date without its time.
  EXPECT_EQ(TimeUtility::ParseString("2024.03.10"), TimeUtility::UnixEpoch);
  EXPECT_EQ(TimeUtility::ToDateTime("2024\\03-10 12:00/00"), noon);
  EXPECT_THROW(TimeUtility::ToDateTime("2024-03-10"), std::invalid_argument);
}

TEST(TimeUtility, TellsWhatIsLeft) {
  // Nothing left and a negative rest both give an empty text. 3661 seconds are 3600 + 60 + 1, one
  // of each unit.
  for (auto [seconds, text] :
       {std::pair{0, ""}, {-5, ""}, {30, "0분30초"}, {3661, "1시간1분1초"}, {86400, "2일0시간"}}) {
    EXPECT_EQ(TimeUtility::GetRemainTimeString(seconds), text);
  }
}

TEST(CountDownTimer, CountsToOneAndThenEnds) {
  FrameLoop loop;
  auto timer = New<CountDownTimer>();
  std::vector<int32_t> seen, whole;
  timer->OnCountDown().Subscribe(timer.get(), [&](int32_t rest) { seen.push_back(rest); });
  // The subscription comes before the start, so the full 3 is heard as well.
  timer->StartBySeconds(3);
  timer->OnCompleted().Subscribe(timer.get(), [&] { seen.push_back(-1); });
  TimeUtility::CreateCountDownObservable(2.5, 1).Subscribe(timer.get(), [&](int32_t rest) { whole.push_back(rest); });
  // Six seconds in all, enough for both countdowns to end.
  for (int i = 0; i < 60; ++i) loop.Step(0.1);
  // After 1 comes the end, marked by -1, and no 0 is told.
  EXPECT_EQ(seen, (std::vector<int32_t>{3, 2, 1, -1}));
  // The rest is cut to whole numbers: 2.5, 1.5 and 0.5 give 2, 1 and 0, and the end adds another
  // 0.
  EXPECT_EQ(whole, (std::vector<int32_t>{2, 1, 0, 0}));
  EXPECT_EQ(timer->Value(), 1);

  timer->OnCountDown().Subscribe(timer.get(), [&](int32_t rest) { seen.push_back(rest); });
  // Neither the new subscription nor the second start adds anything to the four entries.
  timer->StartBySeconds(2);
  for (int i = 0; i < 60; ++i) loop.Step(0.1);
  EXPECT_EQ(seen.size(), 4u) << "it serves one countdown";
}

TEST(SyncObject, WhoComesSecondWaitsUntilTheNameIsFree) {
  FrameLoop loop;
  auto sync = New<SyncObject>();
  auto lock = sync->Lock("error 7");
  std::string log;
  ::Run([&]() -> Task<> { log += co_await sync->WaitUnlock("error 8") ? "waited " : "free "; }).Forget();
  ::Run([&]() -> Task<> { log += co_await sync->WaitUnlock("error 7") ? "waited " : "free "; }).Forget();
  loop.Step(0.1);
  // Nobody holds "error 8", so its caller goes on at once and gets false. The other one is still
  // waiting.
  EXPECT_EQ(log, "free ");
  lock.Dispose();
  loop.Step(0.1);
  // True tells the caller that it had to wait, so it can know that somebody else has dealt with
  // the same name.
  EXPECT_EQ(log, "free waited ");
}
