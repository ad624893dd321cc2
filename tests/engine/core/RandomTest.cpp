#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <climits>
#include <set>

#include "engine/core/Log.h"

TEST(Random, ASeedGivesTheSameSequenceEverywhere) {
  Random random(0);
  for (int expected : {72, 81, 76, 55, 20}) EXPECT_EQ(random.Range(0, 100), expected);

  for (int seed : {0, 1, -7, INT_MAX, INT_MIN}) {
    Random a(seed), b(seed);
    for (int i = 0; i < 200; ++i) {
      int32_t raw = a.Next();
      ASSERT_EQ(raw, b.Next());
      ASSERT_TRUE(raw >= 0 && raw < INT_MAX);
    }
    a.Range(0, 2);
    a.Reset(seed);
    b.Reset(seed);
    EXPECT_EQ(a.Range(0.0f, 1.0f), b.Range(0.0f, 1.0f));
  }
}

TEST(Random, RangesKeepTheirEnds) {
  Random random(5);
  std::set<int> drawn;
  for (int i = 0; i < 1000; ++i) drawn.insert(random.Range(-2, 3));
  EXPECT_EQ(drawn, (std::set{-2, -1, 0, 1, 2}));
  EXPECT_EQ(random.Range(7, 7), 7);

  bool isNegative = false, isPositive = false;
  for (int i = 0; i < 100; ++i) {
    int value = random.Range(INT_MIN, INT_MAX);
    (value < 0 ? isNegative : isPositive) = true;
    float part = random.Range(-0.5f, 0.5f);
    EXPECT_TRUE(part >= -0.5f && part <= 0.5f);
  }
  EXPECT_TRUE(isNegative && isPositive);
}

TEST(Random, SwappedEndsAreReportedAndPutRight) {
  std::string report;
  LogListener listener([&](LogLevel, std::string_view text) { report = text; });
  Random random(1);
  for (int i = 0; i < 50; ++i) {
    int value = random.Range(10, 3);
    EXPECT_TRUE(value >= 3 && value < 10);
  }
  EXPECT_EQ(report, "random min max invalid");
}

TEST(Random, ShufflesReachEveryOrderAboutEquallyOften) {
  Random random(3);
  std::map<std::string, int> counts;
  for (int i = 0; i < 6000; ++i) {
    std::string letters = "abc";
    random.Shuffle(letters);
    ++counts[letters];
  }
  ASSERT_EQ(counts.size(), 6u);
  for (auto& [order, count] : counts) EXPECT_NEAR(count, 1000, 150) << order;
}
