/*
 * Checks the objects that stand in the field by themselves: the target mark, the chain between two
 * enemies, the rotating ring, the touch effect and the zones that notice the hero. Each test sets
 * one up, moves the figures by hand, lets a chosen time pass with Play and then looks at
 * positions, states or event counters. The durations are picked to fall between two changes, so
 * altering one usually means working out the expected values again.
 */
#include "battle/character/status/DamageParameter.h"
#include "battle/stage/GoTargeting.h"
#include "battle/stage/StillField.h"
#include "battle/stage/TriggerZones.h"
#include "battle/stage/gimmicks/GoAutoRotation.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "battle/stage/gimmicks/GoCollisionTimeEffect.h"
#include "battle/stage/gimmicks/GoDoor.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "engine/physics/SphereCollider.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/StageEnums.h"

namespace {
template <class T>
Handle<T> Stand(StillField& field, const std::string& prefab, Vec3 place = Vec3(0)) {
  // Running the task to its end means that the node exists before it is placed. The component is
  // looked up on the prefab's top node itself.
  Handle<Node> node = field.Run(GoGimmickBase::MakeAsync(prefab, field->WorldRoot()));
  node->SetPosition(place);
  return node->Get<T>();
}
}  // namespace

TEST(FieldObjects, TheMarkFollowsItsTargetUntilThatDies) {
  StillField field;
  auto mark = Stand<GoTargeting>(field, "Targeting");
  mark->Hide();
  auto goblin = field.Dummy("Goblin", {0, 0, 6});
  mark->Targeting(goblin);
  goblin->GetNode().SetPosition({2, 0, 7});
  field.Play(0.3);
  // Naming the same target a second time must not disturb the mark, which by now has its full size
  // and has followed the goblin to its new place.
  mark->Targeting(goblin);
  EXPECT_NEAR(mark->GetNode().Find("mark")->LocalScale().x, 1, 0.001f);
  EXPECT_LT(Distance(mark->GetNode().Position(), {2, -0.01f, 7}), 0.001f);
  field.Kill(goblin);
  field.Play(0.05);
  EXPECT_FALSE(mark->IsActive());
}

TEST(FieldObjects, AChainHitsAgainAtEachResetAndLetsGoWhenAnEndDies) {
  StillField field;
  field.Hero()->SetInvincibilityMode(false);
  auto one = field.Dummy("Goblin", {-3, 0, 5}), other = field.Dummy("Goblin", {3, 0, 5});
  auto chain = Stand<GoChainCharacter>(field, "GoChainCharacter");
  chain->Initialize(one, other, New<DamageParameter>(E_DamageType::Unknown, 5, nullptr), 0, 1);
  auto hits = field.Count(field.Hero()->OnDamage()), ownHits = field.Count(field.Enemies().OnEnemyDamage());
  // The hero now stands on the line between the two ends, which runs from x -3 to 3 at z 5. With a
  // reset each second he is hit at about 0, 1 and 2 seconds, so 2.5 seconds make 3 hits.
  field.Hero()->GetNode().SetPosition({1, 0, 5});
  field.Play(2.5);
  EXPECT_EQ(*hits, 3);
  EXPECT_EQ(*ownHits, 0);
  EXPECT_TRUE(one->IsChained() && other->IsChained());

  field.Kill(other);
  field.Play(2);
  EXPECT_EQ(*hits, 3);
  EXPECT_FALSE(one->IsChained() || chain->IsActive());
}

TEST(FieldObjects, ATimedRingGrowsShrinksAwayAndComesBack) {
  StillField field;
  auto ring = Node::Create("ring")->Add<GoAutoRotation>();
  std::vector<Handle<Node>> members{Node::Create("a"), Node::Create("b"), Node::Create("c"), Node::Create("d")};
  ring->Initialize(&field.Hero()->GetNode(), members, 90, 3, 3, 7);
  ring->SetTime(2, 2);
  Vec3 middle = field.Hero()->Position() + Up;
  // At 90 degrees a second, one second is a quarter turn, and four members stand a quarter turn
  // apart: the first is now to the right and the second behind. With 2 seconds shown and 2 hidden,
  // the ring is there at 1, gone at 3 and back at 5.
  field.Play(1);
  EXPECT_LT(Distance(members[0]->Position(), middle + Right * 3.0f), 0.1f);
  EXPECT_LT(Distance(members[1]->Position(), middle - Forward * 3.0f), 0.1f);
  field.Play(2);
  EXPECT_FALSE(members[0]->IsActive());
  field.Play(2);
  EXPECT_TRUE(members[0]->IsActive());
  EXPECT_NEAR(Distance(members[0]->Position(), middle), 3, 0.1f);
}

TEST(FieldObjects, ATouchPutsItsEffectOnTargetsAndAgainAfterAReset) {
  StillField field;
  auto node = Node::Create("touch");
  node->SetPosition({0, 1, 6});
  node->Add<SphereCollider>()->SetTrigger(true);
  auto touch = node->Add<GoCollisionTimeEffect>();
  touch->Initialize(New<DataTimeEffect>(TimeEffectMaster::Get("MoveSpeedDownSlowTile"), 1, nullptr, 0),
                    [](std::string_view tag) { return tag == "Enemy"; });
  auto goblin = field.Dummy("Goblin", {0, 0, 6});
  auto speed = goblin->Status()->MoveSpeed();
  for (int32_t round = 0; round < 2; ++round) {
    field.Play(0.2);
    EXPECT_LT(goblin->Status()->MoveSpeed(), speed);
    field.Play(1);
    // The goblin still stands in the trigger, yet the effect has run out: one touch counts once
    // until the collider is reset.
    EXPECT_EQ(goblin->Status()->MoveSpeed(), speed);
    touch->ResetCollider();
  }
}

TEST(FieldObjects, ZonesTellOfTheHeroButPortalAndDoorNotOfOneWhoStoodThere) {
  StillField field;
  Vec3 here = field.Hero()->Position();
  auto sanctuary = Stand<GoSanctuary>(field, "Stage/StageSanctuary", here);
  auto portal = Stand<GoPortal>(field, "Stage/StagePortal", here);
  auto door = Stand<GoDoor>(field, "Stage/StageDoor", here);
  door->Initiailze(E_Direction4::Left, false);
  door->OpenAsync().Forget();
  // The order is sanctuary, portal, door, and the expected vectors below follow it.
  auto counts = {field.Count(sanctuary->OnEnter()), field.Count(portal->OnEnter()), field.Count(door->OnEnter())};
  auto walkIn = [&] {
    // He stops at both places long enough for the zones to notice that he left before he comes
    // back.
    for (Vec3 place : {here + Forward * 5.0f, here}) {
      field.Hero()->GetNode().SetPosition(place);
      field.Play(0.2);
    }
  };
  auto told = [&] {
    std::vector<int32_t> numbers;
    for (auto& count : counts) numbers.push_back(*count);
    return numbers;
  };
  // The hero has stood inside all three from the beginning. Only the sanctuary reports that;
  // portal and door wait until he has left and entered again.
  field.Play(0.2);
  EXPECT_EQ(told(), std::vector({1, 0, 0}));
  walkIn();
  EXPECT_EQ(told(), std::vector({2, 1, 1}));
  sanctuary->Hide();
  portal->Hide();
  field.Run(door->CloseAsync());
  walkIn();
  EXPECT_EQ(told(), std::vector({2, 1, 1}));
  EXPECT_TRUE(door->GetNode().Child("bar")->IsActive());
}
