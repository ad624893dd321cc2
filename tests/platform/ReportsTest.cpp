/*
 * Checks the two writers of daily .jsonl files. Analytics gathers events and writes them after
 * some seconds or when it is destroyed, while CrashReports writes at once and adds the user, keys
 * and recent log lines. Both tests read the files back from a folder of their own, and the frame
 * loop is stepped by hand to let time pass.
 */
#include "platform/reports/CrashReports.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/core/DateTime.h"
#include "engine/core/FrameLoop.h"
#include "engine/data/Files.h"
#include "platform/reports/Analytics.h"

using testing::HasSubstr;
using testing::Not;

namespace {
struct ReportsTest : testing::Test {
  FrameLoop loop;
  Folder folder;

  // The file name carries today's date in UTC. A file that isn't there reads as empty text, which
  // lets a test check that nothing has been written yet.
  std::string Read(const char* name) {
    return Files::Read(folder / name + DateTime::UtcNow().ToText("-yyyy-MM-dd") + ".jsonl").value_or("");
  }
  static JsonValue Line(const std::string& text, size_t number) {
    // Counts from 0, so number 1 reads two lines and keeps the second.
    std::istringstream lines(text);
    std::string line;
    for (size_t i = 0; i <= number; ++i) std::getline(lines, line);
    return JsonValue::Read(line);
  }
};
}  // namespace

TEST_F(ReportsTest, EventsAreWrittenTogetherAfterAWhile) {
  // Leaves twenty old files, for the 10th to the 29th. Later the 16th is gone and the 17th is
  // kept; the 17th to the 29th are 13 files, which makes 14 with today's.
  for (int day = 10; day < 30; ++day) {
    ASSERT_TRUE(Files::Write(folder / "analytics-2020-01-" + std::to_string(day) + ".jsonl", "old"));
  }
  auto analytics = New<Analytics>(folder / "");
  // The number is 2^53 + 1, which a double can't hold, so it comes out right only if it stays an
  // integer all the way.
  analytics->Send("SpecialShop", {{"ItemName", "Box \"A\""}, {"ItemId", 9007199254740993}});
  analytics->Send("DataReset");
  loop.Step(1);
  EXPECT_EQ(Read("analytics"), "");
  loop.Step(5);
  loop.Step(1);
  std::string text = Read("analytics");
  EXPECT_THAT(text, HasSubstr(R"("Event":"SpecialShop","ItemName":"Box \"A\"","ItemId":9007199254740993})"));
  EXPECT_EQ(Line(text, 1)["Event"], JsonValue("DataReset"));
  EXPECT_FALSE(Files::Exists(folder / "analytics-2020-01-16.jsonl"));
  EXPECT_TRUE(Files::Exists(folder / "analytics-2020-01-17.jsonl"));

  analytics->Send("Last");
  // No frame runs after the last event, so the destructor has to write it.
  analytics = nullptr;
  EXPECT_THAT(Read("analytics"), HasSubstr("Last"));
}

TEST_F(ReportsTest, ACrashIsToldAtOnceWithWhatLedToIt) {
  auto reports = New<CrashReports>(folder / "");
  reports->SetUser("u1");
  reports->SetKey("server", "3");
  LogInfo("the shop opens");
  reports->Log("u1 : gem_100");
  reports->Report(std::make_exception_ptr(std::runtime_error("no such product")));
  auto report = Line(Read("crashes"), 0);
  EXPECT_EQ(report["Error"], JsonValue("no such product"));
  EXPECT_EQ(report["User"], JsonValue("u1"));
  EXPECT_EQ(report["Keys"]["server"], JsonValue("3"));
  // Lines of the common log and those given to the reports themselves end up in one list, in the
  // order they came.
  EXPECT_EQ(report["Log"], JsonValue(JsonValue::List{"the shop opens", "u1 : gem_100"}));

  // An error that comes back each frame fills no disk.
  for (int i = 0; i < 3; ++i) LogError("a handler failed");
  std::string text = Read("crashes");
  // One line is the report from above and the other stands for all three equal errors. LogError
  // alone is enough to cause a report.
  EXPECT_EQ(std::ranges::count(text, '\n'), 2);
  EXPECT_EQ(Line(text, 1)["Error"], JsonValue("a handler failed"));
}
