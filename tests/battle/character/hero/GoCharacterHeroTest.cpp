/*
 * Plays the hero through whole fights and single actions: walking, tapping, dashing, casting,
 * being halted, falling and rising. Most tests build a field without waves, take the hero from it,
 * spawn a foe at an offset, give an order and step the field until a time or condition is met.
 * Input comes from a scripted controller that sends the streams the hero listens to, and outcomes
 * are read from positions, targets and subscribed events. Orders that return a task are either run
 * to their end or forgotten, which decides whether the test can interfere while they play.
 */
#include "battle/character/hero/GoCharacterHero.h"

#include <gtest/gtest.h>

#include "base/device/OptionSaveData.h"
#include "battle/Field.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/animation/Animator.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/stage/EnemyMaster.h"
#include "tools/players/SampleGear.h"

namespace {

/// A finger that the test moves.
struct Finger : IHeroController {
  explicit Finger(Handle<GoCharacterHero> hero, bool isPad) {
    // The option is one shared instance, so a finger sets it anew and doesn't rely on what an
    // earlier test left there.
    OptionSaveData::Instance()->TouchMove = !isPad;
    hero->ControlOn(this);
  }
  void Start() override {}
  void Stop() override {}
  void Push(float power, Vec2 direction) { _subjectInput.Send({power, direction, {}}); }
  void Lift(Vec3 pixel = {}) { _subjectRelease.Send(pixel); }
  void TouchTwice() { _subjectDouble.Send(); }
  // A tap is just a release at a pixel. The world point is projected first, so the result depends
  // on where the camera stands at that moment.
  void TapOn(Vec3 point) { Lift(BattleManager::Instance()->Util()->WorldToUIPosition(point)); }
};

Vec3 PlaceOf(Handle<GoCharacterBase> character) { return character->GetNode().Position(); }

/// A foe that stands still and doesn't fall.
Handle<GoCharacterEnemy> SpawnDummy(Field& field, Vec3 fromHero, const std::string& kind = "Slime") {
  // The offset counts from where the hero is at the time of the call, not from where it started.
  auto dummy = field.Spawn(kind, PlaceOf(field.Hero()) + fromHero);
  dummy->StopLogic();
  dummy->SetInvincibilityMode(true);
  return dummy;
}

Ref<DataHeroActiveSkill> ActiveSkillLike(int32_t id, std::function<void(HeroActiveSkillMaster&)> change = {}) {
  // The row is copied, so a change stays with this skill and doesn't reach the master data that
  // other tests read.
  auto row = New<HeroActiveSkillMaster>(*HeroActiveSkillMaster::Get(id));
  if (change) change(*row);
  return New<DataHeroActiveSkill>(row, 1);
}

constexpr int32_t WhirlwindId = 11, FireballId = 31, HealingLightId = 71;

TEST(FieldHero, WalksUpToAFoeKillsItAndIsCreditedWithIt) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  // Both events write into one string, which checks their order and that each came once.
  std::string told;
  hero->OnKillByWeapon().Subscribe(hero.get(), [&](auto) { told += "weapon "; });
  hero->OnKill().Subscribe(hero.get(), [&](auto) { told += "kill"; });

  auto slime = field.Spawn("Slime", PlaceOf(hero) + Vec3(0, 0, 5));
  int64_t hp = slime->CurrentHp();
  field.PlayUntil([&] { return slime->IsDie(); }, 30);
  field.Step();

  EXPECT_EQ(told, "weapon kill");
  // The last blow may take more than was left, so the damage is at least the starting health, not
  // exactly it.
  EXPECT_GE(hero->GetDamageMeterList().front().second, hp);
  hero->ClearDamageMeter();
  EXPECT_EQ(hero->GetDamageMeterForLog()[1], 0);
}

TEST(FieldHero, EachAttackOfEachWeaponHitsFromWhereTheHeroStops) {
  for (int32_t weapon : {1, 11101, 11102, 11103, 11104, 11105, 11106}) {
    for (float gap : {2.2f, 2.6f, 4.0f, 8.0f}) {
      SCOPED_TRACE(Format("weapon {0}, foe at {1}", weapon, gap));
      Field field{{.waves = false, .prepare = [&](SceneParam& param) {
                     // The weapon is put in hand while the scene is prepared, so the hero starts
                     // the fight with it.
                     param.CharacterModel->SetEquip(E_EquipSlot::Weapon, SampleGear::Give(weapon, 1).First());
                   }}};
      auto hero = field.Hero();
      auto row = New<EnemyMaster>(*EnemyMaster::Get("Slime"));
      // The foe must outlast 7 s of blows and not be pushed, or the chosen gap would no longer be
      // what is tested.
      row->HpMin = row->HpMax = 1'000'000;
      row->KnockbackResist = 1000;
      row->AI = "none";
      field.Run(
          field.Battle().EnemyManager()->CreateEnemy(New<DataCharacterEnemy>(row, 1), PlaceOf(hero) + Vec3(0, 0, gap)));
      int attacks = 0, misses = 0;
      // Starts as true because the first attack has none before it to judge. Each attack start
      // then asks whether the one before it has hit and clears the flag. The attack still running
      // at the end isn't judged.
      bool hasHit = true;
      hero->OnNormalAttackStart().Subscribe(hero.get(), [&](auto&&...) {
        ++attacks;
        misses += !std::exchange(hasHit, false);
      });
      field.Battle().EnemyManager()->OnEnemyDamage().Subscribe(hero.get(), [&](auto&) { hasHit = true; });
      field.Play(7);
      EXPECT_GE(attacks, 4);
      EXPECT_EQ(misses, 0);
    }
  }
}

