/*
 * Checks the scene side of physics: nodes with colliders and bodies, the callbacks they get and
 * the queries on them. Every node made by the fixture carries a listener that writes its events
 * into one shared string, and a test runs some frames, then takes and empties that string. Changes
 * to nodes raise events only when a frame runs, whereas queries see them at once. The fixture also
 * demands after each test that no error was logged.
 */
#include "engine/physics/Physics.h"

#include <gmock/gmock.h>

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneFixture.h"

namespace {
std::string story;

// Writes each event as own name, sign and other name: + and - for entering and leaving a trigger,
// = for staying and | for a collision. Staying is silent unless asked for, as it would fill the
// story in every step.
struct Ear : Component, ContactListener {
  std::function<void(Collider& other)> React;
  bool HearsStay = false;

  void Say(const char* what, const Collider& other) {
    // A collider may be destroyed before its exit is told. Its node isn't asked for then, and a
    // question mark stands for the name.
    story += GetNode().Name() + what + (other.IsDestroyed() ? "?" : other.GetNode().Name()) + " ";
  }
  void OnTriggerEnter(Collider& other) override {
    Say("+", other);
    if (React) React(other);
  }
  void OnTriggerStay(Collider& other) override {
    if (HearsStay) Say("=", other);
  }
  void OnTriggerExit(Collider& other) override { Say("-", other); }
  void OnCollisionEnter(const Collision& collision) override { Say("|", *collision.Other); }
};
}  // namespace

/// Nodes on a field with one physics step a frame.
struct PhysicsTest : SceneTest {
  Physics physics{loop};

  PhysicsTest() {
    story.clear();
    // Must match the length of a test frame, as the tests count steps by frames.
    Time::SetFixedStep(0.1f);
  }
  ~PhysicsTest() override { EXPECT_THAT(errors, testing::IsEmpty()); }

  Handle<Node> Make(const char* name, Vec3 place) {
    auto node = Node::Create(name);
    node->SetPosition(place);
    node->Add<Ear>();
    return node;
  }
  Handle<Node> Figure(const char* name, Vec3 place) {
    auto node = Make(name, place);
    node->Add<Body>();
    // The node is at the feet and the collider one unit above it. A missile's node is at the
    // sphere's middle instead, so its later positions have a height of 1.
    node->Add<CapsuleCollider>()->SetCenter(Up);
    return node;
  }
  Handle<Node> Missile(const char* name, Vec3 place) {
    auto node = Make(name, place + Up);
    node->Add<SphereCollider>()->SetTrigger(true);
    return node;
  }
  std::string Story(int frames = 1) {
    Frames(frames);
    // Empties the story, so the next call returns only what happened since.
    return std::exchange(story, "");
  }
};

TEST_F(PhysicsTest, MovedNodesMeetInTheNextStepAndEachOwnNodeHearsIt) {
  auto hero = Figure("hero", {0, 0, 0}), arrow = Missile("arrow", {5, 0, 0});
  auto part = Make("part", {0, 0, 0});
  part->SetParent(hero.get());
  part->Add<SphereCollider>()->SetTrigger(true);
  // Five units above the hero, so that the arrow can touch one without the other.
  part->Get<SphereCollider>()->SetCenter({0, 5, 0});
  EXPECT_EQ(Story(), "");

  arrow->SetPosition({0.5f, 1, 0});
  EXPECT_EQ(story, "");
  EXPECT_EQ(Story(), "hero+arrow arrow+hero ");
  arrow->Get<Ear>()->HearsStay = true;
  EXPECT_EQ(Story(3), "arrow=hero arrow=hero arrow=hero ");
  hero->SetPosition({0, 0, 9});
  EXPECT_EQ(Story(), "hero-arrow arrow-hero ");

  arrow->SetPosition({0, 5, 9});
  // The part's collider moves with the hero and belongs to its body, yet the event goes to the
  // node that has the collider.
  EXPECT_EQ(Story(), "part+arrow arrow+part ");  // not the hero above it
}

