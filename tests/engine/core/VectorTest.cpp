#include "engine/core/Vector.h"

#include <gtest/gtest.h>

TEST(Vector, APositiveTurnAboutUpTakesForwardToRight) {
  EXPECT_LT(Distance(Rotate(Euler({0, 90, 0}), Forward), Right), 1e-5f);
  EXPECT_LT(Distance(Rotate(LookRotation(Right), Forward), Right), 1e-5f);
}

TEST(Vector, AnglesOfARotationMakeTheSameRotation) {
  for (Vec3 angles : {Vec3(10, 20, 30), Vec3(300, 200, 100), Vec3(50, 0, 0), Vec3(90, 45, 0)}) {
    Quat turn = Euler(angles), again = Euler(EulerAngles(turn));
    for (Vec3 axis : {Right, Up, Forward}) EXPECT_LT(Distance(Rotate(turn, axis), Rotate(again, axis)), 1e-3f);
  }
}

TEST(Vector, ShortVectorsHaveNoDirection) {
  EXPECT_EQ(Normalize(Vec3(1e-5f, 0, 0)), Vec3(0));
  EXPECT_EQ(Normalize(Vec3(0, 0, -3)), Vec3(0, 0, -1));
}