TEST(FieldHero, ThePadHasADeadZoneOnlyAtTheStartOfATouch) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto finger = New<Finger>(hero, true);
  int32_t starts = 0, ends = 0;
  hero->OnMoveStart().Subscribe(hero.get(), [&] { ++starts; });
  hero->OnMoveEnd().Subscribe(hero.get(), [&] { ++ends; });

  // One touch runs through all three steps. A push of 0.1 is still within the dead zone and 0.11
  // begins the movement. After that even 0 keeps the hero going, as the touch hasn't ended.
  for (auto [power, moves] : {std::pair{0.1f, false}, {0.11f, true}, {0.0f, true}}) {
    Vec3 before = PlaceOf(hero);
    for (int32_t frame = 0; frame < 10; ++frame) {
      finger->Push(power, {1, 0});
      field.Step();
    }
    EXPECT_EQ(PlaceOf(hero).x - before.x > 0.3f, moves) << power;
  }
  finger->Lift();
  EXPECT_FALSE(hero->IsMoving());
  // Changes of power within the touch must not count as new movements.
  EXPECT_EQ(std::pair(starts, ends), std::pair(1, 1));
}

TEST(FieldHero, ATapWalksToTheGroundOrPicksAFoe) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto finger = New<Finger>(hero, false);
  field.Step();
  Vec3 goal = PlaceOf(hero) + Vec3(2, 0, 1);
  finger->TapOn(goal);
  field.Play(1.5);
  EXPECT_LT(Distance(PlaceOf(hero), goal), 0.5f);
  EXPECT_FALSE(hero->IsMoving());

  auto near = SpawnDummy(field, {-1.5f, 0, 0}), far = SpawnDummy(field, {0, 0, 4});
  field.Step();
  // The hero picks the nearer foe by itself, so the tap that follows has a choice to overrule.
  EXPECT_EQ(hero->Target().get(), near.get());
  finger->TapOn(PlaceOf(far));
  EXPECT_EQ(hero->Target().get(), far.get());
}

TEST(FieldHero, ATapCallsItBackToTheFoeThatItWalksAwayFrom) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto finger = New<Finger>(hero, false);
  auto foe = SpawnDummy(field, {-1.5f, 0, 0});
  field.Play(0.5);
  const Vec3 fights = PlaceOf(hero), goal = fights + Vec3(5, 0, 0);
  finger->TapOn(goal);
  field.Play(0.5);
  // These two make sure of the situation: the hero has really left, yet still has the foe as its
  // target. A tap on a foe that is already the target must therefore do more than set the target
  // again.
  ASSERT_GT(Distance(PlaceOf(hero), fights), 1);
  ASSERT_EQ(hero->Target().get(), foe.get());
  finger->TapOn(PlaceOf(foe));
  field.Play(0.5);
  EXPECT_LT(Distance(PlaceOf(hero), fights), 1);
}

TEST(FieldHero, ATapPicksAFoeFromHeadToFootThoughItFliesOrIsHigherThanItsCollider) {
  for (const char* kind : {"Slime", "Bat", "Wasp", "Wisp", "GreatWatcher", "DeathReaper", "BogWitch"}) {
    for (Vec3 place : {Vec3(4, 0, 0), Vec3(0, 0, 4), Vec3(0, 0, -4)}) {
      SCOPED_TRACE(kind);
      Field field{{.waves = false}};
      auto finger = New<Finger>(field.Hero(), false);
      auto other = SpawnDummy(field, {-1.5f, 0, 0}), foe = SpawnDummy(field, place, kind);
      field.Step();
      // The height is measured from the character's root, not its node, so for one that flies the
      // taps land on the body and not on the ground below.
      const Vec3 foot = foe->CharacterRoot()->Position(), head = foe->GetPosition(E_CharacterPosition::Top);
      for (float height : {0.05f, 0.5f, 0.9f}) {
        // Puts the choice back before each tap. Otherwise the first tap that works would let the
        // later heights pass.
        field.Hero()->SetTarget(other);
        finger->TapOn(foot + (head - foot) * height);
        EXPECT_EQ(field.Hero()->Target().get(), foe.get()) << height;
      }
    }
  }
}

