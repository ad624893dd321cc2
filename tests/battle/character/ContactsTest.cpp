/*
 * Puts a trigger ball tagged as an enemy and a missile ball in one place and runs physics frames
 * to see what the enemy's CollisionEventHandler reports. The fixture's two subscriptions write
 * "enter " for a contact and "hurt " for damage into one string, which After hands over and
 * empties. The tests then change tags, layers, pauses and lifetimes and compare that string.
 */
#include <gmock/gmock.h>

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/root/BattleLayers.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneFixture.h"

namespace {
struct Thorn : Component, ICollisionAttacker {
  // Retagging the victim turns "hurt " off while "enter " still comes.
  bool IsTargetTag(std::string_view tag) const override { return tag == "Enemy"; }
  Ref<DamageParameter> DamageParam() const override { return nullptr; }
  Node& AttackerNode() const override { return GetNode(); }
  int32_t KnockBackPower() const override { return 0; }
  std::string_view KeyForDamageTimeCheck() const override { return ""; }
  int32_t HashCode() const override { return 0; }
  float IgnoreHitTimeByHashCode() const override { return 0; }
  bool IsCheckEvasion() const override { return false; }
  void OnHitConfirm(GoCharacterBase&, int64_t) override {}
};

/// An enemy with a thorn stuck in it.
struct FieldContacts : SceneTest {
  Physics physics{loop};
  Handle<Node> victim = Ball("Enemy"), thorn = Ball("Missile");
  // Must be declared after victim, because members are initialised in the order of their
  // declaration and this one dereferences it.
  Handle<CollisionEventHandler> relay = victim->Add<CollisionEventHandler>();
  std::string story;

  FieldContacts() {
    victim->SetTag("Enemy");
    thorn->Add<Thorn>();
    relay->OnEnterTrigger().Subscribe(relay.get(), [this](Collider&) { story += "enter "; });
    relay->OnCollisionDamageEvent().Subscribe(relay.get(), [this](ICollisionAttacker&) { story += "hurt "; });
  }
  ~FieldContacts() override { EXPECT_THAT(errors, testing::IsEmpty()); }

  static Handle<Node> Ball(const char* layer) {
    auto node = Node::Create(layer);
    node->SetLayer(layer);
    node->Add<Body>();
    node->Add<SphereCollider>()->SetTrigger(true);
    return node;
  }
  // Empties the story as it returns it, so an expectation sees only what came since the last call.
  std::string After(int frames) {
    Frames(frames);
    return std::exchange(story, "");
  }
};

TEST_F(FieldContacts, OnlyAttackersOfItsTagHurtAndIgnoredLayersGetThroughAsParticlesAlone) {
  EXPECT_EQ(After(3), "enter hurt ");
  victim->SetTag("Player");
  // A pause of 0 makes the unmoved pair report its contact afresh.
  relay->ColliderOnOffTimer(0);
  EXPECT_EQ(After(3), "enter ");

  victim->SetTag("Enemy");
  relay->SetIgnoreLayer(thorn->Layer());
  relay->ColliderOnOffTimer(0);
  EXPECT_EQ(After(3), "");
  // Tells the listener of the hit directly, with no frame run, so physics and its ignored layer
  // have no part in it.
  victim->Get<ParticleHitListener>()->OnParticleHit(*thorn);
  EXPECT_EQ(story, "enter hurt ");
}

TEST_F(FieldContacts, ALingeringAttackHitsAgainAfterTheLatestPause) {
  After(1);
  relay->ColliderOnOffTimer(0.5f);
  EXPECT_EQ(After(3), "");
  // Restarts the wait while the first pause still runs: the four frames that follow must stay
  // quiet too.
  relay->ColliderOnOffTimer(0.5f);
  EXPECT_EQ(After(4), "");
  EXPECT_EQ(After(3), "enter hurt ");
}

TEST_F(FieldContacts, NoPauseOutlastsAReturnToThePoolOrTheOtherTimer) {
  for (auto pause : {&CollisionEventHandler::ColliderOnOffTimer, &CollisionEventHandler::IgnoreEventOnOffTimer}) {
    (*relay.*pause)(9);
    EXPECT_EQ(After(2), "");
    victim->SetActive(false);
    (*relay.*pause)(9);
    victim->SetActive(true);
    EXPECT_EQ(After(2), "enter hurt ");
  }
  // The long collider pause must give way as soon as the other timer starts; no frame runs before
  // the check.
  relay->ColliderOnOffTimer(9);
  relay->IgnoreEventOnOffTimer(0.1f);
  EXPECT_TRUE(relay->GetCollider()->IsEnabled());
}

TEST_F(FieldContacts, AnAttackerThatTheContactDestroysDoesNotHurt) {
  // Subscribed after the fixture's own handler, which has already written "enter " when the thorn
  // goes.
  relay->OnEnterTrigger().Subscribe(relay.get(), [this](Collider&) { thorn->Destroy(); });
  EXPECT_EQ(After(3), "enter ");
}

TEST_F(FieldContacts, LayersMeetAsTheGameNeedsThem) {
  BattleLayers::SetMeetings();
  for (auto [one, other, meets] : {std::tuple{"EnemyFixed", "Missile", true},
                                   {"EnemyFixed", "Enemy", false},
                                   {"Missile", "Missile", false},
                                   {"Pet", "Missile", false},
                                   {"Pet", "Player", false},
                                   {"Player", "EnemyFlying", true},
                                   {"Wall", "PlayerFlying", true},
                                   {"Obstacle", "EnemyFlying", false},
                                   {"Unwalkable", "Enemy", true},
                                   {"Unwalkable", "EnemyWalkOnTheWater", false},
                                   {"Unwalkable", "Missile", false},
                                   {"Default", "Player", true},
                                   {"PickingGround", "Player", false}}) {
    victim->SetLayer(one);
    thorn->SetLayer(other);
    relay->ColliderOnOffTimer(0);
    // Only the beginning is compared, since "hurt " may follow "enter ".
    EXPECT_EQ(After(3).starts_with("enter"), meets) << one << " " << other;
  }
}
}  // namespace
