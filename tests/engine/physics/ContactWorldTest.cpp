/*
 * Follows the contact events of a world step by step: who is told of whom, in which phase and in
 * which order. A step moves the bodies and then reports, and the test handlers may change the
 * world while the report is still running. Both sides of a pair hear its events, but a collider
 * that was switched off or removed isn't told of the exit, only its partner is. One test checks
 * the pairs against a plain comparison of all colliders, another that equal histories give equal
 * events.
 */
#include "engine/physics/ContactWorld.h"

#include <gmock/gmock.h>

#include <cmath>
#include <deque>
#include <random>
#include <set>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {
constexpr int figures = 1, missiles = 2, walls = 3;
constexpr auto enter = ContactPhase::Enter, stay = ContactPhase::Stay, leave = ContactPhase::Exit;

// Leaves out the rest of the contact, such as its normal, so that whole lists of events can be
// compared.
struct Heard {
  ContactPhase Phase;
  ColliderId Self, Other;
  bool operator==(const Heard&) const = default;
};

/// A contact world that notes down what each step reports.
class Field : public ContactWorld {
public:
  ColliderId Figure(Vec3 place) {
    return Add(Shape::Capsule(place + Up, 0.5f, {0, 0.5f, 0}), figures, false, AddBody(Bodies.emplace_back()));
  }
  // The place is that of the feet, as for figures, so the sphere's middle is one unit higher. Move
  // takes the middle itself, which is why the tests pass a height of 1 to it.
  ColliderId Missile(Vec3 place, int layer = missiles) { return Add(Shape::Sphere(place + Up, 0.3f), layer, true); }
  ColliderId Wall(Vec3 place, Vec3 half) { return Add(Shape::Box(place, half), walls, false); }

  std::vector<Heard> Next(std::function<void(const Contact&)> react = {}) {
    std::vector<Heard> heard;
    MoveBodies(0.02f);
    Report([&](const Contact& contact) {
      heard.push_back({contact.Phase, contact.Self, contact.Other});
      // The event is noted before the handler runs, so the list holds it even if the handler
      // removes one of the two.
      if (react) react(contact);
    });
    return heard;
  }

  // A deque, so that bodies the world already knows stay in place when more are added.
  std::deque<ContactBody> Bodies;
};

std::vector<Heard> Both(ContactPhase phase, ColliderId a, ColliderId b) { return {{phase, a, b}, {phase, b, a}}; }
}  // namespace

TEST(ContactWorld, ATriggerMeetsFiguresWallsAndTriggersAndBothSidesHearEachPhase) {
  // The partner is a figure, a wall or another trigger. Only the figure has a body, so the other
  // two kinds show that a contact needs no body on either side.
  for (int kind : {0, 1, 2}) {
    Field field;
    ColliderId partner = kind == 0   ? field.Figure({0, 0, 0})
                         : kind == 1 ? field.Wall({0, 1, 0}, {1, 1, 1})
                                     : field.Missile({0, 0, 0});
    ColliderId missile = field.Missile({5, 0, 0});
    EXPECT_THAT(field.Next(), IsEmpty());
    field.Move(missile, {0.1f, 1, 0});
    EXPECT_THAT(field.Next(), testing::UnorderedElementsAreArray(Both(enter, missile, partner)));
    for (int resting = 0; resting < 3; ++resting) {
      EXPECT_THAT(field.Next(), testing::UnorderedElementsAreArray(Both(stay, missile, partner)));
    }
    field.Move(missile, {5, 1, 0});
    EXPECT_THAT(field.Next(), testing::UnorderedElementsAreArray(Both(leave, missile, partner)));
    EXPECT_THAT(field.Next(), IsEmpty());
  }
}

TEST(ContactWorld, SwitchingOffAndOnBetweenTwoStepsMakesANewContact) {
  Field field;
  ColliderId figure = field.Figure({0, 0, 0}), missile = field.Missile({0, 0, 0});
  field.Next();
  for (int again = 0; again < 3; ++again) {
    field.SetEnabled(missile, false);
    field.SetEnabled(missile, true);
    // Although the two touch in both steps, the old contact must end before the new one begins.
    // The missile hears no exit, as it was the one switched off.
    EXPECT_THAT(field.Next(), ElementsAre(Heard{leave, figure, missile}, Heard{enter, figure, missile},
                                          Heard{enter, missile, figure}));
  }
}

