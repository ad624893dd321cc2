/*
 * Gives missiles skills and checks what these change: how many fly and where, what they deal, whom
 * they reach next and what they leave behind. Give adds a skill to the range's list, Fire passes
 * that list on with the damage, and the dummies note their hits in Hits. Reset empties the list,
 * so skills are given after it. Rates and bonuses are in thousandths: with the attack of 1000, a
 * bonus of 300 makes 1300. Several tests repeat a case or end on a plain one, because missiles are
 * pooled and must not keep anything from an earlier flight.
 */
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/missile/ShootingRange.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/scene/Scenes.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SkillEnums.h"
#include "master/stage/EnemyReinforceMaster.h"

namespace {
using Skill = ShootingRange::Skill;

/// For certain, and for longer than a case lasts.
void Afflict(GoCharacterBase& character, const std::string& key) {
  // Copied first, so that the chance and time set here do not reach the row that Get hands out.
  auto row = New<TimeEffectMaster>(*TimeEffectMaster::Get(key));
  row->Prob = 1000;
  row->Time = 9;
  character.ApplyTimeEffect(New<DataTimeEffect>(row, 1, nullptr, 0));
}
}  // namespace

TEST(MissileSkill, ExtraShotsFlyBesideTheMissileAndHaveNoChildrenOfTheirOwn) {
  struct Case {
    std::vector<Skill> Skills;
    Numbers32 Headings, Offsets, Rates;
  };
  // MissileAddForward lowers the first missile, too: 800 for it and 800 * 0.8 = 640 for the extra
  // one. The other types leave the first at 1000. Missiles side by side are centred on the muzzle:
  // two at -50 and 50, three at -75, 0 and 75.
  const Case cases[] = {
      {{{"MissileAddForward", 800}}, {0, 0}, {-50, 50}, {800, 640}},
      {{{"MissileAddForward", 1000}, {"MissileAddForward", 1000}}, {0, 0, 0}, {-75, 0, 75}, {1000, 1000, 1000}},
      {{{"MissileAddBack", 700, 0, 2, 100}}, {0, 180, 180}, {0, -50, 50}, {1000, 700, 700}},
      {{{"MissileAddSide", 500}}, {0, -90, 90}, {0, 0, 0}, {1000, 500, 500}},
      {{{"MissileAddDiagonal", 400, 60, 2}}, {0, -30, 30}, {0, 0, 0}, {1000, 400, 400}},
      {{{"KillHp"}, {"Stun"}}, {0}, {0}, {1000}},
  };
  ShootingRange range;
  for (auto& [skills, headings, offsets, rates] : cases) {
    SCOPED_TRACE(skills.front().Type);
    range.Reset();
    for (auto& skill : skills) range.Give(skill);
    range.Fire();
    EXPECT_EQ(range.Headings(), headings);
    EXPECT_EQ(range.Offsets(), offsets);
    EXPECT_EQ(range.Each([](auto& missile) { return RoundEven(missile.DamageParam()->AttackRate * 1000); }), rates);
    EXPECT_EQ(range.Skills.First()->Level(), 1);  // merging leaves the owner's records alone

    // Each reads whatever is on the field, so the first volley has to go before the second is
    // counted. The skills are still given; only the row now forbids the extras.
    range.Missiles().ClearFieldMissile();
    range.Row->IgnoreChildSpawn = 1;
    range.Fire();
    EXPECT_EQ(range.Headings(), Numbers32{0});
  }

  // Counted twice, the rate would make 2.6 * 2.6 = 6760 of an extra shot's 2600.
  for (auto& [skill, rates] : {std::pair{Skill{"MissileAddForward", 1000}, Numbers32{2600, 2600}},
                               {Skill{"MissileAddBack", 500, 0, 1}, {2600, 1300}},
                               {Skill{"MissileAddSide", 500}, {2600, 1300, 1300}}}) {
    range.Reset();
    range.Row->SkillRate = 2600;  // which counts once for each of them
    range.Give(skill);
    range.Fire();
    EXPECT_EQ(range.Each([](auto& missile) { return RoundEven(missile.DamageParam()->AttackRate * 1000); }), rates);
  }
}

