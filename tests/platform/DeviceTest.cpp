/*
 * Checks Device from outside: the language it reads from the environment, the links it refuses
 * with a warning, and the local addresses it calls reachable.
 */
#include "platform/device/Device.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"

using testing::ElementsAre;

TEST(Device, KnowsThePlayersLanguage) {
  std::string before = getenv("LANG") ? getenv("LANG") : "";
  // LANGUAGE can outrank LANG, so it is cleared before the cases set LANG.
  unsetenv("LANGUAGE");
  // The region picks the Chinese script, so zh_CN gives zh-Hans and zh_TW gives zh-Hant; zh
  // without a region stays zh, and C falls back to en.
  for (auto& [setting, language] :
       {std::pair("ko_KR.UTF-8", "ko"), {"zh_CN.UTF-8", "zh-Hans"}, {"zh_TW", "zh-Hant"}, {"zh", "zh"}, {"C", "en"}}) {
    setenv("LANG", setting, 1);
    EXPECT_EQ(Device::Language(), language) << setting;
  }
  setenv("LANG", before.c_str(), 1);
}

TEST(Device, OpensNothingButPagesAndLetters) {
  std::vector<std::string> warnings;
  LogListener listener([&](LogLevel, std::string_view text) { warnings.emplace_back(text); });
  for (const char* link : {"file:///etc/passwd", "--help", "javascript:alert(1)", "/usr/bin/true"}) Device::Open(link);
  EXPECT_THAT(warnings, ElementsAre("won't open file:///etc/passwd", "won't open --help",
                                    "won't open javascript:alert(1)", "won't open /usr/bin/true"));
}

TEST(Device, AlwaysReachesItself) {
  for (const char* address : {"http://127.0.0.1:8080/db", "http://localhost", "http://[::1]:80"}) {
    EXPECT_TRUE(Device::CanReach(address)) << address;
  }
}
