#include <gmock/gmock.h>

#include "engine/core/Errors.h"
#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/core/Trace.h"
#include "master/ProjectUtil.h"

using testing::ContainsRegex;

namespace {
std::string ReportOf(const std::function<void()>& work) {
  std::string report;
  LogListener listener([&](LogLevel, std::string_view text, std::string_view place) {
    report = std::string(text) + "; in " + std::string(place);
  });
  Guard(work);
  return report;
}
}  // namespace

TEST(Trace, AReportedErrorNamesItsPlace) {
  EXPECT_THAT(ReportOf([] { ProjectUtil::GetStringToSplitValue("", ',').First().clear(); }),
              ContainsRegex(R"(; in .* \(tests/engine/core/TraceTest\.cpp:[0-9]+\))"));
  EXPECT_THAT(ReportOf([] { Ref<Object>()->InstanceId(); }),
              ContainsRegex("null reference; in .*TraceTest.cpp:[0-9]+"));
}

TEST(Trace, ADestroyedObjectIsReportedOnRequestOnly) {
  Handle<Object> gone = New<Object>();
  EXPECT_EQ(ReportOf([&] { gone->InstanceId(); }), "");
  ShowDestroyed(true);
  EXPECT_THAT(ReportOf([&] { gone->InstanceId(); }), ContainsRegex("destroyed object"));
  ShowDestroyed(false);
}

#if !__has_feature(address_sanitizer)
TEST(Trace, AFatalSignalLeavesItsCallsInTheLog) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  auto divide = [] {
    Trace::LogFatalSignals();
    return ProjectUtil::GetPingPongIndex(1, 1);
  };
  EXPECT_DEATH(divide(), "fatal: integer division by zero\n.*GetPingPongIndex \\(src/master/ProjectUtil.cpp:[0-9]+");
}
#endif