TEST(MissileSkill, WhatExtraShotsDealAndKillIsTheShooters) {
  ShootingRange range;
  int32_t kills = 0;
  // Each skill adds exactly one missile at the full rate, so two hits of 1000 use up the 2000
  // health. The kill and the whole 2000 must be booked on the one shooter, whichever missile
  // struck last.
  for (const Skill& skill : {Skill{"MissileAddForward", 1000}, Skill{"MissileAddStrafe", 1000, 1, 1000, 100},
                             Skill{"MissileAddDiagonal", 1000, 0, 1}}) {
    range.Reset();
    range.Give(skill);
    kills = 0;
    range.Shooter->OnKillEnemy().Subscribe(range.Shooter.get(), [&](auto&&) { ++kills; });
    auto dummy = range.Dummy(0, 3);
    dummy->Status()->SetHp(2000);
    range.Row->Scale = 2000;  // so that those at its sides hit, too
    // Keeps the leader flying past the dummy, since a follower of MissileAddStrafe is no longer
    // sent once its leader has ended.
    range.Row->Penetration = 99;
    range.Fire();
    range.Play(1.5);
    EXPECT_EQ(std::tuple(kills, range.Shooter->DamageTotal()), std::tuple(1, 2000)) << skill.Type;
  }
}

TEST(MissileSkill, AStreamFollowsOnlyAsLongAsItsLeaderFlies) {
  ShootingRange range;
  // Followers are due 0.2, 0.4 and 0.6 seconds after the leader. At 10 units a second it needs up
  // to 0.85 seconds for 8.5 units, so all three leave; for 3.7 units it needs less than 0.4, so
  // only the first does.
  for (auto [distance, hits] : {std::pair{8.5f, Damages{1000, 500, 500, 500}}, {3.7f, Damages{1000, 500}}}) {
    range.Reset();
    range.Give({"MissileAddStrafe", 500, 3, 1000, 200});
    range.Dummy(0, distance);
    range.Fire();
    range.Play(2);
    EXPECT_EQ(range.Hits, hits);
  }
}

TEST(MissileSkill, SizeAndSpeedChangeForOneFlight) {
  struct Case {
    Skill Given;
    float Scale, Way;
  };
  ShootingRange range;
  // Read after half a second: AddSpeed 400 makes 14 units a second, hence 7. ScaleAccelation and
  // Snowball grow in flight, so half of their value has been added by then: 1 + 0.5 and 1 + 1.
  // KillHp, last, shows the plain size and speed again.
  for (auto& [skill, scale, way] :
       {Case{{"AddScale", 250}, 1.25f, 5}, Case{{"AddSpeed", 400}, 1, 7}, Case{{"ScaleAccelation", 1000}, 1.5f, 5},
        Case{{"Snowball", 2000}, 2, 5}, Case{{"KillHp"}, 1, 5}}) {
    range.Reset();
    range.Give(skill);
    auto missile = range.Fire();
    range.Play(0.5);
    EXPECT_NEAR(missile->GetNode().LocalScale().x, scale, 0.01f) << skill.Type;
    EXPECT_NEAR(missile->GetNode().Position().z, way, 0.01f) << skill.Type;
  }
}

/// "Your swings and shots are larger": whichever of them a player sees.
TEST(MissileSkill, ExtraShotsAreAsLargeAndAsFastAsTheFirst) {
  ShootingRange range;
  for (auto& [key, scale, way] : {std::tuple{"Larger", 125, 500}, {"Tailwind", 100, 700}}) {
    range.Reset();
    // This replaces the whole list, so it must stand before the calls of Give.
    range.Skills = DataMissileSkillGroup(key, 1, 0).Skills();
    range.Give({"MissileAddForward", 1000});
    range.Give({"MissileAddBack", 1000, 0, 1});
    range.Fire();
    range.Play(0.5);
    // Three are expected: the first, one beside it and one flying back, for which the way is taken
    // without its sign.
    EXPECT_EQ(range.Each([](auto& missile) { return RoundEven(missile.GetNode().LocalScale().x * 100); }),
              Numbers32(3, scale));
    EXPECT_EQ(range.Each([](auto& missile) { return RoundEven(std::abs(missile.GetNode().Position().z) * 100); }),
              Numbers32(3, way));
  }
}

