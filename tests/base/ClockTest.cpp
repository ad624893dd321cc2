/*
 * Checks the game's clock against a time server that is just a file, and the texts and league
 * weeks made from times. NTP takes the time from the last good answer and runs on from there;
 * without one it keeps to the device or the game server. Tests write the file with Answer and move
 * time with Calendar::Skip or engine.Play, so nothing really waits.
 */
#include "base/BaseFixture.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/time/UnixTime.h"
#include "platform/Platform.h"

/// The time server is a file.
struct ServerClockTest : BaseTest {
  // The same object serves the test and the game's services, so code that asks App for the time
  // sees what the test has set up.
  Ref<NTP> ntp = App::Services().Ntp = New<NTP>();
  std::string server = Files::HomeFolder() + "/time";

  ServerClockTest() {
    // The address points to the home folder, where a request for the time finds the file. Until
    // Answer is called there is none, which makes the server silent.
    App::Services().Platform = std::make_shared<Platform>(
        Platform::Options{.Address = "file://" + Files::HomeFolder(), .Folder = Files::HomeFolder()});
  }
  void Answer(std::string_view text) { ASSERT_TRUE(Files::Write(server, text)); }
};

TEST_F(ServerClockTest, RunsOnFromTheLastGoodAnswer) {
  EXPECT_EQ(ntp->UtcNow(), DateTime::UtcNow());
  EXPECT_FALSE(ntp->IsValid());

  const DateTime told(2030, 5, 1, 12, 0, 0, DateKind::Utc);
  Answer("2030-05-01T12:00:00Z\n");
  ntp->Start();
  Calendar::Skip(TimeSpan::FromSeconds(1.9));
  EXPECT_TRUE(ntp->IsValid());
  // Of the 1.9 seconds, whole seconds keep 1 and milliseconds keep 1900: the fraction is cut, not
  // rounded.
  EXPECT_EQ(ntp->UnixTime(), told.UnixSeconds() + 1);
  EXPECT_EQ(ntp->UnixTimeMs(), told.UnixMs() + 1900);
  EXPECT_EQ(UnixTime::Now(), told.UnixSeconds() + 1);

  for (auto nonsense : {"", "<html>Not found</html>"}) {
    Answer(nonsense);
    // The two requests differ in failure: GetTimeAsync leaves the validity as it was, while
    // GetTimestamp reports false and takes it away. In the second round it is already gone, hence
    // the comparison with the earlier value. The time itself runs on from the last good answer in
    // both.
    bool wasValid = ntp->IsValid();
    ntp->GetTimeAsync().Forget();
    EXPECT_EQ(ntp->IsValid(), wasValid);

    std::optional<bool> outcome;
    ntp->GetTimestamp([&](bool success, auto) { outcome = success; });
    EXPECT_EQ(outcome, false);
    EXPECT_FALSE(ntp->IsValid());
    EXPECT_EQ(ntp->UnixTimeMs(), told.UnixMs() + 1900);
  }
}

TEST_F(ServerClockTest, KeepsToTheGameServerWhileTheTimeServerIsSilent) {
  const int64_t told = DateTime::UtcNow().UnixSeconds() - 40 * 86400;  // the device's date is ahead
  UnixTime::SetNow(told);
  ntp->Start();
  Calendar::Skip(TimeSpan::FromHours(8));
  EXPECT_FALSE(ntp->IsValid());
  // Eight hours are 28800 seconds on top of the game server's time. The 40 days by which the
  // device differs must not show.
  EXPECT_EQ(ntp->UnixTime(), told + 8 * 3600);
}

TEST_F(ServerClockTest, IsWaitedForBehindTheIndicatorButNotForEver) {
  Time::SetScale(0);  // as behind a window that hides a fight
  auto inVain = ProjectUtil::CheckInternetTime(false);
  // 9.9 seconds are not enough and 10.1 are, so the limit lies at about ten. As the scale is 0,
  // the wait can't be counting scaled game time.
  engine.Play(9.9);
  EXPECT_FALSE(inVain.IsDone());
  EXPECT_EQ(ConnectingCounter::ConnectCount(), 1);
  engine.Play(0.2);
  EXPECT_TRUE(inVain.IsDone());
  EXPECT_EQ(ConnectingCounter::ConnectCount(), 0);
  Time::SetScale(1);

  auto answered = ProjectUtil::CheckInternetTime(false);
  Answer("2030-05-01T12:00:00Z");
  ntp->Start();
  engine.Play(0.1);
  EXPECT_TRUE(answered.IsDone());
}

using TimeTextTest = BaseTest;

TEST_F(TimeTextTest, EachFormPicksItsUnits) {
  struct Row {
    int64_t seconds;
    const char *brief, *full, *simple, *length;
  };
  // The brief form counts a begun minute or day as a whole one more, so 86400 seconds give "2d",
  // but cuts hours: 3725 give "1h". The simple form stays with hours, so 104400 seconds are "29h
  // 0m" and not "1d 5h". The length has no "Ended" and keeps the sign: -90 seconds are "-1m".
  for (auto row : {Row{0, "Ended", "Ended", "Ended", "0m"},
                   {-90, "Ended", "Ended", "Ended", "-1m"},
                   {30, "1m", "0m 30s", "0m 30s", "0m"},
                   {3600, "1h", "1h 0m 0s", "60m 0s", "1h 0m"},
                   {3725, "1h", "1h 2m 5s", "1h 2m", "1h 2m"},
                   {86400, "2d", "1d 0h", "24h 0m", "1d"},
                   {104400, "2d", "1d 5h", "29h 0m", "1d"}}) {
    TimeSpan span{row.seconds * TimeSpan::Second};
    EXPECT_EQ(ProjectUtil::GetRemainTimeShort(span), row.brief);
    EXPECT_EQ(ProjectUtil::GetRemainTime(span), row.full);
    EXPECT_EQ(ProjectUtil::GetRemainTimeSimple(span), row.simple);
    EXPECT_EQ(ProjectUtil::GetTimeString(span, true, true), row.length);
  }
  EXPECT_EQ(ProjectUtil::GetTimeFormatFull(DateTime(2026, 3, 9, 7, 5, 1)), "26/3/9.07:05:01");
}

TEST_F(TimeTextTest, ALeagueWeekBelongsToTheYearOfItsMonday) {
  // 5 January 2025 is a Sunday whose week began on 30 December 2024, the 53rd Monday of that year.
  // The other two dates are Mondays themselves: the 52nd of 2025 and the first of 2026.
  EXPECT_EQ(ProjectUtil::GetLeagueTime(DateTime(2025, 1, 5, 23, 59)), std::pair(2024, 53));
  EXPECT_EQ(ProjectUtil::GetLeagueTime(DateTime(2025, 12, 29)), std::pair(2025, 52));
  EXPECT_EQ(ProjectUtil::GetLeagueTime(DateTime(2026, 1, 5)), std::pair(2026, 1));
}