TEST(FieldHero, ATapPicksTheForemostOfThoseWhoStandBehindEachOther) {
  Field field{{.waves = false}};
  auto finger = New<Finger>(field.Hero(), false);
  auto giant = SpawnDummy(field, {0, 0, 5}, "Ogre"), small = SpawnDummy(field, {0, 0, 3});
  field.Step();
  // At 0.5 the tap lands on the small one in front, and at 3 it passes over its head and meets the
  // giant. Going back to the small one shows that the giant, once picked, isn't preferred.
  for (auto& [foe, height] : {std::pair{small, 0.5f}, {giant, 3.0f}, {small, 0.5f}}) {
    finger->TapOn(PlaceOf(foe) + Up * height);
    EXPECT_EQ(field.Hero()->Target().get(), foe.get());
  }
}

TEST(FieldHero, ADashGoesItsDistanceOnceForEachCharge) {
  for (int32_t steps : {60, 12}) {
    Field field{{.stepsPerSecond = steps, .waves = false}};
    auto hero = field.Hero();
    std::string told;
    // Writes "early" if the event is told before the hero counts as dashing, which would spoil the
    // comparison below.
    hero->OnDashStart().Subscribe(hero.get(), [&] { told += hero->IsDash() ? "start " : "early "; });
    hero->OnDashEnd().Subscribe(hero.get(), [&] { told += "end "; });
    field.PlayUntil([&] { return hero->StatusHero()->IsDashReady(); });

    Vec3 from = PlaceOf(hero);
    float speed = hero->StatusHero()->DashSpeed();
    field.Run(hero->Dash(from + Right, 1));
    // A dash lasts 0.2 s at dash speed. It can end only on a frame, so one frame of travel is
    // allowed for, plus a little: at 12 steps a second that is a twelfth of the speed.
    EXPECT_NEAR(PlaceOf(hero).x - from.x, speed * 0.2f, speed / float(steps) + 0.05f) << steps;

    from = PlaceOf(hero);
    // The charge is spent, so this dash must neither move the hero nor send events. The string
    // still holds one start and one end.
    field.Run(hero->Dash(from + Right, 1));
    field.Play(0.3);
    EXPECT_NEAR(PlaceOf(hero).x, from.x, 0.01f);
    EXPECT_EQ(told, "start end ");
  }
}

TEST(FieldHero, ADashRechargesAsFastAsTheWeaponInHandAllows) {
  constexpr int32_t dagger = 11102, hammer = 11104;
  Field field{{.waves = false}};
  auto data = field.Hero()->DataHero();
  auto secondsWith = [&](int32_t weapon) {
    data->ChangeEquip(DataEquip::Create(weapon, 1), data->DataEquipWeapon());
    return field.Hero()->StatusHero()->DashCoomTime();
  };
  EXPECT_FLOAT_EQ(secondsWith(dagger), 3);
  EXPECT_FLOAT_EQ(secondsWith(hammer), 5);
}

TEST(FieldHero, TheAutomaticDashBacksOffFromACloseFoeAtAnAngle) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto foe = SpawnDummy(field, {0, 0, 1.5f});
  float degrees = 0;
  hero->OnDashStart().SubscribeOnce(hero.get(), [&] {
    // The angle between the way the hero faces as the dash starts and the line straight away from
    // the foe. It must lie between about 12 and 39 degrees. If no dash came it would stay 0 and
    // fail the lower bound.
    degrees = glm::degrees(std::acos(glm::dot(hero->GetNode().Forward(), Normalize(PlaceOf(hero) - PlaceOf(foe)))));
  });
  hero->AutoDash();
  field.PlayUntil([&] { return hero->IsDash(); }, 10);
  EXPECT_GE(degrees, 11.9f);
  EXPECT_LE(degrees, 39.1f);
}