TEST(MissileSkill, BouncesChangeTheAttackAndWallsHoldEachTime) {
  // At 20 units a second a missile moves about 1.7 units per step at 12 steps, and 0.33 at 60;
  // both are more than the wall's thickness of 0.2, so looking only at where it stands after a
  // step could miss the wall.
  for (int32_t steps : {60, 12}) {
    ShootingRange range(steps);
    range.Give({"Reflect", 3, 1500, 500});
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 2000;
    range.Row->LifeTime = 3;
    range.Wall({0, 0, 3});
    range.Wall({0, 0, -3});
    auto missile = range.Fire();
    Damages attacks;
    Subscription bounces = missile->OnCollisionObstacleEvent().Subscribe(
        [&](auto&&) { attacks.push_back(missile->DamageParam()->Attack()); });
    range.PlayUntil([&] { return !missile->IsOnField(); }, 5);
    // Three bounces and the contact that ends it. Each sees half of the attack before: 1500, 750,
    // 375, then 187.5 rounded to 188. The fourth is at the wall behind, whose inner face is at
    // -2.9.
    EXPECT_EQ(attacks, (Damages{1500, 750, 375, 188})) << steps;
    EXPECT_NEAR(missile->GetNode().Position().z, -2.8f, 0.4f);
  }
}

TEST(MissileSkill, ABounceOffAWallBesideItsWayLeadsOnAheadNotBack) {
  for (float degrees : {8.0f, 30.0f}) {
    ShootingRange range;
    range.Give({"Reflect", 3});
    // This wall runs along the way, with its face at x = 0.7. Bouncing off it turns 8 degrees into
    // -8; a bounce taken as off the wall across the way would give 172.
    range.Wall({0.8f, 0, 3}, {0.2f, 4, 8});
    range.Wall({0, 0, 5});
    auto missile = range.Fire(Rotate(AngleAxis(degrees, Up), Forward));
    range.PlayUntil([&] { return missile->ObstacleCollisionCount() > 0; }, 1);
    EXPECT_EQ(range.Headings(), Numbers32{-RoundEven(degrees)});
  }
}

TEST(MissileSkill, ARicochetGoesToTheNearestThatItHasNotHit) {
  ShootingRange range;
  // The last case comes twice, so that a reused missile which still remembered its turns or
  // targets would fall short.
  for (auto [turns, hits] : {std::pair{0, 1u}, {1, 2u}, {2, 3u}, {2, 3u}}) {
    range.Reset();
    // The full way is 3 + 3 + 5 = 11 units, more than the plain bolt flies in its one second.
    range.Row->LifeTime = 2;
    range.Give({.Type = "Penetrait", .Level = 5});
    range.Give({"MissileAutoChangeDirection", turns});
    range.Dummy(0, 3);
    range.Dummy(3, 3);
    // From the second dummy this one is 5 units away and the first only 3, so the third hit comes
    // only if those already hit are passed over.
    range.Dummy(3, -2);
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits.size(), hits) << turns;
  }
}

/// Else an axe whose spark runs ahead of it would turn away from the foe that it was thrown at.
TEST(MissileSkill, ARicochetFliesOnAtWhomOnlyItsSparksHaveReached) {
  ShootingRange range;
  range.Row->SpeedStartMin = range.Row->SpeedStartMax = 500;
  range.Row->Penetration = 5;
  range.Give({"MissileAutoChangeDirection", 2});
  range.Give({"MoveLazer", 200, 1, 9000, 450, "Missile/Part/Spark"});
  // Kept apart from Hits, which would mix in what the other dummy takes. The spark's 200 comes
  // first; the 1000 proves that the missile itself still arrived.
  Damages first;
  Subscription hits =
      range.Dummy(0, 4)->OnDamage().Subscribe([&](const DamageInfo& hit) { first.push_back(hit.Damage); });
  range.Dummy(4, 0);
  range.Fire();
  range.Play(1);
  EXPECT_EQ(first, (Damages{200, 1000}));
}

