/*
 * Checks DateTime's limits, calendar, week numbers, parsing and changes between UTC and local
 * time. Parse with a pattern takes texts that fit it exactly; without one it accepts several
 * common forms and reads a text that names no zone as local time. Tests that depend on the local
 * zone hold a Zone, which sets it for the whole process until the test ends.
 */
#include "engine/core/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {
/// Puts the device into another time zone for a test.
struct Zone {
  // tzset makes the C library take up the changed variable. Offsets in TZ count westwards, so
  // KST-9 is nine hours ahead of UTC.
  explicit Zone(const char* name) { setenv("TZ", name, 1), tzset(); }
  ~Zone() { unsetenv("TZ"), tzset(); }
};
}  // namespace

TEST(DateTime, CountsFromTheFirstYearAndHoldsAtItsEnds) {
  DateTime never, now = DateTime::UtcNow();
  EXPECT_EQ(never, DateTime(1, 1, 1));
  EXPECT_LT(never.AddHours(24), now);
  EXPECT_GT((now - never).TotalDays(), 700000);
  EXPECT_EQ(never.AddDays(-1), never);
  EXPECT_EQ(DateTime::FromUnixMs(INT64_MAX).Year(), 9999);
  // Ticks are 100 ns long: 719162 days of 864000000000 each.
  EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621355968000000000);
}

TEST(DateTime, KnowsTheCalendar) {
  DateTime date(2024, 12, 31, 23, 59, 58);
  EXPECT_EQ(date.DayOfYear(), 366);
  EXPECT_EQ(date.DayOfWeek(), DayOfWeek::Tuesday);
  EXPECT_EQ(date.Date(), DateTime(2024, 12, 31));
  EXPECT_EQ(date.AddSeconds(2.5).ToText("yyyy-MM-dd HH:mm:ss.fff"), "2025-01-01 00:00:00.500");
  EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
}

TEST(DateTime, NumbersWeeksByEitherRule) {
  // By FirstFullWeek the days before the year's first Monday belong to the last week of the old
  // year: 2026-01-04, a Sunday, is in week 52 and the Monday after it in week 1. By FirstDay week
  // 1 begins on 1 January, however short it is.
  for (auto [date, fullWeek, firstDay] : std::initializer_list<std::tuple<DateTime, int, int>>{
           {{2024, 1, 1}, 1, 1},
           {{2024, 12, 30}, 53, 53},
           {{2025, 1, 1}, 53, 1},  // its week began in the old year
           {{2025, 12, 29}, 52, 53},
           {{2026, 1, 4}, 52, 1},
           {{2026, 1, 5}, 1, 2},
           {{2023, 1, 1}, 52, 1},
       }) {
    EXPECT_EQ(date.WeekOfYear(WeekRule::FirstFullWeek, DayOfWeek::Monday), fullWeek) << date.ToText();
    EXPECT_EQ(date.WeekOfYear(WeekRule::FirstDay, DayOfWeek::Monday), firstDay) << date.ToText();
  }
}

TEST(DateTime, ReadsExactPatterns) {
  EXPECT_EQ(DateTime::Parse("2024/03/10 12:00:01", "yyyy/MM/dd HH:mm:ss"), DateTime(2024, 3, 10, 12, 0, 1));
  EXPECT_EQ(DateTime::Parse("20240310120001", "yyyyMMddHHmmss"), DateTime(2024, 3, 10, 12, 0, 1));
  for (const char* text : {"2024-03-10 12:00:00", "2024/3/10 12:00:00", "2024/03/10 12:00:00 ", "2024/13/10 12:00:00",
                           "2024/03/10 24:00:00", "2024/03/10", ""}) {
    EXPECT_FALSE(DateTime::Parse(text, "yyyy/MM/dd HH:mm:ss")) << text;
  }
}

TEST(DateTime, ReadsWhatServersAndPeopleWrite) {
  Zone seoul("KST-9");
  DateTime expected(2026, 12, 26, 7, 23, 4);
  for (const char* text : {"2026-12-26T07:23:04Z", "2026-12-26T07:23:04.000+00:00", "Sat, 26 Dec 2026 07:23:04 GMT",
                           "2026-12-26 16:23:04", "12/26/2026 4:23:04 PM", "Sat Dec 26 16:23:04 2026",
                           "2026/12/26 02:23:04 -0500", " 26 December 2026 16:23:04\n"}) {
    auto date = DateTime::Parse(text);
    ASSERT_TRUE(date) << text;
    EXPECT_EQ(date->ToUtc(), expected) << text;
  }
  for (const char* text : {"", "soon", "12:30", "2026-12", "2026-02-30", "<html>", "1.2.3.4", "26-12-26"}) {
    EXPECT_FALSE(DateTime::Parse(text)) << text;
  }
}

TEST(DateTime, ChangesBetweenClocks) {
  Zone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
  DateTime summer = DateTime::FromUnixSeconds(1720000000);  // 2024-07-03 09:46:40 UTC
  EXPECT_EQ(summer.ToLocal().Hour(), 11);
  EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
  EXPECT_EQ(summer.ToLocal().UnixSeconds(), 1720000000);
  // The clock jumps from 2 to 3 that night, so 4:00 is two hours ahead of UTC and 1:30 just one.
  EXPECT_EQ(DateTime(2024, 3, 31, 4, 0, 0, DateKind::Local).ToUtc(), DateTime(2024, 3, 31, 2));
  EXPECT_EQ(DateTime(2024, 3, 31, 1, 30, 0, DateKind::Local).ToUtc(), DateTime(2024, 3, 31, 0, 30));
  // -1.5 s is cut towards zero, not down to -2.
  EXPECT_EQ(DateTime::FromUnixMs(-1500).UnixSeconds(), -1);
}
