/*
 * Moves one walker along several paths and compares its place, tangent and remaining length after
 * each jump. Distance is kept between 0 and the length of the path, and a walker without a path
 * stays at zero.
 */
#include "engine/path/PathInterpolator.h"

#include <gtest/gtest.h>

TEST(PathInterpolator, WalksAlongEachOfItsPaths) {
  PathInterpolator walker;
  EXPECT_EQ(walker.Remaining(), 0);
  walker.SetDistance(3);
  walker.MoveToClosest({1, 0, 1});
  EXPECT_EQ(walker.Position(), Vec3(0));

  // Right, then up, with a repeated point at the corner.
  walker.SetPath(std::vector<Vec3>{{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 0, 3}});
  struct Row {
    float distance;
    Vec3 position, tangent;
    float remaining;
  };
  // The path is 4 + 0 + 3 = 7 long, so 99 ends at 7 and -1 at 0. At the corner the tangent is
  // already that of the next leg, and the repeated point must not make it zero.
  for (Row row : {Row{1, {1, 0, 0}, Right, 6},
                  {4, {4, 0, 0}, Forward, 3},
                  {99, {4, 0, 3}, Forward, 0},
                  {2, {2, 0, 0}, Right, 5},
                  {-1, {0, 0, 0}, Right, 7}}) {
    walker.SetDistance(row.distance);
    EXPECT_EQ(walker.Position(), row.position);
    EXPECT_EQ(walker.Tangent(), row.tangent);
    EXPECT_EQ(walker.Remaining(), row.remaining);
  }

  walker.MoveToClosest({5, 0, 1});
  // The closest point is (4, 0, 1), which is 4 + 1 along the path.
  EXPECT_EQ(walker.Distance(), 5);
  walker.MoveToClosest({3, 0, -2});
  EXPECT_EQ(walker.Distance(), 3);

  walker.SetPath(std::vector<Vec3>{{7, 0, 7}});
  EXPECT_EQ(walker.Position(), Vec3(7, 0, 7));
  EXPECT_EQ(walker.Tangent(), Vec3(0));
}
