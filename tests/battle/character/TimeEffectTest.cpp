/*
 * Checks timed effects and damage areas through what they do to a character: stats, health, stuns,
 * invincibility and missiles launched. The tests apply an effect, play the field for a known time
 * and look just before and just after the moment when something should change. The expected
 * numbers therefore hang on the sum of the play times since the effect was applied. Changing a
 * duration or one play step means working out the later checks again.
 */
#include <set>

#include "battle/character/Sparring.h"
#include "battle/character/effects/RadiusDamageHandler.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/stage/StillField.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_TimeEffect.h"
#include "master/stage/EnemyMaster.h"
#include "tools/players/SamplePlayers.h"

namespace {
TEST(TimeEffects, EachKindThatActsHasARow) {
  Player player;
  // Kinds expected to have no row. The comparison below works both ways: it fails when another
  // kind lacks a row, and also when one of these gets one.
  const std::set<std::string_view> idle{"Splash", "AttackSpeed", "CriticalDamageSkill"};
  for (auto& [kind, value] : MembersOf(E_TimeEffect{}).All()) {
    const bool has = bool(TimeEffectMaster::GetList().Find([&](auto& row) { return row->SkillType == kind; }));
    EXPECT_NE(has, idle.contains(kind)) << kind;
  }
}

TEST(TimeEffects, EachKindRaisesItsStatAndGivesItBackExactly) {
  using Stats = const CharacterStatusHero&;
  // Pairs a kind with the stat that should show it. A kind that touches several stats is checked
  // through one of them, as AttackAll is through the skill attack.
  const std::pair<const char*, std::function<double(Stats)>> kinds[] = {
      {"Attack", [](Stats s) { return s.Atk(); }},
      {"AttackNormal", [](Stats s) { return s.Atk(); }},
      {"AttackSkill", [](Stats s) { return s.AtkSkill(); }},
      {"AttackDash", [](Stats s) { return s.AtkDash(); }},
      {"AttackAll", [](Stats s) { return s.AtkSkill(); }},
      {"AttackWeaponBonus", [](Stats s) { return s.AtkWeaponBonusRate(); }},
      {"AttackSpeedUp", [](Stats s) { return s.AtkSpeed(); }},
      {"SpeedUp", [](Stats s) { return s.AtkSpeed(); }},
      {"MoveSpeed", [](Stats s) { return s.MoveSpeed(); }},
      {"Critical", [](Stats s) { return s.Critical(); }},
      {"CriticalSkill", [](Stats s) { return s.CriticalSkill(); }},
      {"CriticalDamage", [](Stats s) { return s.CriticalDamageRate(); }},
      {"SuperCritical", [](Stats s) { return s.SuperCritical(); }},
      {"DamageReduce", [](Stats s) { return s.DamageReduceRate(); }},
      {"Evasion", [](Stats s) { return s.Evasion(); }},
      {"RecoveryHp", [](Stats s) { return s.RecoveryHp(); }},
      {"RecoveryMana", [](Stats s) { return s.RecoveryMana(); }},
      {"SkillPropertyUp", [](Stats s) { return s.GetSkillPropertyUp(SkillPropertyId("Fire")); }},
  };
  Field field{{.sample = E_SamplePlayer::FirstWorld, .waves = false}};
  auto hero = field.Hero();
  for (auto& [kind, stat] : kinds) {
    double before = stat(*hero->StatusHero());
    // The parameter matches the "Fire" property that the last entry of the table reads.
    auto effect = Sparring::Effect(kind, 500, 1, [](auto& row) { row.SkillTypeParam = "Fire"; });
    hero->ApplyTimeEffect(effect);
    double raised = stat(*hero->StatusHero());
    EXPECT_GT(raised, before) << kind;
    // The effect lasts 1 s. The first would end at 1.0, but the second starts at 0.6 and runs to
    // 1.6. So at 1.2 the stat must still be raised, by one share and not two, and at 1.8 it must
    // be back where it began.
    field.Play(0.6);
    hero->ApplyTimeEffect(effect);  // takes the place of the first
    field.Play(0.6);
    EXPECT_NEAR(stat(*hero->StatusHero()), raised, 1e-4) << kind;
    field.Play(0.6);
    EXPECT_NEAR(stat(*hero->StatusHero()), before, 1e-4) << kind;
  }
}

TEST(TimeEffects, StacksHaveALimitAndShareTheirVisual) {
  Sparring field;
  auto dummy = field.Dummy();
  auto effect = Sparring::Effect("Attack", 100, 1, [](auto& row) {
    row.IsOverlap = 3;
    row.AttachEffect = "fx_power";
  });
  dummy->ApplyTimeEffect(effect);
  field.Play(0.5);
  // One stack starts at 0 s and four more are tried at 0.5 s, of which the limit of 3 lets in two.
  // Attack is then 1005 + 3 * 100 = 1305. By 1.1 s the first stack has run out, leaving 1205, and
  // by 1.7 s the other two have as well.
  for (int32_t i = 0; i < 4; ++i) dummy->ApplyTimeEffect(effect);
  for (auto [attack, visuals] : {std::pair{1305, 1u}, {1205, 1u}, {1005, 0u}}) {
    EXPECT_EQ(dummy->Status()->Atk(), attack);
    // The stacks share one visual, which must stay until the last of them ends.
    EXPECT_EQ(dummy->AttachEffectRoot()->Children().size(), visuals);
    field.Play(0.6);
  }
}

TEST(TimeEffects, TheStrongestStackOfAnElementTicksOnceASecond) {
  Sparring field;
  auto dummy = field.Dummy();
  // Poison deals 100 in seconds 1 to 3 while the stronger stack lives, then 50 in seconds 4 and 5.
  // Fire ticks beside it in seconds 1 and 2. The extra tenth in each duration keeps the last tick
  // clear of the effect's end.
  for (auto [element, damage, seconds] : {std::tuple{"Poison", 100, 3.1f}, {"Poison", 50, 5.1f}, {"Fire", 1, 2.1f}}) {
    auto effect = Sparring::Effect("DotDamage", 1000, seconds, [element](auto& row) { row.SkillTypeParam = element; });
    effect->SetCustomValue(damage);
    dummy->ApplyTimeEffect(effect);
  }
  field.Play(4);
  EXPECT_TRUE(dummy->IsExistDotDamage(E_DotDamageType::Poison) && !dummy->IsExistDotDamage(E_DotDamageType::Fire));
  field.Play(3);
  EXPECT_EQ(dummy->CurrentHp(), 1000 - 3 * 100 - 2 * 50 - 2 * 1);
}

TEST(TimeEffects, DamageOverTimeTicksForItsWholeTimeAtAnyFrameRate) {
  for (int32_t steps : {12, 60, 120}) {
    StillField field{{.stepsPerSecond = steps, .waves = false}};
    // Here the durations are whole seconds, so the last tick falls together with the end of the
    // effect. It must be counted at coarse and fine frame rates alike.
    for (int32_t seconds : {2, 3, 5}) {
      auto slime = field.Dummy("Slime", field.Hero()->Position() + Vec3(0, 0, 4));
      int32_t ticks = 0;
      Subscription counting = slime->OnDamage().Subscribe([&](auto&) { ++ticks; });
      auto poison = Sparring::Effect("DotDamage", 1, float(seconds), [](auto& row) { row.SkillTypeParam = "Poison"; });
      poison->SetParent(1000, E_Team::Enemy);
      slime->ApplyTimeEffect(poison);
      field.Play(seconds + 0.5);
      EXPECT_EQ(ticks, seconds) << steps;
    }
  }
}

TEST(TimeEffects, CrowdControlHoldsAWalkerUnlessItIsImmune) {
  for (const char* kind : {"Stun", "Freeze", "Snare"}) {
    for (bool isImmune : {false, true}) {
      Sparring field;
      auto goblin = field.Spawn("Goblin", field.Hero()->Position() + Vec3(0, 0, 9));
      // The goblin has to be walking first, or one that merely stands about would pass for one
      // that is held.
      field.PlayUntil([&] { return goblin->IsMoving(); }, 5);
      if (isImmune) goblin->ApplyTimeEffect(Sparring::Effect("StatusImmune", 0, 9));
      goblin->ApplyTimeEffect(Sparring::Effect(kind, 0, 1));
      Vec3 place = goblin->Position();
      // Just short of the 1 s that the control lasts. The second after it gives the goblin time to
      // cover the 0.5 that shows it walks again.
      field.Play(0.9);
      EXPECT_EQ(Distance(goblin->Position(), place) > 0.05f, isImmune) << kind;
      field.Play(1);
      EXPECT_GT(Distance(goblin->Position(), place), 0.5f) << kind;
    }
  }
}

TEST(TimeEffects, ABossShakesOffStunsTwiceAsFastAndGrowsUsedToThem) {
  Sparring field;
  auto boss = field.Dummy({0, 0, 5}, [](auto& row) { row.Grade = "Boss"; });
  auto stun = Sparring::Effect("Stun", 0, 0.2f);
  // The 0.2 s stun must be over after 0.15 s, as it lasts half as long on a boss. Stuns at 0,
  // 0.15, 0.3 and 0.45 s take hold, and the fifth at 0.6 s doesn't. With 0.1 s more of rest, the
  // one at 0.85 s works again.
  for (int32_t count = 1; count <= 5; ++count) {
    boss->ApplyTimeEffect(stun);
    EXPECT_EQ(boss->IsStun(), count <= 4) << count;
    field.Play(0.15);
    EXPECT_FALSE(boss->IsStun());
  }
  field.Play(0.1);
  boss->ApplyTimeEffect(stun);
  EXPECT_TRUE(boss->IsStun());
}

TEST(TimeEffects, ABossIsSlowedAsMuchAsTheRowSaysForBosses) {
  Sparring field;
  auto slowed = [&](const char* grade) {
    auto enemy = field.Dummy({0, 0, 5}, [&](auto& row) { row.Grade = grade; });
    const float before = enemy->Status()->MoveSpeed();
    // Values are in thousandths: -400 leaves a normal enemy 0.6 of its speed, and -100 leaves a
    // boss 0.9.
    enemy->ApplyTimeEffect(Sparring::Effect("MoveSpeed", -400, 9, [](auto& row) { row.SkillValueForBoss = -100; }));
    return enemy->Status()->MoveSpeed() / before;
  };
  EXPECT_NEAR(slowed("Normal"), 0.6, 0.01);
  EXPECT_NEAR(slowed("Boss"), 0.9, 0.01);
}

TEST(TimeEffects, ACastOrALastStandCutsNoLongerInvincibilityShort) {
  for (auto name : {"HolyShield", "InvincibilityForRevive"}) {
    StillField field;
    field.Hero()->SetInvincibilityMode(false);
    field.Hero()->InvincibilityByBattleFieldItem();
    field.Play(0.5);
    field.Hero()->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get(name), 1, nullptr, 0));
    // The invincibility from the battlefield item began 0.5 s before the other effect. It must
    // still hold at 4.8 s and be gone at 5.2 s, so the later effect neither shortens nor prolongs
    // it.
    field.Play(4.3);
    EXPECT_TRUE(field.Hero()->IsInvincibility()) << name;
    field.Play(0.4);
    EXPECT_FALSE(field.Hero()->IsInvincibility()) << name;
  }
}