TEST(FieldHero, APlayersOwnDashTakesTheNextAutomaticOneAheadOfItsTime) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  SpawnDummy(field, {0, 0, 8});
  const float charge = hero->StatusHero()->DashCoomTime();
  auto dashes = [&] {
    // Whether a dash is accepted shows at once, so the task needn't be awaited.
    hero->Dash(PlaceOf(hero) + Right, 1).Forget();
    return hero->IsDash();
  };
  auto playAutomaticDash = [&] {
    field.PlayUntil([&] { return hero->IsDash(); }, 20);
    field.PlayUntil([&] { return !hero->IsDash(); }, 2);
  };
  hero->AutoDash();
  playAutomaticDash();
  // The automatic dash has used the charge and yet the player's own goes through, as an advance on
  // the next one. A second own dash is refused. The next automatic one then comes more than one
  // and a half charge times later, and after it the player may borrow again.
  ASSERT_FALSE(hero->StatusHero()->IsDashReady());
  EXPECT_TRUE(dashes());
  const double start = Time::Now();
  field.PlayUntil([&] { return !hero->IsDash(); }, 2);
  EXPECT_FALSE(dashes());
  playAutomaticDash();
  EXPECT_GT(Time::Now() - start, 1.5 * charge);
  EXPECT_TRUE(dashes());
}

TEST(FieldHero, ACastPaysTellsAndFiresOnceWithOrWithoutAMotion) {
  for (int32_t motion : {0, 1}) {
    Field field{{.waves = false}};
    auto hero = field.Hero();
    SpawnDummy(field, {0, 0, 4});
    auto skill = ActiveSkillLike(FireballId, [&](auto& row) { row.MotionIndex = motion; });
    std::string told;
    auto note = [&](auto& stream, const char* word) {
      // The word is captured by value because the callback outlives this call, while the string
      // belongs to the test.
      stream.Subscribe(hero.get(), [&told, word](auto&&...) { told += word; });
    };
    note(hero->OnActiveSkill(), "cast ");
    note(hero->OnActiveSkillForHeroSkill(), "paid ");
    note(hero->OnActiveSkillForMissileProb(), "prob ");
    note(hero->OnActiveSkillForMissileByHoldRepeat(), "repeat ");
    note(hero->OnActiveSkillEnd(), "end");
    int32_t missiles = 0;
    hero->GetActiveMissileShooter(skill->Key())->OnCreate().Subscribe(hero.get(), [&](Handle<GoMissileBase> missile) {
      missiles += missile->InheritCount() == 0;  // not the burst at its end
    });

    // Without mana the order must end with no event told.
    hero->StatusHero()->UseMana(hero->StatusHero()->MaxMana());
    field.Run(hero->SkillAsync(skill));
    EXPECT_EQ(told, "");

    hero->StatusHero()->ResetMana();
    auto cast = hero->SkillAsync(skill);
    EXPECT_EQ(hero->StatusHero()->Mana(), hero->StatusHero()->MaxMana() - skill->Mana());
    // Without a motion the cast is complete when the call returns. With one it goes on over
    // several frames, though the mana has already been paid.
    EXPECT_EQ(cast.IsDone(), motion == 0);
    // A second order during the motion must be ignored. If it weren't, the words would appear
    // twice and a second missile would fly.
    if (motion > 0) hero->SkillAsync(skill).Forget();
    field.Run(cast);
    field.Play(0.5);
    EXPECT_EQ(told, "cast paid prob repeat end");
    EXPECT_EQ(missiles, 1) << motion;
  }
}

TEST(FieldHero, AHealIsStrongerAtOrBelowItsThreshold) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto status = hero->StatusHero();
  auto skill = ActiveSkillLike(HealingLightId, [](auto& row) {
    // Values are in thousandths: heal 200, threshold 300, factor 2000. From 0.29 the heal doubles
    // to 0.4 and gives 0.69; from 0.32 it stays 0.2 and gives 0.52.
    row.SkillValue = 200;
    row.Param1 = 300;
    row.Param2 = 2000;
  });
  for (auto [before, after] : {std::pair{0.29f, 0.69f}, {0.32f, 0.52f}}) {
    status->Revive(before);
    status->ResetMana();
    field.Run(hero->SkillAsync(skill));
    EXPECT_NEAR(status->GetHpInfo().Rate, after, 0.01f);
  }
}

TEST(FieldHero, ACastThatEndsLateDoesNotUndoWhatHaltedTheHero) {
  for (bool dies : {false, true}) {
    Field field{{.waves = false}};
    auto hero = field.Hero();
    SpawnDummy(field, {0, 0, 5});
    hero->StatusHero()->ResetMana();
    auto cast = hero->SkillAsync(ActiveSkillLike(FireballId, [](auto& row) { row.MotionIndex = 1; }));
    bool controlCameBack = false;
    hero->OnControlOn().Subscribe(hero.get(), [&] { controlCameBack = true; });

    // The hero is halted while the cast is still in its motion, either by a blow worth all its
    // health or by losing control.
    dies ? void(hero->StatusHero()->Damaged(hero->CurrentHp())) : hero->ControlOff();
    Vec3 place = PlaceOf(hero);
    // The cast is played to its end, since its closing steps are what could give control back or
    // set the hero moving again.
    field.Run(cast);
    field.Play(1);
    EXPECT_FALSE(hero->IsPlayingSkill());
    EXPECT_FALSE(controlCameBack);
    EXPECT_LT(Distance(PlaceOf(hero), place), 0.01f);
  }
}

