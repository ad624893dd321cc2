#include "engine/core/Numbers.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

TEST(Numbers, RoundHalvesToTheEvenNeighbourAndStopAtTheEnds) {
  for (auto [value, rounded, cut] :
       std::initializer_list<std::tuple<double, int32_t, int32_t>>{{2.5, 2, 2},
                                                                   {3.5, 4, 3},
                                                                   {-2.5, -2, -2},
                                                                   {-0.9, -1, 0},
                                                                   {2147483647.4, INT_MAX, INT_MAX},
                                                                   {1e30, INT_MAX, INT_MAX},
                                                                   {-INFINITY, INT_MIN, INT_MIN},
                                                                   {NAN, 0, 0}}) {
    EXPECT_EQ(RoundEven(value), rounded) << value;
    EXPECT_EQ(ToInt32(value), cut) << value;
  }
  EXPECT_EQ(RoundEven64(9007199254740991.0), 9007199254740991);
  EXPECT_EQ(ToInt64(1e19), INT64_MAX);
  EXPECT_EQ(ToInt64(9223372036854775807.0), INT64_MAX);
  EXPECT_EQ(ToInt64(-1e19), INT64_MIN);
}

TEST(Numbers, SinglePrecisionStepsRoundAsTheyAreWritten) {
  float rate = 0.3f;
  EXPECT_EQ(RoundEven(rate * 15.0f), 4);  // 4.5 in single precision; a wider step would give 5
}

TEST(Numbers, IntegersWrapAtTheirWidth) {
  volatile int32_t largest = INT_MAX;
  const int32_t value = largest;
  EXPECT_FALSE(value + 1 > value);  // a compiler that may count on no overflow makes this true
}

TEST(Numbers, ParsingTakesTheWholeTextOrNothing) {
  for (auto [text, integer, real] :
       std::initializer_list<std::tuple<const char*, std::optional<int32_t>, std::optional<float>>>{
           {"12", 12, 12.0f},
           {" -7 ", -7, -7.0f},
           {"+5", 5, 5.0f},
           {"1.5", {}, 1.5f},
           {"2e3", {}, 2000.0f},
           {"2147483648", {}, 2147483648.0f},
           {"1,234.5", {}, 1234.5f},
           {"1.2,3", {}, {}},
           {"", {}, {}},
           {"nan", {}, {}},
           {"inf", {}, {}},
           {"12a", {}, {}},
           {"+-5", {}, {}},
           {"0x10", {}, {}},
           {"1 2", {}, {}},
       }) {
    EXPECT_EQ(ParseInt32(text), integer) << text;
    EXPECT_EQ(ParseFloat(text), real) << text;
  }
  EXPECT_EQ(ParseInt64("9223372036854775807"), INT64_MAX);
}

TEST(Numbers, AboutEqualAllowsForLostPrecision) {
  EXPECT_TRUE(AboutEqual(0.1f * 3, 0.3f));
  EXPECT_TRUE(AboutEqual(0, 0));
  EXPECT_FALSE(AboutEqual(0, 1e-6f));
  EXPECT_FALSE(AboutEqual(1000, 1000.1f));
}