// Each is fired twice: at a plain target, and after the change that makes its condition hold.
TEST(MissileSkill, BonusesCountOnlyUnderTheirConditions) {
  using Change = std::function<void(ShootingRange&, GoCharacterEnemy&)>;
  auto with = [](const char* effect) -> Change { return [=](auto&, auto& target) { Afflict(target, effect); }; };
  // Takes effect with the next shot, as Fire reads Cast each time.
  auto cast = [](E_ActiveSkillCategory skill) -> Change { return [=](auto& range, auto&) { range.Cast = skill; }; };
  Change hurt = [](auto&, auto& target) { target.Status()->SetHp(target.CurrentHp() / 5); };
  // Brings the hero from 12 units to 2 from the target, across the 5 that the distance bonuses ask
  // for.
  Change close = [](auto& range, auto&) { range.Hero()->GetNode().SetPosition({2, 0, 3}); };
  Change champion = [](auto&, auto& target) { target.DataEnemy()->Reinforce(EnemyReinforceMaster::GetList().First()); };
  struct Case {
    Skill Given;
    Change Between;
    int64_t Before, After;
    bool IsCriticalBefore = false, IsCriticalAfter = false;
  };
  // Those bound to health compare in thousandths: hurt leaves a fifth, which is under 300, while a
  // plain hit or two leaves the target above 900. A third parameter of TargetHpOverDamageUp
  // replaces its bonus for a Hold skill, 1300 instead of 1100. Effect names must match in case:
  // "poison" finds no Poison.
  const Case cases[] = {
      {{"CCDamageUp", 300}, with("Stun"), 1000, 1300},
      {{"StunDamageUp", 400}, with("Stun"), 1000, 1400},
      {{"StunDamageUp", 400}, with("Freeze"), 1000, 1000},
      {{"FreezeDamageUp", 500}, with("Freeze"), 1000, 1500},
      {{.Type = "HasDotDamageUp", .Value = 200, .TargetId = "Poison"}, with("Poison"), 1000, 1200},
      {{.Type = "HasDotDamageUp", .Value = 200, .TargetId = "poison"}, with("Poison"), 1000, 1000},
      {{.Type = "DotDamageUp", .Value = 200, .TargetId = "All"}, with("Stun"), 1000, 1200},
      {{"ChampionDamageUp", 600}, champion, 1000, 1600},
      {{"DistanceOverDamageUp", 500, 100}, close, 1100, 1000},
      {{"DistanceUnderDamageUp", 500, 100}, close, 1000, 1100},
      {{"TargetHpUnderDamageUp", 300, 250}, hurt, 1000, 1250},
      {{"TargetHpOverDamageUp", 900, 100, 300}, hurt, 1100, 1000},
      {{"TargetHpOverDamageUp", 900, 100, 300}, cast(E_ActiveSkillCategory::Hold), 1100, 1300},
      {{"TargetHpUnderCriticalUp", 300, 1000, 500}, hurt, 1000, 1500, false, true},
      {{"TargetHpOverCriticalUp", 900, 1000}, hurt, 1000, 1000, true, false},
      {{"TargetHpOverCriticalUp", 900, 1000, 1000}, cast(E_ActiveSkillCategory::Hold), 1000, 1000, true, true},
      {{"ChargeAttackCriticalUp", 1000}, cast(E_ActiveSkillCategory::DashSkill), 1000, 1000, false, true},
      {{"Snowball", 0, 500, 200}, [](auto&, auto& target) { target.GetNode().SetPosition({0, 0, 0.3f}); }, 1500, 1000},
  };
  ShootingRange range;
  for (auto& [skill, between, before, after, isCriticalBefore, isCriticalAfter] : cases) {
    SCOPED_TRACE(skill.Type);
    range.Reset();
    // Reset leaves the hero where he is, so without this a case after one with close would start
    // near the target.
    range.Hero()->GetNode().SetPosition({0, 0, -9});
    range.Give(skill);
    auto target = range.Dummy(0, 3);
    if (skill.Type.starts_with("TargetHp")) {  // their damage counts where a shield is broken
      target->SetShield(1, 0, 99, false);
      // Uses up the shield of 1 before anyone listens.
      range.FireToItsEnd();
    }
    std::pair<int64_t, bool> last;
    Subscription hits = target->OnDamage().Subscribe([&](auto& hit) { last = {hit.Damage, hit.IsCritical}; });
    range.FireToItsEnd();
    EXPECT_EQ(last, std::pair(before, isCriticalBefore));
    between(range, *target);
    // Otherwise a second shot that missed would pass wherever both results are alike.
    last = {};
    range.FireToItsEnd();
    EXPECT_EQ(last, std::pair(after, isCriticalAfter));
  }
}

