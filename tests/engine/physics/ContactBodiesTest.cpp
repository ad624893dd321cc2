/*
 * Runs figures with bodies against walls, ground and each other and checks where they end. Each
 * step sets the first body's velocity, lets the world move the bodies and then keeps the last
 * contact that each collider was told of. The expected places follow from the radius of 0.5: a
 * figure at rest against a wall stands half a unit from its face, and two touching figures stand 1
 * apart.
 */
#include <gmock/gmock.h>

#include <deque>

#include "engine/physics/ContactWorld.h"

namespace {
/// Figures of radius 0.5 on open ground; body and collider of each have the same number.
class Crowd : public ContactWorld {
public:
  ColliderId Figure(Vec3 place, ContactBody body = {}) {
    return Add(Shape::Capsule(place + Up, 0.5f, {0, 0.5f, 0}), 0, false, AddBody(Bodies.emplace_back(body)));
  }
  // The middle of the capsule is one unit above the feet, and places are those of the feet.
  Vec3 Place(ColliderId id) const { return ShapeOf(id).Center - Up; }
  void Steps(int count, Vec3 velocityOfFirst = Vec3(0)) {
    for (int i = 0; i < count; ++i) {
      // Set anew before each step, because contacts may change a body's velocity. It also means
      // that the first body stands still by default.
      Bodies[0].Velocity = velocityOfFirst;
      MoveBodies(0.02f);
      Report([this](const Contact& contact) { Last[contact.Self] = contact; });
    }
  }

  // The world goes on using these bodies after they are added, and tests change them here. A deque
  // keeps its elements in place when it grows at the end; a vector could move them.
  std::deque<ContactBody> Bodies;
  std::unordered_map<ColliderId, Contact> Last;
};
}  // namespace

TEST(ContactBodies, AFigureSlidesAlongAWallAndStaysInTouchWithIt) {
  Crowd crowd;
  ColliderId figure = crowd.Figure({0, 0, 0}), wall = crowd.Add(Shape::Box({2, 1, 0}, {1, 1, 50}), 0, false);
  crowd.Steps(100, {2, 0, 1});
  // The face of the wall is at x = 1, and 100 steps of 0.02 at speed 1 carry the figure 2 along z.
  // The wall may neither slow it nor lift it.
  EXPECT_NEAR(crowd.Place(figure).x, 0.5f, 0.01f);
  EXPECT_NEAR(crowd.Place(figure).z, 2, 0.01f);
  EXPECT_EQ(crowd.Place(figure).y, 0);
  EXPECT_EQ(crowd.Last[figure].Phase, ContactPhase::Stay);
  EXPECT_LT(Distance(crowd.Last[figure].Normal, {-1, 0, 0}), 1e-4f);
  EXPECT_LT(Distance(crowd.Last[wall].Normal, {1, 0, 0}), 1e-4f);
  crowd.Steps(1, {-2, 0, 0});
  EXPECT_EQ(crowd.Last[figure].Phase, ContactPhase::Exit);
}

TEST(ContactBodies, NoSpeedCarriesAFigureThroughAWall) {
  // In one step of 0.02 these speeds cover 0.4, 2 and 10 units, while the wall is only 0.6 thick.
  // At the higher ones the end of a step lies beyond the wall unless the way there is checked.
  for (float speed : {20.0f, 100.0f, 500.0f}) {
    Crowd crowd;
    ColliderId figure = crowd.Figure({0, 0, 0});
    crowd.Add(Shape::Box({3, 1, 0}, {0.3f, 1, 20}), 0, false);
    crowd.Steps(10, {speed, 0, 0});
    EXPECT_NEAR(crowd.Place(figure).x, 2.2f, 0.01f) << speed;
  }
}

