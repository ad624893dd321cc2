/*
 * Lets blows, effects and moves act on characters in a small battle and checks what is left after
 * some played time. Most tests build a Sparring field, place dummies, strike them with TestBlow
 * and read the returned damage, the HP or the words on the overlay. Time passes only when a test
 * plays it, so two calls in a row happen at the same moment. Fresh blows keep the waiting times
 * between hits out of tests that are about something else.
 */
#include "base/device/PerformanceController.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/Sparring.h"
#include "battle/character/effects/CharacterHpLinkManager.h"
#include "battle/character/effects/OverlapAttackManager.h"
#include "battle/character/effects/ShieldHp.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/EnemyStagger.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/GoDamageText.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Layers.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/text/Localize.h"

namespace {
using Words = std::vector<std::string>;

Words TextsOn(const FieldOverlay& overlay) {
  Words words;
  for (auto& text : overlay.GetNode().GetAllBelow<GoDamageText>())
    words.push_back(text->GetNode().GetBelow<Text>()->GetText());
  return words;
}

TEST(CharacterHits, EachGateHoldsBackTheHitsThatComeTooSoon) {
  struct Case {
    const char* name;
    E_DamageType type;
    std::string key;
    bool sameAttacker;
    // Seconds: at shut after the first hit the second is refused, and open later it lands. For the
    // trap that is 0.4 and 0.55 after the first.
    double shut, open;
  };
  for (auto& [name, type, key, sameAttacker, shut, open] :
       {Case{"attacker", E_DamageType::Missile, "", true, 0.05, 0.1},
        {"trap", E_DamageType::GroundTrap, "", false, 0.4, 0.15},
        {"key", E_DamageType::Missile, "Arrow", false, 0.9, 0.15}}) {
    Sparring field;
    auto dummy = field.Dummy();
    TestBlow first(10, type), other(10, type);
    first.Key = other.Key = key;
    // For the trap and the key another blow strikes, so the refusal must come from the shared kind
    // or key and not from the attacker.
    auto& second = sameAttacker ? first : other;
    EXPECT_EQ(first.Hit(dummy), 10) << name;
    field.Play(shut);
    EXPECT_EQ(second.Hit(dummy), 0) << name;
    field.Play(open);
    // The refused hit must not start the wait again: the trap lands only 0.15 after a refusal,
    // though 0.4 was too soon after a real hit.
    EXPECT_EQ(second.Hit(dummy), 10) << name;
  }
}

TEST(CharacterHits, NoHealIsToldOfWhoHasFallen) {
  Sparring field(/*overlay*/ true);
  auto hero = field.Hero();
  for (bool isDead : {false, true}) {
    if (isDead) hero->ForceDamage(hero->CurrentHp(), {}, false, false);
    // Gives the numbers of the round before time to vanish, or the fallen hero's round would find
    // them.
    field.Play(5);
    hero->HealByRateLikeRecoveryHp(0.1f);
    hero->RecoveryHpCustom(1);
    hero->HealMana(0.1f);
    field.Play(0.2);
    EXPECT_EQ(TextsOn(*field->Overlay()).empty(), isDead);
  }
}

TEST(CharacterHits, TheInvincibleConfirmAHitOfNothingAndTakeOnlyForcedDamage) {
  Sparring field;
  auto dummy = field.Dummy();
  dummy->SetInvincibilityMode(true);
  TestBlow blow(10, E_DamageType::GroundTrap);
  EXPECT_EQ(blow.Hit(dummy), 0);
  // The attacker is still told of its hit, once and with 0.
  EXPECT_EQ(blow.Confirmed, std::vector<int64_t>{0});
  EXPECT_EQ(dummy->DamageByManual(blow.Param), 0);
  dummy->ForceDamage(7, {}, false, false);
  // A dummy has 1000 HP, and only the forced 7 came through.
  EXPECT_EQ(dummy->CurrentHp(), 993);

  dummy->SetInvincibilityMode(false);
  // Lands without any time played, so the trap that did nothing has not started the wait that
  // traps share.
  EXPECT_EQ(TestBlow(10, E_DamageType::GroundTrap).Hit(dummy), 10);
}

TEST(CharacterHits, AGuardSaysThatItHoldsThemOff) {
  Sparring field(true);
  auto dummy = field.Dummy();
  auto words = [&] { return TextsOn(*field->Overlay()); };
  dummy->SetInvincibilityMode(true);  // the fight stands still
  TestBlow(10).Hit(dummy);
  EXPECT_EQ(words(), Words{});

  dummy->SetInvincibilityMode(false);
  dummy->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("HolyShield"), 1, nullptr, 0));
  TestBlow(10).Hit(dummy);
  EXPECT_EQ(words(), Words{Localize::Get("GuardText")});
}