/// What a hero may be busy with, each begun a moment ago.
struct Doing {
  const char* Name;
  std::function<void(Field&, Finger&)> Begin;
  bool IsHeld = false;  ///< By the finger, which pushes on.
};
const Doing doings[] = {
    {"fights", [](Field&, Finger&) {}},
    {"is steered", [](Field&, Finger&) {}, true},
    {"dashes", [](Field& field, Finger&) { field.Hero()->Dash(PlaceOf(field.Hero()) + Right, 1).Forget(); }},
    {"spins", [](Field& field, Finger&) { field.Hero()->SkillAsync(ActiveSkillLike(WhirlwindId)).Forget(); }},
    {"is thrown back", [](Field& field, Finger&) { field.Hero()->KnockbackProcess(-Forward, 0.3f, 0.05f).Forget(); }},
};

TEST(FieldHero, NothingDrivesItWhileItIsFrozenOrTakenAwayAndThenItFights) {
  for (auto& doing : doings) {
    for (bool isFrozen : {true, false}) {
      SCOPED_TRACE(std::string(doing.Name) + (isFrozen ? ", frozen" : ", taken away"));
      Field field{{.waves = false}};
      auto hero = field.Hero();
      auto finger = New<Finger>(hero, true);
      SpawnDummy(field, {0, 0, 6});
      // Without a charge the dash among the doings wouldn't start, and that case would test
      // nothing.
      field.PlayUntil([&] { return hero->StatusHero()->IsDashReady(); });
      // Steps frame by frame because a held pad has to be pushed anew before each one.
      auto play = [&](double seconds) {
        for (double end = Time::Now() + seconds; Time::Now() < end; field.Step()) {
          if (doing.IsHeld) finger->Push(1, {1, 0});
        }
      };
      doing.Begin(field, *finger);
      play(0.1);

      isFrozen ? hero->SetFreeze(true) : hero->ControlOff();
      play(0.1);
      // The place is noted a tenth of a second after the halt, and from then on the hero may not
      // drift more than 0.02.
      Vec3 place = PlaceOf(hero);
      int32_t attacks = 0;
      hero->OnNormalAttackStart().Subscribe(hero.get(), [&](auto&&...) { ++attacks; });
      // Orders that would normally set the hero going. While control is taken away none of them
      // may wake it. The dash below is tried on a frozen hero as well.
      if (!isFrozen) {
        hero->AttackMode(true);
        hero->ResumeLogic();
        hero->SkillAsync(ActiveSkillLike(FireballId)).Forget();
      }
      hero->Dash(place + Right, 1).Forget();
      play(0.8);
      EXPECT_LT(Distance(PlaceOf(hero), place), 0.02f);
      EXPECT_EQ(attacks, 0);
      EXPECT_FALSE(hero->IsDash() || hero->IsPlayingSkill());

      // The halt is lifted the same way it was made. The hero must then attack again without
      // further orders.
      isFrozen ? hero->SetFreeze(false) : hero->ControlOn(finger);
      field.PlayUntil([&] { return attacks > 0; }, 6);
    }
  }
}

TEST(FieldHero, LeadsAFightAtTheEdgeBackToTheMiddleAlsoWhileItSpins) {
  for (bool spins : {false, true}) {
    SCOPED_TRACE(spins);
    Field field{{.waves = false}};
    auto hero = field.Hero();
    const auto& ground = *StageBackgroundManager::Current();
    // Puts the hero 7 from the middle along one axis and keeps its height. One foe stands 1
    // further out and the other back at the middle, so the fight starts near the edge with
    // something to draw it inward.
    hero->GetNode().SetPosition(ground.WorldBound().Center() * Vec3(1, 0, 1) + Vec3(0, PlaceOf(hero).y, 7));
    SpawnDummy(field, {0, 0, 1});
    SpawnDummy(field, {0, 0, -7});
    hero->AttackMode(true);
    if (spins) hero->SkillAsync(ActiveSkillLike(WhirlwindId)).Forget();
    field.PlayUntil([&] { return ground.IsInTheMiddle(PlaceOf(hero)); }, 3);
    // The whirlwind must still be playing on arrival, so it was led back and not broken off.
    EXPECT_EQ(hero->IsPlayingSkill(), spins);
  }
}

