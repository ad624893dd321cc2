/*
 * Casts rays and lines, and tests spheres, against single colliders and small rows of them. The
 * first tests run over one table of shapes that all show the same surface to a ray along z, so one
 * expected distance, point and normal fits spheres, capsules and boxes, turned or not. No step is
 * run anywhere: queries must see added, moved and disabled colliders at once.
 */
#include <gmock/gmock.h>

#include "engine/physics/ContactWorld.h"

using testing::ElementsAre;

namespace {
constexpr float tolerance = 1e-3f;

/// Each kind of shape with its middle at (0, 1, 0) and a face or pole 1 unit away from it along z.
const Shape shapes[] = {
    Shape::Sphere(Up, 1),
    Shape::Capsule(Up, 1, {0, 0.5f, 0}),
    Shape::Capsule(Up, 0.5f, {0, 0, 0.5f}),
    Shape::Capsule(Up, 1, {2, 0, 0}),
    Shape::Box(Up, {2, 0.5f, 1}),
    Shape::Box(Up, {1, 0.5f, 2}, Euler({0, 90, 0})),
};
}  // namespace

TEST(Cast, ARayOfAnyLengthFindsWhereItEntersAndTheSurface) {
  for (const Shape& shape : shapes) {
    ContactWorld world;
    ColliderId id = world.Add(shape, 5, true);
    // The surface is 4 units from the start, so the first length barely reaches it. The largest
    // must give the same distance within the tolerance, so a long ray may not cost precision.
    for (float length : {4.01f, 100.0f, 2147483648.0f}) {
      auto hit = world.CastRay({0, 1, -5}, Forward, length);
      ASSERT_TRUE(hit);
      EXPECT_EQ(hit->Collider, id);
      EXPECT_NEAR(hit->Distance, 4, tolerance);
      EXPECT_LT(Distance(hit->Point, {0, 1, -1}), tolerance);
      EXPECT_LT(Distance(hit->Normal, -Forward), tolerance);
    }
    EXPECT_FALSE(world.CastRay({0, 1, -5}, Forward, 3.9f));
    EXPECT_FALSE(world.CastRay({0, 1, -5}, -Forward, 100));
    // The collider is on layer 5, and this mask has every bit but that one.
    EXPECT_FALSE(world.CastRay({0, 1, -5}, Forward, 100, ~(1u << 5)));
    EXPECT_TRUE(world.CastRay({0, 1, -300}, Forward, 1000)) << "far away";
  }
}

TEST(Cast, WhatHoldsTheStartIsNoHitAndNoDirectionHitsNothing) {
  for (const Shape& shape : shapes) {
    ContactWorld world;
    world.Add(shape, 0, false);
    ColliderId behind = world.Add(Shape::Sphere({0, 1, 5}, 1), 0, false);
    // The starts are the middle, a point inside and a point on the surface itself. Each ray must
    // pass over the shape that holds it and go on to the sphere behind.
    for (Vec3 start : {Up, Vec3(0, 1, 0.5f), Vec3(0, 1, -1)}) {
      auto hit = world.CastRay(start, Forward, 100);
      ASSERT_TRUE(hit);
      EXPECT_EQ(hit->Collider, behind);
    }
    EXPECT_FALSE(world.CastRay({0, 1, -5}, Vec3(0), 100));
    EXPECT_FALSE(world.CastLine({0, 1, -5}, {0, 1, -5}));
  }
}

TEST(Cast, ARayThrownBackByWallsLeavesEachOfThem) {
  ContactWorld world;
  for (float side : {-1.0f, 1.0f}) {
    world.Add(Shape::Box({side * 6, 1, 0}, {1, 1, 100}), 0, false);
  }
  // The inner faces are at x = -5 and 5. One crossing of 10 units moves the ray 3 along z, so 20
  // bounces end near z = 8.5, well within the walls.
  Vec3 place{0, 0.5f, -50}, direction = Normalize(Vec3(1, 0, 0.3f));
  for (int bounce = 0; bounce < 20; ++bounce) {
    auto hit = world.CastRay(place, direction, 2147483648.0f);
    ASSERT_TRUE(hit);
    EXPECT_NEAR(std::abs(hit->Point.x), 5, tolerance);
    // Each ray starts on the wall it was thrown back by. Hitting that wall again would give a
    // distance near 0, while a real crossing is over 10 and the first half crossing over 5.
    EXPECT_GT(hit->Distance, 4);
    place = hit->Point;
    direction -= 2 * (direction.x * hit->Normal.x + direction.z * hit->Normal.z) * hit->Normal;
  }
}

TEST(Cast, TheNearestComesFirst) {
  ContactWorld world;
  std::vector<ColliderId> row;
  for (float z : {9.0f, 3.0f, 60.0f, 6.0f}) row.push_back(world.Add(Shape::Sphere({0, 1, z}, 1), 0, z == 3));
  auto first = [&] { return world.CastLine({0, 1, 0}, {0, 1, 100})->Collider; };
  EXPECT_EQ(first(), row[1]) << "triggers count";
  world.SetEnabled(row[1], false);
  EXPECT_EQ(first(), row[3]);
  world.Move(row[2], {0, 1, 2});
  EXPECT_EQ(first(), row[2]) << "a move counts at once";

  std::vector<ColliderId> found;
  // The sphere at z = 9 begins at 8, just out of reach, and the one at z = 3 is switched off.
  world.OverlapSphere({0, 1, 0}, 7.9f, ContactWorld::everything, found);
  EXPECT_THAT(found, ElementsAre(row[2], row[3]));
  EXPECT_FALSE(world.TouchesSphere({0, 1, 20}, 5));
  EXPECT_TRUE(world.TouchesSphere({0, 1, 14}, 5));
}

TEST(Cast, TheClosestPointIsOnTheSurfaceOrThePointItself) {
  for (const Shape& shape : shapes) {
    EXPECT_LT(Distance(shape.ClosestPoint({0, 1, -5}), {0, 1, -1}), tolerance);
    // A point inside comes back unchanged, not pushed out to the surface.
    EXPECT_EQ(shape.ClosestPoint({0.1f, 1.1f, 0.2f}), Vec3(0.1f, 1.1f, 0.2f));
  }
}