TEST(TimeEffects, AWeaponsStunCutsTheLongerOneOfTheBattlefieldNotShort) {
  StillField field;
  auto goblin = field.Spawn("Goblin", {0, 0, 20});
  // The long stun comes first and the short one 0.3 s later. The goblin must still be stunned at
  // 1.7 s and free at 2.2 s, counted from the first.
  for (auto name : {"StunForBattleItem", "Stun"}) {
    goblin->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get(name), 1, nullptr, 0));
    field.Play(0.3);
  }
  field.Play(1.1);
  EXPECT_TRUE(goblin->IsStun());
  field.Play(0.5);
  EXPECT_FALSE(goblin->IsStun());
}

TEST(TimeEffects, OnlyForcedDamageBreaksAShieldAndItsOverflowCountsTwice) {
  Sparring field;
  auto dummy = field.Dummy();
  dummy->ApplyTimeEffect(Sparring::Effect("ShieldByHpRate", 300, 9));
  EXPECT_EQ(TestBlow(900).Hit(dummy), 0);
  // The shield is worth 300 of the 1000 health. The forced 400 exceeds it by 100, and health falls
  // by 400 and by that 100 again, to 500.
  dummy->ForceDamage(400, {}, false, false);
  EXPECT_EQ(dummy->CurrentHp(), 500);
  EXPECT_FALSE(dummy->IsInvincibility());
}

