/*
 * Checks the gap, overlap and ray queries of shapes against slow searches that rest on
 * ClosestPoint alone, so a wrong formula can't confirm itself. Each test draws 3000 random cases
 * from a generator with its default seed, and the number printed by a failure finds the same case
 * again in the next run of that build. Cases too close to call are left out.
 */
#include "engine/physics/Shape.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>
#include <random>

namespace {
/// Random shapes of all kinds, turned and lying anyhow, near enough to each other to overlap in half of the cases.
class ShapeTest : public testing::Test {
protected:
  float Random(float from, float to) { return std::uniform_real_distribution<float>(from, to)(_random); }
  Vec3 RandomVector(float most) { return {Random(-most, most), Random(-most, most), Random(-most, most)}; }
  Shape RandomShape() {
    Vec3 center = RandomVector(1.5f);
    switch (_random() % 5) {
      case 0: return Shape::Sphere(center, Random(0.1f, 1));
      case 1: return Shape::Capsule(center, Random(0.1f, 1), {0, Random(0, 1), 0});
      case 2: return Shape::Capsule(center, Random(0.1f, 1), RandomVector(1));
      case 3: return Shape::Box(center, {Random(0.1f, 1), Random(0.1f, 1), Random(0.1f, 1)});
      default: return Shape::Box(center, {Random(0.1f, 1), Random(0.1f, 1), Random(0.1f, 1)}, Euler(RandomVector(180)));
    }
  }

private:
  std::minstd_rand _random;
};

/// The distance of two shapes, found without any of their formulas but that of the closest point: going back and forth
/// between them leads to where they are nearest.
float DistanceByWalking(const Shape& a, const Shape& b) {
  // Starts at the centers. Each pass can only shorten the way between the two points, which ends
  // near 0 when the shapes overlap.
  Vec3 onA = a.Center, onB = b.Center;
  for (int i = 0; i < 3000; ++i) {
    onB = b.ClosestPoint(onA);
    onA = a.ClosestPoint(onB);
  }
  return Distance(onA, onB);
}
}  // namespace

TEST_F(ShapeTest, GapsAndOverlapsAreThoseOfTheShapes) {
  for (int i = 0; i < 3000; ++i) {
    Shape a = RandomShape(), b = RandomShape();
    float distance = DistanceByWalking(a, b);
    Gap gap = GapBetween(a, b, false);
    // Distances from 1e-6 to 0.01 are left unchecked, since the walk comes to rest only slowly
    // where shapes barely touch.
    if (distance > 0.01f) {
      EXPECT_FALSE(Overlaps(a, b)) << i;
      EXPECT_GT(gap.Distance, 0) << i;
      // For two boxes only the sign of the gap is checked, not its size.
      if (!a.IsBox || !b.IsBox) EXPECT_NEAR(gap.Distance, distance, 0.01f) << i;
    } else if (distance < 1e-6f && std::abs(gap.Distance) > 0.01f) {
      EXPECT_TRUE(Overlaps(a, b)) << i;
      Shape out = a;
      // Moves a out by its depth and 0.01 more: a gap of -0.3 gives a step of 0.31 along the
      // normal, after which the shapes must be apart.
      out.Center += gap.Normal * (0.01f - gap.Distance);
      EXPECT_GT(DistanceByWalking(out, b), 1e-3f) << i;
    }
  }
}

TEST_F(ShapeTest, PushesOverTheGroundPartAnyTwoShapesThatDontJustStandOnEachOther) {
  for (int i = 0; i < 3000; ++i) {
    Shape a = RandomShape(), b = RandomShape();
    Gap gap = GapBetween(a, b, true);
    // One push along the ground may not be enough, so each new gap is measured from where the last
    // push led.
    for (int push = 0; push < 100 && gap.Distance < 0; ++push) {
      EXPECT_EQ(gap.Normal.y, 0) << i;
      a.Center += gap.Normal * (0.001f - gap.Distance);
      gap = GapBetween(a, b, true);
    }
    // A normal of almost no length means that there is no way out sideways, as when one stands on
    // the other.
    EXPECT_TRUE(gap.Distance > -0.01f || glm::length(gap.Normal) < 0.1f) << i << " " << gap.Distance;
  }
}

TEST_F(ShapeTest, RaysEndWhereAWalkTowardsTheShapeEnds) {
  int hits = 0;
  for (int i = 0; i < 3000; ++i) {
    Shape shape = RandomShape();
    Vec3 origin = RandomVector(5), way = Normalize(RandomVector(2) - origin);
    auto room = [&](float t) { return Distance(shape.ClosestPoint(origin + way * t), origin + way * t); };
    // Rays that begin in or at the shape are left out.
    if (room(0) < 0.01f) continue;
    float walked = 0, nearest = 1e30f;
    for (int step = 0; step < 500 && walked < 20; ++step) {
      nearest = std::min(nearest, room(walked));
      // Nothing of the shape is nearer than room(walked), so a step of that length can't jump over
      // it.
      walked += room(walked);
    }
    RayHit hit;
    bool isHit = CastRay(shape, origin, way, 20, hit);
    if (nearest > 0.01f) EXPECT_FALSE(isHit) << i;
    // Between 1e-4 and 0.01 the ray grazes the shape and either answer will do.
    if (nearest > 1e-4f) continue;
    ++hits;
    ASSERT_TRUE(isHit) << i;
    EXPECT_NEAR(hit.Distance, walked, 0.01f) << i;
    Vec3 point = origin + way * hit.Distance;
    // From one unit out along the normal, the closest point must be the hit again, which fails for
    // a normal that points inwards.
    EXPECT_NEAR(Distance(shape.ClosestPoint(point + hit.Normal), point), 0, 0.01f) << i;
  }
  // Without this the test would pass even if nearly every ray were skipped.
  EXPECT_GT(hits, 300);
}