TEST(ContactWorld, SwitchingOffOrRemovingRaisesThePartnersExitAlone) {
  for (bool isRemoved : {false, true}) {
    Field field;
    ColliderId figure = field.Figure({0, 0, 0}), missile = field.Missile({0, 0, 0});
    field.Next();
    isRemoved ? field.Remove(missile) : field.SetEnabled(missile, false);
    // Added before the exit is reported. If it got the number of the removed missile, the figure
    // would be told that it leaves a collider it never met.
    ColliderId newcomer = field.Missile({5, 0, 0});
    EXPECT_NE(newcomer, missile) << "the exit must not name another collider";
    EXPECT_THAT(field.Next(), ElementsAre(Heard{leave, figure, missile}));
    EXPECT_THAT(field.Next(), IsEmpty());
  }
}

TEST(ContactWorld, ATargetHearsFirstAndASpentMissileHitsNobodyElse) {
  Field field;
  // The missile is 0.5 and 0.6 away from the two figures and touches within 0.5 + 0.3 = 0.8, so it
  // reaches both. They are 1.1 apart and don't touch each other.
  ColliderId missile = field.Missile({0.5f, 0, 0});
  field.Figure({0, 0, 0});
  field.Figure({1.1f, 0, 0});
  std::vector<Heard> heard = field.Next([&](const Contact& contact) {
    // Switches itself off at its first own event. By then the target has been told, and the pair
    // with the other figure must be dropped for both sides.
    if (contact.Self == missile) field.SetEnabled(missile, false);
  });
  ASSERT_EQ(heard.size(), 2);
  EXPECT_EQ(heard[0].Other, missile);
  EXPECT_EQ(heard[1], (Heard{enter, missile, heard[0].Self}));

  // Who never heard of it hears no exit either, and both hear it when it comes back.
  EXPECT_THAT(field.Next(), ElementsAre(Heard{leave, heard[0].Self, missile}));
  field.SetEnabled(missile, true);
  // Two pairs with two sides each: the figure that was left out is met now for the first time.
  EXPECT_EQ(field.Next().size(), 4);
}

TEST(ContactWorld, HandlersMayAddAndRemoveAnything) {
  Field field;
  std::vector<ColliderId> flying;
  for (int i = 0; i < 50; ++i) field.Figure({i % 10, 0, i / 10});
  for (int i = 0; i < 50; ++i) flying.push_back(field.Missile({i % 10, 0, i / 10}));
  for (int step = 0; step < 50; ++step) {
    field.Next([&](const Contact& contact) {
      auto spent = std::find(flying.begin(), flying.end(), contact.Self);
      if (spent == flying.end()) return;
      // Runs in the middle of a report, so pairs that are still to be told may name a collider
      // that is gone. The new missile takes the same slot in the list, which therefore never
      // changes its length.
      field.Remove(*spent);
      *spent = field.Missile({contact.Other % 10, 0, step % 5});
    });
  }
  for (ColliderId id : flying) field.Remove(id);
  // Takes up the exits of the removed missiles. What the next step reports is then about the
  // figures alone, which stand one unit apart and touch.
  field.Next();
  EXPECT_THAT(field.Next([](const Contact& contact) { EXPECT_TRUE(contact.Normal != Vec3(0)); }),
              testing::Not(IsEmpty()));
}

TEST(ContactWorld, FindsExactlyTheCollidersThatTouchWhateverTheirSizeAndPlace) {
  std::minstd_rand random;
  auto number = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
  Field field;
  std::vector<ColliderId> all;
  for (int i = 0; i < 400; ++i) {
    // Sizes run from 1/8 to 2, and one in 40 may reach about 90. Two thirds of the colliders crowd
    // within 12 units and the others spread over 300, so tiny and huge, dense and lonely ones are
    // mixed.
    float size = std::exp2(number(-3, i % 40 == 0 ? 6.5f : 1)), spread = i % 3 == 0 ? 300 : 12;
    Vec3 place{number(-spread, spread), number(-1, 1), number(-spread, spread)};
    Shape shape = i % 2 ? Shape::Sphere(place, size) : Shape::Box(place, {size, 1, 0.5f}, Euler({0, number(0, 90), 0}));
    // Every fourth collider is solid. The comparison below tells this from the number, so it
    // relies on numbers being given in the order of adding, from 0.
    all.push_back(field.Add(shape, i % 5, i % 4 != 0));
  }
  for (int step = 0; step < 20; ++step) {
    std::set<std::pair<ColliderId, ColliderId>> expected, found;
    for (ColliderId a : all) {
      for (ColliderId b : all) {
        // Solid pairs without a body raise no events, so they must not be expected.
        if (a % 4 == 0 && b % 4 == 0) continue;  // both solid, and nothing moves them
        if (a != b && Overlaps(field.ShapeOf(a), field.ShapeOf(b))) expected.emplace(a, b);
      }
    }
    for (const Heard& heard : field.Next()) {
      // Enter and Stay both mean that the two touch now; Exit doesn't. A second event for the same
      // ordered pair in one step fails to insert.
      if (heard.Phase != leave) EXPECT_TRUE(found.emplace(heard.Self, heard.Other).second) << "told twice";
    }
    EXPECT_EQ(found, expected);
    // Guards against two sets that are equal because both are nearly empty.
    EXPECT_GT(found.size(), 100);
    for (ColliderId id : all) field.Move(id, field.ShapeOf(id).Center + Vec3(number(-2, 2), 0, number(-2, 2)));
  }
}