TEST(TimeEffects, ADelayedExplosionFiresOnceAtItsEndOrItsBearersDeath) {
  for (bool dies : {false, true}) {
    Sparring field;
    auto dummy = field.Dummy();
    auto bomb = Sparring::Effect("DelayExplosion", 1000, 1,
                                 [](auto& row) { row.ExtensionMasterKey = EnemyMaster::Get("GoblinArcher")->Attack1; });
    bomb->SetTeam(E_Team::Player);
    dummy->ApplyTimeEffect(bomb);
    // The same bomb is applied twice on purpose; a single launch must come of it.
    dummy->ApplyTimeEffect(bomb);
    if (dies) dummy->ForceDamage(5000, {}, false, false);
    int32_t launches = 0;
    // Counts the frames in which the number of missiles in flight rises. Several missiles that
    // appear in the same frame make one launch.
    for (size_t flying = 0, frame = 0; frame < 180; ++frame, field.Step()) {
      size_t now = field->MissileManager()->FieldMissiles().size();
      launches += now > std::exchange(flying, now);
    }
    EXPECT_EQ(launches, 1) << dies;
  }
}

TEST(DamageAreas, TheyHitThoseInsideOnceACycleAndRestWhileHidden) {
  Sparring field;
  // The radius of 300 is in hundredths, so it reaches 3: one dummy stands just within it and one
  // just beyond.
  auto inside = field.Dummy({0, 0, 2.9f}), outside = field.Dummy({3.1f, 0, 0});
  auto row = New<RadiusDamageMaster>();
  row->AttachEffect = "fx_power";
  row->Radius = 300;
  row->DamageRepeatTime = 1;
  auto area = New<RadiusDamageHandler>();
  area->SetShooter(field.Hero()->GetActiveMissileShooter(5).get());
  field.Run(area->InitializeAsync(row, TestBlow(10).Param, &field.Hero()->GetNode(), E_Team::Player));
  // With a cycle of 1 s, 2.5 s hold three hits, at about 0, 1 and 2 s. They cost the inner dummy 3
  // * 10, and the shooter is credited with the same 30. The 5 s after hiding must add nothing.
  field.Play(2.5);
  area->Hide();
  field.Play(5);
  EXPECT_EQ(std::pair(inside->CurrentHp(), outside->CurrentHp()), (std::pair<int64_t, int64_t>(970, 1000)));
  EXPECT_EQ(field.Hero()->GetActiveMissileShooter(5)->DamageTotal(), 30);
}
}  // namespace