TEST(CharacterHits, AShareTooSmallToHurtShowsNoNumber) {
  Sparring field(true);
  auto dummy = field.Dummy();
  auto share = [](int64_t damage) { return New<DamageParameter>(E_DamageType::AttackNormal, damage, nullptr, 0.1f); };
  // A tenth of 3 rounds down to nothing, while a tenth of 30 below is 3 and is shown.
  EXPECT_EQ(dummy->DamageByManual(share(3)), 0);
  EXPECT_EQ(TextsOn(*field->Overlay()), Words{});
  EXPECT_EQ(dummy->DamageByManual(share(30)), 3);
  EXPECT_EQ(TextsOn(*field->Overlay()), Words{"3"});
}

TEST(CharacterHits, EvasionHasALimitAndWorksOnMissilesOnly) {
  Sparring field;
  // Enough HP to outlive up to 2000 points of damage, since a dead dummy would stop counting.
  auto dummy = field.Dummy({0, 0, 4}, [](auto& row) { row.HpMin = row.HpMax = 100'000; });
  dummy->Status()->ApplyEvasion(900);
  int64_t byMissiles = 0, byBodies = 0;
  for (int32_t i = 0; i < 1000; ++i) {
    byMissiles += TestBlow(1).Hit(dummy);
    byBodies += TestBlow(1, E_DamageType::BodyAttack).Hit(dummy);
  }
  // Evasion was set to 900 thousandths, yet about 300 of 1000 missiles land, so it counts as 700
  // at most. The spread of such a count is about 15, which makes 50 a wide margin.
  EXPECT_NEAR(double(byMissiles), 300, 50);
  EXPECT_EQ(byBodies, 1000);
}

TEST(CharacterHits, AKnockBackGoesItsWayAndEndsAlsoBehindTheScreenSaver) {
  // A push of 100 moves the dummy by 2, and resistance takes its thousandths off that: 500 leaves
  // 1. Under the screen saver nothing moves, but the knock-back state must still end.
  for (auto [resist, profile, way] : {std::tuple{0, PerformanceType::Default, 2.0f},
                                      {500, PerformanceType::Default, 1.0f},
                                      {1000, PerformanceType::Default, 0.0f},
                                      {0, PerformanceType::ScreenSaver, 0.0f}}) {
    Sparring field;
    auto dummy = field.Dummy({0, 0, 3}, [resist](auto& row) { row.KnockbackResist = resist; });
    PerformanceController::UpdatePerformance(profile);
    Vec3 from = dummy->Position();
    TestBlow blow(1);
    blow.Push = 100;
    // One unit behind the dummy, so that the push goes along +z, where the distance is measured.
    blow.Place->SetPosition(from - Forward);
    blow.Hit(dummy);
    field.Play(0.5);
    EXPECT_NEAR(dummy->Position().z - from.z, way, 0.2f);
    EXPECT_FALSE(dummy->IsKnockBack());
    // The profile is shared by the whole program and would otherwise carry over into the next case
    // and later tests.
    PerformanceController::UpdatePerformance(PerformanceType::Default);
  }
}

TEST(CharacterHits, StaggersInARowGrowShorterUntilAPause) {
  Sparring field;
  EnemyStagger stagger;
  // Pauses run from the start of the stagger before. 1.1 after one of length 1 is 0.1 past its
  // end, and the next is shorter by 0.2. 2.1 after one of 0.6 leaves 1.5 of rest, and the full
  // length is back.
  for (auto [pause, length] : {std::pair{0.0f, 1.0f}, {1.1f, 0.8f}, {1.0f, 0.6f}, {2.1f, 1.0f}}) {
    stagger.Step(pause);
    EXPECT_NEAR(stagger.LengthOf(1, 0), length, 0.001f);
    stagger.Begin(length);
  }
}

TEST(CharacterTargets, BossesComeFirstAndThoseInSightBeforeTheHidden) {
  Sparring field;
  auto near = field.Dummy({-1.5f, 0, 0});
  EXPECT_EQ(field.Hero()->FindTarget().get(), near.get());
  auto boss = field.Dummy({0, 0, 5}, [](auto& row) { row.Grade = "Boss"; });
  EXPECT_EQ(field.Hero()->FindTarget().get(), boss.get());
  // Stands in the line to the boss, which is now hidden, so the choice falls back to the near one.
  field.Dummy({0, 0, 3});
  EXPECT_EQ(field.Hero()->FindTarget().get(), near.get());
}

TEST(CharacterMoves, AJumpLandsOnItsTargetWhateverTheStep) {
  for (int32_t steps : {60, 12}) {
    Field field{{.stepsPerSecond = steps, .waves = false}};
    auto goblin = field.Spawn("Goblin", field.Hero()->Position() + Vec3(0, 0, 5));
    // Its own behaviour would otherwise move the goblin during the jump.
    goblin->StopLogic();
    Vec3 target = goblin->Position() + Vec3(3, 0, 0);
    float highest = 0;
    goblin->OnJumpPosition().Subscribe(goblin.get(),
                                       [&](Vec3, float) { highest = std::max(highest, goblin->Position().y); });
    field.Run(goblin->JumpAsync(target, 0.9f, false, 20, "Jump"));
    EXPECT_LT(Distance(goblin->Position(), target), 0.01f);
    // The top of a throw of duration t under gravity g is g × t² / 8, here 20 × 0.81 / 8 = 2.025.
    EXPECT_NEAR(highest, 20 * 0.9f * 0.9f / 8, 0.1f);
  }
}

TEST(CharacterMoves, WhoFliesIsNeverPushedToWhereNobodySeesOrReachesIt) {
  for (auto layer : {"Obstacle", "Unwalkable"}) {
    Sparring field;
    auto flyer = field.Dummy({0, 0, 3}, [](auto& row) { row.MoveType = "Flying"; });
    auto rock = Node::Create("rock");
    rock->SetLayer(layer);
    rock->SetPosition(flyer->Position() + Forward * 3.0f);
    rock->Add<BoxCollider>()->SetSize({6, 2, 4});  // from a unit behind it on
    // The box is 4 deep around its centre, so its near face lies 2 before it, one unit from where
    // the flyer began.
    const float edge = rock->Position().z - 2;
    // A push of 1 would end on the face from the first gap and 0.9 inside the box from the second.
    for (float gap : {1.0f, 0.1f}) {
      flyer->GetNode().SetPosition({flyer->Position().x, 0, edge - gap});
      flyer->Knockback(Forward, 1, 0.3f, 0).Forget();
      field.Play(0.5);
      EXPECT_LT(flyer->Position().z, edge);
    }
    // Standing at the edge must not hold the flyer fast: a push away still moves it.
    flyer->Knockback(-Forward, 1, 0.1f, 0).Forget();
    field.Play(0.5);
    EXPECT_LT(flyer->Position().z, edge - 0.5f);
  }
}

TEST(CharacterLives, APooledMonsterBringsNothingFromItsLastLife) {
  Sparring field(true);
  auto first = field.Dummy({0, 0, 4}, [](auto& row) {
    row.MoveType = "Flying";
    row.ShieldHpMin = row.ShieldHpMax = 50;
  });
  first->ApplyTimeEffect(Sparring::Effect("Freeze", 0, 60, [](auto& row) { row.AttachEffect = "fx_freeze"; }));
  first->SetWindVelocity({5, 0, 0});
  first->Intake().SetIgnoreHitDamageByAI(true);
  first->SetIgnoreCC(true);
  first->SetLockDirection(true);
  first->SetHideSettingByAI(true);
  // Far more than shield and HP together, and the three seconds after it let the body return to
  // the pool.
  first->ForceDamage(5000, {}, false, false);
  field.Play(3);

  auto second = field.Dummy();
  // Stops the test if another object was handed out, as the checks below would then prove nothing
  // about reuse.
  ASSERT_EQ(second, first);
  Vec3 place = second->Position();
  field.Play(0.5);
  // The old wind of 5 would have carried it 2.5 units by now.
  EXPECT_EQ(second->Position(), place);
  EXPECT_TRUE(second->IsActive() && second->CharacterRoot()->IsActive());
  EXPECT_FALSE(second->IsCantControlState() || second->IgnoreCC() || second->ShieldHp());
  EXPECT_TRUE(second->AttachEffectRoot()->Children().empty());
  EXPECT_EQ(second->GetNode().Layer(), Layers::Index("Enemy"));
  // A leftover shield or the old order to ignore hits would make this 0.
  EXPECT_EQ(TestBlow(10).Hit(second), 10);
}

TEST(CharacterLives, WhoAppearsWhileTheMonstersTimeIsSlowedMovesSlowlyToo) {
  Sparring field;
  // Set before the dummy exists, so the dummy has to take up the running scale as it appears.
  field.Battle().TimeScale()->SetTimeScale(E_Team::Enemy, 0.3f, 2);
  auto late = field.Dummy();
  EXPECT_FLOAT_EQ(late->Animation()->GetAnimator()->Speed(), 0.3f);
  field.Play(2.1f);
  EXPECT_FLOAT_EQ(late->Animation()->GetAnimator()->Speed(), 1);
}

TEST(EnemyShield, ItTakesHitsFirstAndGrowsBackAfterAPause) {
  Sparring field(true);
  auto dummy = field.Dummy();
  dummy->SetShield(100, 10, 2, false);
  EXPECT_EQ(TestBlow(30).Hit(dummy), 0);
  field.Play(3);
  // 100 - 30 leaves 70. After 2 seconds of rest it regains 10 a second, and one such second has
  // passed.
  EXPECT_EQ(dummy->ShieldHp()->Current(), 80);
  // Manual damage goes past the shield, so the blow of 150 still meets 80 and 70 get through.
  EXPECT_EQ(dummy->DamageByManual(TestBlow(5).Param), 5);
  EXPECT_NEAR(double(TestBlow(150).Hit(dummy)), 70, 1);
}

TEST(LinkedHealth, HitsGoToThePoolAndItsEndKillsTheMembersInTurn) {
  Sparring field;
  for (int32_t round = 0; round < 2; ++round) {  // the key serves again
    auto first = field.Dummy({2, 0, 4}), second = field.Dummy({-2, 0, 4});
    for (auto& member : {first, second}) field->HpLinkManager()->AddLink("twins", member, 1);
    // The pool of two dummies holds 2000. It takes the 1500, so the member itself loses nothing,
    // and the heal of 5000 stops at 2000 again.
    EXPECT_EQ(TestBlow(1500).Hit(first), 0);
    first->Heal(5000, false);
    EXPECT_EQ(field->HpLinkManager()->GetLinker("twins", 1)->GetHpInfo().Hp, 2000);
    TestBlow(2000).Hit(second);
    // The member that was struck dies at once, the other one within the time played next.
    EXPECT_TRUE(second->IsDie() && !first->IsDie());
    field.Play(0.6);
    EXPECT_TRUE(first->IsDie());
    // Lets the fallen leave before the same key has to build a full pool again.
    field.Play(2);
  }
}

TEST(HitStreaks, AnotherTargetOrAPauseEndsThem) {
  Sparring field;
  auto a = field.Dummy({2, 0, 4}), b = field.Dummy({-2, 0, 4});
  auto streaks = field->OverlapAttackManager();
  for (auto& target : {a, a, a}) streaks->OveralAttack(7, target, 2);
  EXPECT_EQ(streaks->GetOverlapCount(7), 3);
  // A new target starts again at 1. The 9 given here doesn't lengthen the streak, which still
  // stands after 1.9 seconds and is over after 2.1.
  streaks->OveralAttack(7, b, 9);
  field.Play(1.9);
  EXPECT_EQ(streaks->GetOverlapCount(7), 1);
  EXPECT_FALSE(streaks->CanOverlapAttack(7, *a));
  field.Play(0.2);
  EXPECT_FALSE(streaks->CanOverlapAttack(7, *b));
}
}  // namespace