TEST_F(PhysicsTest, StreamsTellTheSameAndEndWithTheirOwner) {
  auto zone = Missile("zone", {0, 0, 0}), hero = Figure("hero", {0, 0, 0});
  std::string heard;
  auto subscriber = New<Record>();
  zone->Get<Collider>()->OnTriggerEnter().Subscribe(subscriber.get(),
                                                    [&](Handle<Collider> other) { heard += other->GetNode().Name(); });
  Frames(1);
  EXPECT_EQ(heard, "hero");
  // Letting go of the subscriber ends the subscription. Switching the zone off and on then raises
  // a new Enter, which must no longer be added.
  subscriber = nullptr;
  zone->Get<Collider>()->SetEnabled(false);
  zone->Get<Collider>()->SetEnabled(true);
  Frames(1);
  EXPECT_EQ(heard, "hero");
}

TEST_F(PhysicsTest, ArmingAnewHidingAndDestroyingEndContacts) {
  auto hero = Figure("hero", {0, 0, 0}), blade = Missile("blade", {0, 0, 0});
  EXPECT_EQ(Story(), "hero+blade blade+hero ");
  blade->Get<Collider>()->SetEnabled(false);
  blade->Get<Collider>()->SetEnabled(true);
  // Only the hero hears the exit, as the blade was the one switched off, but both hear the new
  // contact.
  EXPECT_EQ(Story(), "hero-blade hero+blade blade+hero ");
  blade->SetActive(false);
  EXPECT_EQ(Story(), "hero-blade ");
  blade->SetActive(true);
  EXPECT_EQ(Story(), "hero+blade blade+hero ");
  blade->Destroy();
  // The hero still gets its exit although the blade is gone by then.
  EXPECT_EQ(Story(), "hero-? ");
}

TEST_F(PhysicsTest, AMissileThatIsHiddenByItsTargetHasHitNobodyElse) {
  auto arrow = Missile("arrow", {0.5f, 0, 0});
  for (const char* name : {"a", "b"}) {
    Figure(name, {name[0] == 'a' ? 0.0f : 1.02f, 0, 0})->Get<Ear>()->React = [](Collider& other) {
      // Runs while the target is being told. The arrow is hidden before its own turn, so neither
      // it nor the second target may hear anything, though it touches both from 0.5 and 0.52 away.
      other.GetNode().SetActive(false);
    };
  }
  std::string heard = Story();
  // Which of the two is served first is left open; that just one of them is told is not.
  EXPECT_TRUE(heard == "a+arrow " || heard == "b+arrow ") << heard;
}

TEST_F(PhysicsTest, BodiesCarryTheirNodesAndWallsStopThem) {
  auto hero = Figure("hero", {0, 0, 0});
  auto wall = Make("wall", {3, 0, 0});
  // SetSize takes full lengths, not halves, so the near face is at x = 2.5 and the hero stops at
  // 2. Without the wall, 20 frames at speed 3 would carry it 6 units.
  wall->Add<BoxCollider>()->SetSize({1, 4, 10});
  for (int i = 0; i < 20; ++i) {
    hero->Get<Body>()->Velocity = {3, 0, 0};
    Frames(1);
  }
  // One collision for each side, although the hero goes on pressing against the wall.
  EXPECT_EQ(std::exchange(story, ""), "hero|wall wall|hero ");
  EXPECT_NEAR(hero->Position().x, 2, 0.01f);

  hero->SetActive(false);
  hero->Get<Body>()->Velocity = {-3, 0, 0};
  hero->SetPosition({1, 0, 0});
  EXPECT_EQ(Story(5), "");
  // A hidden body neither moves by its velocity nor pulls its node back, so a place set meanwhile
  // has to stay.
  EXPECT_EQ(hero->Position(), Vec3(1, 0, 0));
}