TEST(MissileSkill, AStreakRaisesTheDamageUntilItBreaks) {
  ShootingRange range;
  range.Give({"OverlapAttack", 1000, 100, 10, 500});
  range.Dummy(0, 3);
  // Each shot ends at the dummy after some 0.3 seconds, soon enough to keep the streak. The second
  // hit adds 100, the next three 10 more each, and from the sixth on it is 500. The pause of 1.5
  // seconds starts it over.
  for (int i = 0; i < 7; ++i) range.FireToItsEnd();
  range.Play(1.5);
  range.FireToItsEnd();
  EXPECT_EQ(range.Hits, (Damages{1000, 1100, 1110, 1120, 1130, 1500, 1500, 1000}));
}

TEST(MissileSkill, ABonusByChanceRestsAfterItHasWorkedButNotOnTheNeutralSide) {
  ShootingRange range;
  for (auto& [team, hits] :
       {std::pair{E_Team::Player, Damages{1000, 3000, 1000, 3000}}, {E_Team::Neutral, {3000, 3000, 3000, 3000}}}) {
    range.Reset();
    range.Shooter->SetTeam(team);
    range.Give({"DamageUpByProb", 2000, 0, 2});
    range.Dummy(0, 3);
    // Each pause lies before its shot. On the player's side even the first shot deals 1000: the
    // bonus needs its 2 seconds of rest before it works at all, and again after each use.
    for (double pause : {0.0, 2.0, 0.0, 2.0}) {
      range.Play(pause);
      range.FireToItsEnd();
    }
    EXPECT_EQ(range.Hits, hits) << int(team);
  }
}

TEST(MissileSkill, TimedEffectsReachTheTargetOfItsLastHit) {
  struct Case {
    Skill Given;
    bool IsCharged, Freezes;
  };
  const Case cases[] = {
      {{.Type = "Enchant", .TimeEffect = "Freeze"}, false, true},
      {{.Type = "DrainHp", .TimeEffect = "Freeze"}, false, true},
      {{.Type = "ChargeAttackTimeEffect", .TargetId = "Freeze"}, true, true},
      {{.Type = "ChargeAttackTimeEffect", .TargetId = "Freeze"}, false, false},
  };
  ShootingRange range;
  // The effect's key is in TimeEffect or in TargetId, depending on the type.
  // ChargeAttackTimeEffect also asks for a DashSkill; its last case follows a charged one and
  // leaves Cast as Reset emptied it.
  for (auto& [skill, isCharged, freezes] : cases) {
    range.Reset();
    range.Give(skill);
    if (isCharged) range.Cast = E_ActiveSkillCategory::DashSkill;
    auto target = range.Dummy(0, 3);
    range.FireToItsEnd();
    EXPECT_EQ(target->IsFreeze(), freezes) << skill.Type;
  }
}