TEST(ContactBodies, AGiantThatAppearsOnAFigureDoesNotThrowItThroughAWall) {
  Crowd crowd;
  ColliderId figure = crowd.Figure({0, 0, 0});
  crowd.Add(Shape::Capsule({-0.1f, 3, 0}, 3, {0, 0.5f, 0}), 0, false, crowd.AddBody(crowd.Bodies.emplace_back()));
  crowd.Bodies.back().Mass = 100;
  crowd.Add(Shape::Box({1.5f, 1, 0}, {0.3f, 1, 20}), 0, false);
  for (int step = 0; step < 20; ++step) {
    crowd.Steps(1);
    // The giant's middle is slightly to the left, so it pushes the figure towards the wall, whose
    // face at 1.2 allows x = 0.7. This is checked after each step, as a figure thrown through
    // might not show in the final place alone.
    EXPECT_LT(crowd.Place(figure).x, 0.71f) << step;
  }
}

TEST(ContactBodies, WhoGivesWayIsAMatterOfMassAndFreedom) {
  struct Row {
    const char* Who;
    ContactBody Other;
    float Least, Most;  // how far the other is carried when one runs into it for 2 units
  };
  for (auto& [who, other, least, most] : {
           Row{"equal", {}, 0.95f, 1.05f},
           Row{"boss", {.Mass = 100}, 0, 0.2f},
           Row{"frozen", {.Freedom = {0, 0, 0}}, 0, 0},
           Row{"kinematic", {.IsKinematic = true}, 0, 0},
       }) {
    Crowd crowd;
    ColliderId runner = crowd.Figure({0, 0, 0}), target = crowd.Figure({1, 0, 0}, other);
    // The two touch from the start, and 50 steps at speed 2 would carry a lone runner 2 units.
    // Equal bodies share that, so the other moves about 1.
    for (int i = 0; i < 50; ++i) crowd.Steps(1, {2, 0, 0});
    float carried = crowd.Place(target).x - 1;
    EXPECT_GE(carried, least) << who;
    EXPECT_LE(carried, most) << who;
    EXPECT_GT(crowd.Place(target).x - crowd.Place(runner).x, 0.95f) << who;
    EXPECT_EQ(crowd.Last[runner].Phase, ContactPhase::Stay) << who;
  }
}

TEST(ContactBodies, ACrowdBornInOnePlaceSpreadsOverTheGroundAndComesToRest) {
  Crowd crowd;
  // The offsets repeat after 35 figures, so figures 0 and 35 start in exactly the same place,
  // where their middles give no direction to part in.
  for (int i = 0; i < 40; ++i) crowd.Figure({0.01f * (i % 7), 0, 0.01f * (i % 5)});
  for (Vec3 side : {Right, -Right, Forward, -Forward}) {
    crowd.Add(Shape::Box(side * 7.0f + Up, Vec3(1) + Vec3(side.z, 0, side.x) * side * 7.0f * Vec3(side.z, 0, side.x)),
              0, false);
  }
  crowd.Steps(300);
  for (ColliderId a = 0; a < 40; ++a) {
    EXPECT_EQ(crowd.Place(a).y, 0);
    for (ColliderId b = 0; b < a; ++b) EXPECT_GT(Distance(crowd.Place(a), crowd.Place(b)), 0.95f);
  }
  Vec3 before = crowd.Place(7);
  crowd.Steps(50);
  EXPECT_LT(Distance(crowd.Place(7), before), 0.01f);
}

TEST(ContactBodies, OnlyBodiesThatAskForItFall) {
  Crowd crowd;
  crowd.Add(Shape::Box({0, -1, 0}, {20, 1, 20}), 0, false);
  ColliderId figure = crowd.Figure({0, 0, 0}), stone = crowd.Figure({5, 3, 0}, {.UsesGravity = true});
  crowd.Bodies[1].Velocity = {1, 0, 0};
  crowd.Steps(25);
  // After 25 steps, half a second, the stone has fallen about 1.226. The tolerance is tight:
  // adding the full new speed in each step would already be off by about 0.05.
  EXPECT_NEAR(crowd.Place(stone).y, 3 - 9.81f * 0.5f * 0.5f * 0.5f, 1e-3f);
  crowd.Steps(100);
  EXPECT_NEAR(crowd.Place(stone).y, 0, 0.02f);
  // The ground is collider 0 here, so the stone is collider 2 but body 1. Landing has to take away
  // its downward speed, or it would go on growing.
  EXPECT_EQ(crowd.Bodies[1].Velocity.y, 0);
  EXPECT_EQ(crowd.Place(figure), Vec3(0));
}