TEST(ContactWorld, LayersDecideWhoMeetsAndMayChangeAtAnyTime) {
  Field field;
  field.SetMeeting(figures, missiles, false);
  ColliderId figure = field.Figure({0, 0, 0}), missile = field.Missile({0, 0, 0});
  EXPECT_THAT(field.Next(), IsEmpty());
  field.SetLayer(missile, walls);
  EXPECT_THAT(field.Next(), UnorderedElementsAre(Heard{enter, figure, missile}, Heard{enter, missile, figure}));
  // Queries follow the new layer at once, while events wait for the next step.
  EXPECT_TRUE(field.TouchesSphere(Up, 0.1f, 1u << walls));
  field.SetLayer(missile, missiles);
  EXPECT_FALSE(field.TouchesSphere(Up, 0.1f, 1u << walls));
  // Unlike after switching off, both sides hear the exit here, because both colliders are still
  // enabled.
  EXPECT_THAT(field.Next(), UnorderedElementsAre(Heard{leave, figure, missile}, Heard{leave, missile, figure}));
}

TEST(ContactWorld, CollidersOfOneBodyNeverMeet) {
  Field field;
  field.Figure({0, 0, 0});
  ColliderId hitBox = field.Missile({0, 0, 0});
  // The missile lies inside the figure and would meet it, but now both belong to body 0.
  field.SetBody(hitBox, 0);
  EXPECT_THAT(field.Next(), IsEmpty());
  field.Bodies[0].Velocity = {10, 0, 0};
  field.Next();
  // Speed 10 for a step of 0.02 makes 0.2.
  EXPECT_NEAR(field.ShapeOf(hitBox).Center.x, 0.2f, 1e-5f) << "it travels with the body";
}

TEST(ContactWorld, FramesWithoutAStepReportWhatWasSwitchedOnMeanwhile) {
  Field field;
  ColliderId figure = field.Figure({0, 0, 0});
  field.Next();
  ColliderId portal = field.Missile({0, 0, 0});
  std::vector<Heard> heard;
  auto note = [&](const Contact& contact) { heard.push_back({contact.Phase, contact.Self, contact.Other}); };
  // Reports new contacts without moving any body. The contact counts as told from then on, so the
  // next step says Stay and not Enter again.
  field.Refresh(note);
  EXPECT_THAT(heard, ElementsAre(Heard{enter, figure, portal}, Heard{enter, portal, figure}));
  field.Refresh(note);
  EXPECT_EQ(heard.size(), 2) << "staying is told by steps alone";
  EXPECT_THAT(field.Next(), ElementsAre(Heard{stay, figure, portal}, Heard{stay, portal, figure}));
}

TEST(ContactWorld, TheSameHistoryGivesTheSameEvents) {
  auto play = [] {
    Field field;
    std::vector<Heard> all;
    // The figures stand 0.9 apart, closer than the 1 they need, so they push each other and the
    // movement of bodies is part of what has to repeat.
    for (int i = 0; i < 100; ++i) field.Figure({i * 7 % 10 * 0.9f, 0, i * 3 % 11 * 0.9f});
    for (int i = 0; i < 200; ++i) field.Missile({i * 7 % 13, 0, i * 3 % 17});
    for (int step = 0; step < 30; ++step) {
      // Numbers 0 to 99 are the figures and 100 to 299 the missiles, in the order of adding.
      for (ColliderId id = 100; id < 300; ++id) field.Move(id, field.ShapeOf(id).Center + Vec3(0.1f, 0, 0.05f));
      std::vector<Heard> heard = field.Next();
      all.insert(all.end(), heard.begin(), heard.end());
    }
    return all;
  };
  // Compares the order as well as the events, so nothing in the world may depend on addresses or
  // on what an earlier world left behind.
  EXPECT_EQ(play(), play());
}