TEST(MissileSkill, ExplosionsFollowTheContactsThatTheyAskForAndKeepTheMissilesSide) {
  struct Case {
    int32_t Trigger;
    bool AtWall;
    E_Team Team;
    Damages Hits;
  };
  using enum E_Team;
  ShootingRange range;
  for (auto& [trigger, atWall, team, hits] :
       {Case{0, true, Player, {300}}, Case{0, false, Player, {1000}}, Case{1, true, Player, {}},
        Case{1, false, Player, {1000, 300}}, Case{2, true, Player, {300}}, Case{0, true, Enemy, {}}}) {
    range.Reset();
    range.Give({.Type = "Explosion", .Param1 = trigger, .TargetId = "SmallBlast"});
    range.Shooter->SetTeam(team);
    // At x = 1 the dummy stands beside the way and only the blast at the wall can reach it; at 0
    // it stops the missile before the wall. The skill's own value stays 0, so the 300 comes with
    // SmallBlast.
    range.Dummy(atWall ? 1 : 0, 3);
    range.Wall({0, 0, 3.7f});
    range.Fire();
    range.Play(1.5);
    EXPECT_EQ(range.Hits, hits) << trigger << " " << atWall;
  }
}

TEST(MissileSkill, AreasAndSparksHurtBystandersOnlyWhileTheMissileFlies) {
  ShootingRange range;
  for (auto& [skill, hits] : {std::pair{Skill{.Type = "RadiusDamage", .TargetId = "Embers"}, Damages{1000}},
                              {Skill{"MoveLazer", 200, 2, 350, 450, "Missile/Part/Spark"}, Damages{200, 200, 200}}}) {
    SCOPED_TRACE(skill.Type);
    range.Reset();
    range.Give(skill);
    // At 0.1 units a second the missile hardly leaves the muzzle, so the hits come from its area
    // or its sparks and not from its own touch.
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 10;
    range.Dummy(1, 0);
    range.Dummy(-5.5f, 5);
    range.FireToItsEnd();
    range.Play(0.1);
    EXPECT_EQ(range.Hits, hits);

    // A plain missile then stays three times as long on the same field. Hits must not grow,
    // neither from the former flight nor from a reused missile that kept its area or sparks.
    range.Skills = {};
    range.Row->LifeTime = 3;
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits, hits);
  }
}

TEST(MissileSkill, SparksOfAFastMissileStrikeAllBesideItsWayAtAnyFrameRate) {
  for (int32_t steps : {60, 30, 12}) {
    ShootingRange range(steps);
    range.Give({"MoveLazer", 200, 1, 600, 450, "Missile/Part/Spark"});
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 2000;
    range.Row->LifeTime = 0.6f;
    // Within 0.6 seconds the missile flies 12 units, past all three, which stand on alternate
    // sides. At 12 steps it covers about 1.7 units between two frames.
    for (float z : {2.0f, 6.0f, 10.0f}) range.Dummy(z == 6 ? -1.5f : 1.5f, z);
    range.FireToItsEnd();
    // Round brackets matter here: three hits of 200. In braces it would be the two values 3 and
    // 200.
    EXPECT_EQ(range.Hits, Damages(3, 200)) << steps;
  }
}

TEST(MissileSkill, SummonedPetsKeepToTheirLimitAndTheirTime) {
  ShootingRange range;
  auto pets = [] { return Scenes::Active()->Top().GetAllBelow<GoCharacterPet>().size(); };
  range.Give({"SummonPet", 500, 0, 3000, 2, "1"});
  range.Pattern->MissilePerShot = 5;
  range.Dummy(0, 3);
  // The second round shows that only living pets count towards the limit: five missiles hit, and
  // again two appear.
  for (int round = 0; round < 2; ++round) {
    range.Fire();
    range.Play(1);
    EXPECT_EQ(pets(), 2u);
    auto master = BattleManager::Instance()->PlayerManager()->ControlHero();
    const int64_t attack = Scenes::Active()->Top().GetBelow<GoCharacterPet>()->Data()->Atk();
    // Half of the hero's own attack, not of the 1000 that Fire puts into the damage; the tolerance
    // of 1 allows for rounding.
    EXPECT_NEAR(double(attack), double(master->DataHero()->Atk()) / 2, 1);
    // Four seconds after the shot, and so beyond the 3 that a pet summoned within the first second
    // may stay.
    range.Play(3);
    EXPECT_EQ(pets(), 0u);
  }
}