TEST(FieldHero, TheFingerLeadsAlsoAHeroWhoSpinsAfterItsTarget) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  OptionSaveData::Instance()->TouchMove = false;
  // Uses the field's own controller instead of the scripted finger, so the drag passes through the
  // real input path.
  hero->ControlOn(field->Controller());
  SpawnDummy(field, {0, 0, 5});
  hero->SkillAsync(ActiveSkillLike(WhirlwindId)).Forget();
  Vec3 from = PlaceOf(hero);
  field.Drag({1, 0}, 0.7);
  EXPECT_GT(PlaceOf(hero).x - from.x, 1);
  // The foe stands 5 away along z. Hardly any movement on that axis shows that the drag, and not
  // the target, leads the spin.
  EXPECT_NEAR(PlaceOf(hero).z, from.z, 0.4f);
}

TEST(FieldHero, APickedFoeOrALiftedPadLeavesTheCastThatPlaysAlone) {
  constexpr int32_t leapStrikeId = 131, sunRayId = 161;
  for (int32_t id : {WhirlwindId, leapStrikeId, sunRayId}) {
    for (bool isPad : {false, true}) {
      SCOPED_TRACE(Format("skill {0} pad {1}", id, int(isPad)));
      Field field{{.waves = false}};
      auto hero = field.Hero();
      auto finger = New<Finger>(hero, isPad);
      auto near = SpawnDummy(field, {0, 0, 3}), other = SpawnDummy(field, {2, 0, 3.5f});
      field.Step();
      // The pad is pushed before the cast begins, so that lifting it later falls within the cast.
      if (isPad) finger->Push(1, {0, 1});
      auto skill = ActiveSkillLike(id);
      hero->SkillAsync(skill).Forget();
      field.Play(0.15);
      if (isPad) {
        finger->Lift();
      } else {
        finger->TapOn(PlaceOf(other));
      }
      field.Play(0.2);
      // At 0.35 s the cast must have survived the tap or the lift. Later it must end all the same,
      // and not hang because of the input.
      EXPECT_TRUE(hero->IsPlayingSkill());
      field.Play(1);
      hero->ActiveSkillTouchUp(skill);
      field.Play(0.5);
      EXPECT_FALSE(hero->IsPlayingSkill());
      // The tap may not disturb the cast, but its choice of target still counts.
      if (!isPad) EXPECT_EQ(hero->Target().get(), other.get());
    }
  }
}

TEST(FieldHero, TheAutomaticCasterWaitsWhereACastOrThePlayersWayWouldBeLost) {
  constexpr int32_t leapStrikeId = 131, sunRayId = 161;
  for (bool isPad : {false, true}) {
    SCOPED_TRACE(isPad ? "pad" : "tap");
    Field field{{.waves = false}};
    auto hero = field.Hero();
    auto finger = New<Finger>(hero, isPad);
    SpawnDummy(field, {0, 0, 4});
    hero->DataHero()->ActiveSkills().Clear();
    // The hero's skills are replaced by a single one, so that each cast counted is of the skill in
    // question. The views are updated after the change and before the automatic caster starts.
    hero->DataHero()->ActiveSkills().Add(ActiveSkillLike(isPad ? sunRayId : leapStrikeId));
    field->ActiveSkills()->UpdateViews();
    int32_t casts = 0;
    Subscription casting = hero->OnActiveSkill().Subscribe([&] { ++casts; });
    field->ActiveSkills()->AutoSkill(hero);
    Vec3 goal = PlaceOf(hero) + Vec3(-5, 0, 0);
    if (!isPad) finger->TapOn(goal);
    for (double end = Time::Now() + 1.2; Time::Now() < end; field.Step()) {
      if (isPad) finger->Push(1, {-1, 0});
    }
    // While the player's way lasts no cast may start, and the hero must get within 1.5 of a goal 5
    // away. Once it has arrived or the pad is lifted, one cast follows within 2 s.
    EXPECT_EQ(casts, 0);
    EXPECT_LT(Distance(PlaceOf(hero), goal), 1.5f);
    if (isPad) finger->Lift();
    field.Play(2);
    EXPECT_EQ(casts, 1);
  }
}

