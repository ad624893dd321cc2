/*
 * Runs a device and its server on one engine whose calendar follows the frames instead of the real
 * clock. Await plays frames until a task ends, so the time that passes depends on the frames
 * alone. One test checks how this calendar runs, skips and gives way to the real one; the other
 * writes a diary of a few weeks and compares it between runs and seeds.
 */
#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/net/HttpRequest.h"
#include "engine/runtime/Engine.h"
#include "platform/Platform.h"
#include "services/Services.h"

namespace {
/// A phone and its server in one seeded run.
struct SeededPhone {
  // The members are built in the order they are declared: the engine before the services and the
  // platform, and the services before the platform, which needs their address.
  explicit SeededPhone(int32_t seed) : engine({.Headless = true, .Seed = seed}) {}

  Folder data;
  Engine engine;
  Services services{{.DataFolder = data / "server"}};
  Platform platform{{.Address = services.Address(), .Folder = data / "phone"}};

  template <class T>
  T Await(Task<T> task) {
    std::optional<T> result;
    Run([&]() -> Task<> { result = co_await task; }).Forget();
    // Gives up after 600 frames, about ten seconds of game time; value() then throws and ends the
    // test.
    for (int frame = 0; frame < 600 && !result; ++frame) engine.Play(0.017);
    return result.value();
  }
  std::string ServerTime() { return Await(HttpRequest{.Url = platform.TimeAddress}.SendAsync())->Body; }
};

/// Signs in, listens to a place and writes to it over weeks; tells what was heard, and in which frame.
std::string DiaryOfWeeks(int32_t seed) {
  SeededPhone phone(seed);
  std::string uid = phone.Await(phone.platform.Account->SignInGuestAsync())->Id, diary = uid;
  auto place = phone.platform.Database->Root().Child("1/userinfo").Child(uid).Child("Coin");
  // The frame goes into the diary with the value, so a stream that arrives one frame later already
  // counts as a difference.
  auto listener = place.OnValue([&](auto& now) { diary += Format(" {0}@{1}", now.Json(), Time::Frame()); });
  for (int week = 1; week <= 3; ++week) {
    phone.engine.Play(1);
    EXPECT_EQ(phone.Await(place.SetJsonAsync(std::to_string(week))), WriteResult::Done);
    // Nothing is written here. The key is taken so that the making of keys has to repeat with the
    // seed as well.
    diary += " " + place.Push().Key();
    Calendar::Skip(TimeSpan::FromDays(7));
  }
  return diary;
}
}  // namespace

TEST(SteppedCalendarTest, DeviceAndServerFollowTheFramesAndSkipTogether) {
  {
    SeededPhone phone(1);
    EXPECT_EQ(DateTime::UtcNow(), SteppedCalendar::Start());
    Time::SetScale(0);
    // The calendar moves on by 90 seconds although the game's time stands still.
    phone.engine.Play(90);
    EXPECT_EQ(DateTime::UtcNow().ToText(), "2027/01/06 03:01:30");
    Calendar::Skip(TimeSpan::FromDays(30));
    // Thirty days after 6 January is 5 February, and the server tells the same day, so the skip
    // reached it too.
    EXPECT_EQ(phone.ServerTime(), "2027-02-05T03:01:30.016Z");
    EXPECT_THROW(Calendar::SkipTo(SteppedCalendar::Start()), std::logic_error);
  }
  // With the engine gone the real clock is back; two seconds allow for the time between the two
  // readings. The real clock can't be skipped.
  EXPECT_NEAR(double(DateTime::UtcNow().UnixSeconds()), double(std::time(nullptr)), 2);
  EXPECT_THROW(Calendar::Skip(TimeSpan::FromHours(1)), std::logic_error);
}

TEST(SteppedCalendarTest, TheSameSeedGivesTheSameGameWithTheServerInIt) {
  std::string diary = DiaryOfWeeks(7);
  for (auto heard : {" 1@", " 2@", " 3@"}) EXPECT_TRUE(diary.contains(heard)) << "tokens and streams: " << diary;
  for (int again = 0; again < 3; ++again) EXPECT_EQ(DiaryOfWeeks(7), diary);
  EXPECT_NE(DiaryOfWeeks(8), diary);
}