TEST_F(PhysicsTest, ShapesFollowTheNodeAlsoWhileItWasNeverActive) {
  auto node = Node::Make("enemy");
  node->SetLocalPosition({10, 0, 0});
  node->SetLocalRotation(Euler({0, 90, 0}));
  node->SetLocalScale(2);
  auto capsule = node->Add<CapsuleCollider>();
  capsule->SetCenter({0, 1, 0});
  capsule->SetAxis(CapsuleAxis::Z);
  EXPECT_LT(Distance(capsule->WorldBounds().Center(), {10, 2, 0}), 1e-4f);
  // The capsule lies along the node's z, which the quarter turn lays along x. The scale of 2
  // doubles its length and radius as well as the height of its center.
  EXPECT_LT(Distance(capsule->WorldBounds().Extents(), {2, 1, 1}), 1e-4f);
  EXPECT_LT(Distance(capsule->ClosestPoint({20, 2, 0}), {12, 2, 0}), 1e-4f);

  auto box = node->Add<BoxCollider>();
  box->SetSize({1, 2, 3});
  // Half of (1, 2, 3) times the scale of 2 gives (1, 2, 3) again, and the turn swaps x and z.
  EXPECT_LT(Distance(box->WorldBounds().Extents(), {3, 2, 1}), 1e-4f);
}

TEST_F(PhysicsTest, CastsSeeNodesWhereTheyAreNow) {
  auto a = Figure("a", {5, 0, 0}), b = Figure("b", {8, 0, 0});
  uint32_t enemies = Layers::Mask({"Enemy"});
  b->SetLayer("Enemy", true);
  auto first = [](uint32_t layers = Layers::All) {
    // No frame runs in this test, so each answer depends on the query itself taking in the latest
    // places, layers and switches.
    auto hit = Physics::Linecast(Up, {100, 1, 0}, layers);
    return hit ? hit->Collider->GetNode().Name() : "";
  };
  EXPECT_EQ(first(), "a");
  EXPECT_EQ(first(enemies), "b");
  b->SetPosition({2, 0, 0});
  EXPECT_EQ(first(), "b");
  b->SetLayer("Player");
  EXPECT_EQ(first(enemies), "");
  b->Get<Collider>()->SetEnabled(false);
  EXPECT_EQ(first(), "a");
  EXPECT_FALSE(Physics::CheckSphere({2, 1, 0}, 0.5f));
  EXPECT_EQ(Physics::OverlapSphere({5, 1, 0}, 0.5f).size(), 1);
}

TEST_F(PhysicsTest, ABodyFoundLaterTakesTheCollidersBelowIt) {
  auto hero = Make("hero", {0, 0, 0}), shield = Missile("shield", {0, 0, 0});
  hero->Add<SphereCollider>()->SetCenter(Up);
  EXPECT_EQ(Story(), "hero+shield shield+hero ");
  shield->SetParent(hero.get());
  hero->Add<Body>();
  // Both colliders now belong to the hero's new body, and colliders of one body don't meet.
  // Neither was switched off, so both hear the exit.
  EXPECT_EQ(Story(), "hero-shield shield-hero ");
  shield->SetParent(nullptr);
  // Out from under the hero, the shield is on its own again and meets it anew without having
  // moved.
  EXPECT_EQ(Story(), "hero+shield shield+hero ");
}

TEST_F(PhysicsTest, AFrameWithoutAStepStillReportsWhatWasSwitchedOn) {
  // Far longer than a frame, so no step is due while the test runs.
  Time::SetFixedStep(10);
  Figure("hero", {0, 0, 0});
  Missile("portal", {0, 0, 0});
  EXPECT_EQ(Story(), "hero+portal portal+hero ");
  Time::SetScale(0);
  Missile("trap", {0, 0, 0});
  // With time standing still not even new contacts are told, however many frames pass.
  EXPECT_EQ(Story(5), "");
}