TEST(FieldHero, ADashLeadsToWhereThePlayerHasTappedAndNoFurther) {
  constexpr int32_t bow = 11105;
  Field field{{.waves = false, .prepare = [](SceneParam& param) {
                 param.CharacterModel->SetEquip(E_EquipSlot::Weapon, SampleGear::Give(bow, 1).First());
               }}};
  auto hero = field.Hero();
  auto finger = New<Finger>(hero, false);
  auto foe = SpawnDummy(field, {0, 0, 6});
  // Waits for a charge, taps the place and then touches twice, which must start the dash at once.
  auto dashTo = [&](Vec3 place) {
    field.PlayUntil([&] { return hero->StatusHero()->IsDashReady(); }, 10);
    finger->TapOn(place);
    field.Step();
    finger->TouchTwice();
    EXPECT_TRUE(hero->IsDash());
  };

  dashTo(PlaceOf(foe));
  field.Play(2);
  EXPECT_GT(Distance(PlaceOf(hero), PlaceOf(foe)), 3) << "an archer has no need to touch its foe";

  const Vec3 left = PlaceOf(hero) + Vec3(-5, 0, 0), right = PlaceOf(hero) + Vec3(4, 0, 0);
  dashTo(left);
  // Freezing breaks off the dash to the left. The later dash to the right must not be followed by
  // a walk to that old goal: the hero has to end more than 3 away from it.
  hero->SetFreeze(true);
  field.Play(0.2);
  hero->SetFreeze(false);
  field.PlayUntil([&] { return hero->StatusHero()->IsDashReady(); }, 10);
  hero->Dash(PlaceOf(hero) + Right, 1).Forget();
  field.Play(2);
  EXPECT_GT(Distance(PlaceOf(hero), left), 3) << "the dash that led there was broken off";

  field.PlayUntil([&] { return hero->StatusHero()->IsDashReady(); }, 10);
  // Here the tap and the double touch come while another dash is under way. The hero must still
  // reach the tapped place afterwards.
  hero->Dash(PlaceOf(hero) + Forward, 1).Forget();
  finger->TapOn(right);
  finger->TouchTwice();
  field.PlayUntil([&] { return Distance(PlaceOf(hero), right) < 0.5f; }, 4);
}

TEST(FieldHero, ADashThatIsNotReadyBreaksNothingOff) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto finger = New<Finger>(hero, false);
  // Spends the charge, so the double touch during the walk finds none. The walk must go on to its
  // goal as if it hadn't happened.
  hero->StatusHero()->UseDash();
  Vec3 goal = PlaceOf(hero) + Vec3(2, 0, 1);
  finger->TapOn(goal);
  field.Play(0.1);
  finger->TouchTwice();
  field.Play(1.4);
  EXPECT_LT(Distance(PlaceOf(hero), goal), 0.5f);
}

TEST(FieldHero, ALevelUpHealsATenthUnlessItsDataIsIgnored) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  for (float expected : {0.6f, 0.5f}) {
    hero->StatusHero()->Revive(0.5f);
    // Updating to the level it already has is enough to set off the heal, so no real level is
    // gained.
    hero->DataHero()->UpdateLevel(hero->DataHero()->Level());
    EXPECT_NEAR(hero->StatusHero()->GetHpInfo().Rate, expected, 0.01f);
    // Takes effect for the second round: the first heals from 0.5 to 0.6, the second stays at 0.5.
    hero->IgnoreEventForBossStage();
  }
}

TEST(FieldHero, ItsHealthKeepsWithinWhatItsStatsAllowAndShowsThemAtOnce) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  const int64_t most = hero->StatusHero()->MaxHp();
  std::vector<std::pair<int64_t, int64_t>> shown;
  hero->StatusHero()->OnUpdateHp().Subscribe(hero.get(),
                                             [&](CharacterStatus::HpParam hp) { shown.emplace_back(hp.Hp, hp.MaxHp); });

  hero->DataHero()->UpdateBuffAbility({DataCharacterAbility::Create(2111)});
  const int64_t raised = hero->StatusHero()->MaxHp();
  ASSERT_GT(raised, most);
  hero->StatusHero()->SetHp(raised);
  hero->DataHero()->UpdateBuffAbility({});
  // The higher maximum leaves health as it was, then health is set to the new maximum, and losing
  // the buff cuts it back to the old one. Each step must be told once, with both values already in
  // agreement.
  EXPECT_EQ(shown, (std::vector<std::pair<int64_t, int64_t>>{{most, raised}, {raised, raised}, {most, most}}));
}

TEST(FieldHero, ANewRuneOfLifeForTheOldOneCostsNoHealth) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto model = field->SceneParam()->CharacterModel;
  constexpr int32_t runeOfLife = 17204;
  const auto runes = SampleGear::Give(runeOfLife, 2);
  model->ChangeRune(0, runes[0]);
  hero->StatusHero()->Revive(1);
  const int64_t most = hero->CurrentHp();
  // If the old rune's share were taken away before the new one's is added, the lower maximum would
  // cut the full health for a moment and the loss would stay.
  model->ChangeRune(0, runes[1]);
  EXPECT_EQ(hero->CurrentHp(), most);
}

