/*
 * Checks the arithmetic and text helpers of ProjectUtil against rows of inputs and expected
 * results.
 */
#include "master/ProjectUtil.h"

#include <gtest/gtest.h>

TEST(ProjectUtil, LevelsFollowTheCurveAndGoOnBeyondIt) {
  struct Row {
    int32_t level, levelmax, expected;
  };
  // Level 50 of 99 is half the way: 100 + 9900 * 0.5^1.5 = 3600. A highest level of 0 gives the
  // first value.
  for (auto [level, levelmax, expected] :
       {Row{1, 99, 100}, {50, 99, 3600}, {99, 99, 10000}, {150, 99, 18660}, {50, 0, 100}}) {
    EXPECT_EQ(ProjectUtil::GetLevelDesign(1, level, levelmax, 100, 10000, 1.5f, 1), expected) << level;
  }
  // 5 * 0.5 = 2.5 becomes 2, for a half goes to the even number.
  EXPECT_EQ(ProjectUtil::GetLevelDesign(1, 99, 99, 0, 5, 1, 0.5f), 2);
  EXPECT_EQ(ProjectUtil::GetLevelDesign(1, 99, 99, int64_t(0), int64_t(1) << 40, 1, 1), int64_t(1) << 40);
}

TEST(ProjectUtil, ARollLiesBetweenItsBounds) {
  // Rolls are thousandths of the way: 250 gives 12.5, so 12, and 350 gives 13.5, so 14. Outside 0
  // to 1000 the bounds hold, while exactly 0 takes the 7.
  for (auto [roll, expected] : {std::pair{0, 7}, {250, 12}, {350, 14}, {500, 15}, {1500, 20}, {-250, 10}}) {
    EXPECT_EQ(ProjectUtil::GetSkillValue(roll, 10, 20, 7), expected) << roll;
  }
}

TEST(ProjectUtil, TextsOfTablesAreCleaned) { EXPECT_EQ(ProjectUtil::CheckString("1//2\\nnew"), "1/2\nnew"); }

TEST(ProjectUtil, TextsAreTakenApart) {
  EXPECT_EQ(ProjectUtil::GetStringToSplitValue("a//b/", '/').Items(), (std::vector<std::string>{"a", "b"}));
  EXPECT_TRUE(ProjectUtil::GetStringToSplitValue("", '/').empty());
  // 1.2 is 1 * 100000 + 2 * 1000. A part that is no number counts as 0, and without a dot the
  // result is 0.
  for (auto [version, number] :
       {std::pair{"1.2", 102000}, {"1.02.003", 102003}, {"1.2.x", 102000}, {"7", 0}, {"", 0}}) {
    EXPECT_EQ(ProjectUtil::GetVersionToInt(version), number) << version;
  }
}

TEST(ProjectUtil, PingPongTurnsAtBothEnds) {
  std::string way;
  // Four places make a round of six steps, so index 6 is back at 0.
  for (int i = 0; i < 8; ++i) way += std::to_string(ProjectUtil::GetPingPongIndex(i, 4));
  EXPECT_EQ(way, "01232101");
}