TEST(FieldHero, AFallenOneLiesOnWhenItsWeaponChangesAndRisesWithTheNewOne) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto animator = hero->Animation()->Get<Animator>();
  auto swordMotions = animator->Controller();
  hero->ForceDamage(hero->CurrentHp(), {}, false, false);
  field.Play(1);
  field->SceneParam()->CharacterModel->SetEquip(E_EquipSlot::Weapon, SampleGear::Give(SampleGear::EpicBow, 1).First());
  field.Play(0.5);
  // The new weapon brings other motions, but changing them must not throw the animator out of the
  // state of the fallen.
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Dead"));
  field.Run(hero->ReviveAsync(1, false));
  field.Play(0.5);
  EXPECT_NE(animator->CurrentState().Name, NameHash("Dead"));
  // The revived hero must move with the motions of the bow, not go back to those it had before the
  // fall.
  EXPECT_NE(animator->Controller(), swordMotions);
}

TEST(FieldHero, EachOfItsFallsIsToldThoughItHadJustStoodUp) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  int32_t begun = 0, over = 0;
  hero->OnDieBefore().Subscribe(&field.Battle(), [&](auto&&) { ++begun; });
  hero->OnDie().Subscribe(&field.Battle(), [&](auto&&) { ++over; });
  for (int32_t fall = 1; fall <= 3; ++fall) {
    hero->ForceDamage(hero->CurrentHp(), {}, false, false);
    // The start of a fall is told within the call that deals the damage, so no frame has to pass.
    EXPECT_EQ(begun, fall);
    if (fall == 3) break;
    // Reviving after 0.3 s interrupts the fall before its end is told. The third fall is left to
    // run its course, which accounts for the single end.
    field.Play(0.3);
    field.Run(hero->ReviveAsync(1, false));
    field.Play(0.5);
  }
  field.Play(4);
  EXPECT_EQ(over, 1);  // the two others were cut short
}

TEST(FieldHero, StopsCheeringWhenTheNextFoeComes) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  hero->Animation()->SetTrigger("Win", false);
  field.Play(0.5f);
  EXPECT_EQ(hero->Animation()->GetAnimator()->CurrentState().Name, NameHash("Win"));
  auto slime = field.Spawn("Slime", PlaceOf(hero) + Vec3(0, 0, 1.5f));
  // The slime can die only if the hero leaves the cheering motion and fights.
  field.PlayUntil([&] { return slime->IsDie(); }, 30);
}

TEST(FieldHero, AttacksAtThePaceOfItsDataWhateverQuickensIt) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  const auto data = hero->DataHero();
  const auto quickHands = New<DataMainSkill>(103, 1, 1);
  // Two sources of attack speed, an ability and a main skill. They are applied one after the other
  // to the same hero, so the values before are read again for each.
  const std::function<void()> ways[] = {
      [&] { data->AddSelectRandomAbility(DataCharacterAbility::Create(10100)); },
      [&] { data->UpdateMainAbility(E_MainSkillSlot::Attack, {quickHands}, {}); },
  };
  auto motion = [&] { return hero->Animation()->GetAnimator()->GetFloat("AttackSpeed2"); };
  for (auto& quicken : ways) {
    const float before = motion(), pace = float(hero->Status()->AtkSpeed());
    quicken();
    field.Play(0.1f);
    EXPECT_GT(hero->Status()->AtkSpeed(), pace);
    // The speed of the motion must grow by the same ratio as the stat. Were it to lag behind, the
    // blows would come slower than the data says.
    EXPECT_FLOAT_EQ(motion() / before, float(hero->Status()->AtkSpeed()) / pace);
  }
}

TEST(FieldHero, StrikesAsOftenAsItsSpeedSaysAlsoWhereABlowLastsFiveFrames) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  auto row = New<EnemyMaster>(*EnemyMaster::Get("Slime"));
  row->HpMin = row->HpMax = 1'000'000'000;
  row->KnockbackResist = 1000;
  row->AI = "none";
  field.Run(
      field.Battle().EnemyManager()->CreateEnemy(New<DataCharacterEnemy>(row, 1), PlaceOf(hero) + Vec3(0, 0, 1.5f)));
  int32_t attacks = 0;
  hero->OnNormalAttackStart().Subscribe(hero.get(), [&](auto&&...) { ++attacks; });
  for (int32_t speed : {430, 1150}) {  // hundredths of a blow a second
    // Adds the difference to the current speed, so the result is the wanted speed whatever the
    // hero started with.
    hero->Status()->ApplyAttackSpeedUp(speed - hero->Status()->AtkSpeed());
    // Two seconds pass before counting, which leaves out the approach and the change of pace.
    field.Play(2);
    attacks = 0;
    field.Play(20);
    // In 20 s a speed of 430 gives 86 blows and 1150 gives 230. The divisions are whole, so the
    // tolerance is 1 for the first and 3 for the second.
    EXPECT_NEAR(attacks, speed / 5, 1 + speed / 500);
  }
}

}  // namespace
