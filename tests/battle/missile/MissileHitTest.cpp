/*
 * Checks whom a missile hurts, how often and in whose name, and what stops it. Most tests place
 * dummies on a shooting range, fire, and compare the list of damages dealt; others count what the
 * shooter, a dummy or a blocker reports through its events. Where a test fires several times
 * without a reset, health, shields and pauses carry over on purpose, so the order of its shots
 * matters. The pool of missile objects and the effects they show are checked as well.
 */
#include "battle/character/effects/CharacterHpLinkManager.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileFactory.h"
#include "battle/missile/ShootingRange.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/stage/MissileBlocker.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"

namespace {
// The sphere is a trigger, so what is built on it notices contacts without pushing anything away.
Handle<Node> TriggerAt(Vec3 position, float radius) {
  auto node = Node::Create("trigger");
  node->SetPosition(position);
  auto sphere = node->Add<SphereCollider>();
  sphere->SetTrigger(true);
  sphere->SetRadius(radius);
  return node;
}
}  // namespace

TEST(MissileHit, PiercingCountsTargetsOrWeakensTheAttack) {
  struct Case {
    int32_t Penetration;
    Damages Hits;
  };
  ShootingRange range;
  // A small number counts the targets it may pass through: 0 ends at the first, 2 at the third. A
  // large one such as 150 is no count but weakens the attack from target to target.
  for (auto& [penetration, hits] : {Case{0, {1000}}, Case{2, {1000, 1000, 1000}}, Case{150, {1000, 800, 700, 550}}}) {
    range.Reset();
    range.Row->Penetration = penetration;
    for (float z : {2.0f, 4.0f, 6.0f, 8.0f}) range.Dummy(0, z);
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits, hits) << penetration;
  }
}

TEST(MissileHit, OfTwoTouchedAtOnceAPlainOneHurtsOnlyOne) {
  ShootingRange range;
  // Both stand equally far to either side, so the same step touches both, and the missile must be
  // spent after the first.
  range.Dummy(-0.5f, 3);
  range.Dummy(0.5f, 3);
  range.FireToItsEnd();
  EXPECT_EQ(range.Hits, Damages{1000});
}

TEST(MissileHit, WallsEndItUnlessItIgnoresThemOrOnlyGrazesThem) {
  struct Case {
    float WallX;
    int32_t Ignores, ForwardOnly;
    size_t Hits;
  };
  ShootingRange range;
  for (auto [x, ignores, forwardOnly, hits] :
       {Case{0, 0, 0, 0}, {0, 1, 0, 1}, {3.4f, 0, 0, 0}, {3.4f, 0, 1, 1}, {0, 0, 1, 0}}) {
    range.Reset();
    range.Row->Prefab = "Axe";
    range.Row->IgnoreObstacle = ignores;
    range.Row->ObstacleForwardOnly = forwardOnly;
    range.Wall({x, 0, 3});
    range.Dummy(0, 6);
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits.size(), hits) << x << " " << ignores << " " << forwardOnly;
  }

  range.Reset();
  range.Row->ObstacleForwardOnly = 1;
  range.Wall({0, 0, 3});
  EXPECT_AT(range.FireToItsEnd(), 0, 1, 2.7f, 0.2f);

  range.Reset();
  range.Row->Prefab = "Axe";
  range.Row->ObstacleForwardOnly = range.Row->Penetration = 1;
  // The wall touches the axe at its start but lies behind it, so it must not count. Penetration of
  // 1 then allows both dummies to be hit.
  range.Wall({0, 0, -0.8f});
  for (float z : {3.0f, 6.0f}) range.Dummy(0, z);
  range.FireToItsEnd();
  EXPECT_EQ(range.Hits.size(), 2u) << "a wall behind the shooter";
}

TEST(MissileHit, ALingeringStrikeHitsAgainAfterEachReset) {
  struct Case {
    float StartDelay, ResetTime;
    size_t Hits;
  };
  ShootingRange range;
  // The strike lasts one second. Resets every 0.3 seconds give hits at 0, 0.3, 0.6 and 0.9; with a
  // delay of 0.5 only those at 0.5 and 0.8 fit in. A reset time of 0 means no second hit.
  for (auto [startDelay, resetTime, hits] : {Case{0, 0, 1}, {0, 0.3f, 4}, {0.5f, 0.3f, 2}}) {
    range.Reset();
    range.Row->BulletType = "DirectTarget";
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 0;
    range.Row->ColliderStartDelay = startDelay;
    range.Row->ColliderResetTime = resetTime;
    range.Target = &range.Dummy(0, 3)->GetNode();
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits.size(), hits) << startDelay << " " << resetTime;
  }
}

TEST(MissileHit, TwoOfAKindCountAsOneOnlyWhereTheRowSaysSo) {
  ShootingRange range;
  for (int32_t asOne : {0, 1}) {
    range.Reset();
    range.Row->CheckOverlapDamageBySameMissile = asOne;
    range.Dummy(0, 0.5f);
    range.FireToItsEnd();
    range.FireToItsEnd();  // the same object, within a tenth of a second
    EXPECT_EQ(range.Hits.size(), asOne ? 1u : 2u);
  }
}

TEST(MissileHit, BombsHurtAllAroundThemWhateverElseExplodesThere) {
  ShootingRange range;
  range.Skills = New<DataMissileSkillGroup>("Blasting", 1, 0)->Skills();
  auto bomb = New<DataTimeEffect>(TimeEffectMaster::Get("TimeBomb"), 1, nullptr, 0);
  bomb->SetParent(1000, E_Team::Player);
  // The dummies stand 0.8 apart, close enough for a blast on one to reach the other.
  for (float x : {0.0f, 0.8f}) range.Dummy(x, 3)->ApplyTimeEffect(bomb);
  range.Play(1.6);
  range.Fire();
  range.Play(0.3);
  // Stops here on failure, as the total below would no longer tell the shot's blast from the
  // bombs.
  ASSERT_EQ(range.Hits.size(), 3u) << "the shot, and its blast on both";
  range.Play(0.5);
  // Both bombs hurt both dummies, which adds four hits to the three. None may be swallowed because
  // another blast struck the same dummy just before.
  EXPECT_EQ(range.Hits.size(), 7u);
}

TEST(MissileHit, TheShooterHearsOfContactsDamageAndKillsAlsoAtTheHitThatSpendsIt) {
  ShootingRange range;
  int32_t contacts = 0, kills = 0;
  range.Shooter->OnHitCharacter().Subscribe(range.Shooter.get(), [&](auto&&...) { ++contacts; });
  range.Shooter->OnKillEnemy().Subscribe(range.Shooter.get(), [&](auto&&) { ++kills; });
  auto dummy = range.Dummy(0, 3);
  dummy->Status()->SetHp(2000);

  // The first shot meets an invincible dummy: it counts as a contact but adds no damage. The next
  // two deal 1000 each and use up the 2000 health, so only the third contact is a kill.
  dummy->SetInvincibilityMode(true);
  range.FireToItsEnd();
  dummy->SetInvincibilityMode(false);
  range.FireToItsEnd();
  EXPECT_EQ(std::tuple(contacts, kills, range.Shooter->DamageTotal()), std::tuple(2, 0, 1000));
  range.FireToItsEnd();
  EXPECT_EQ(std::tuple(contacts, kills, range.Shooter->DamageTotal()), std::tuple(3, 1, 2000));
}

TEST(MissileHit, AHitThatItsTargetOutlivesIsNoKill) {
  struct Case {
    int64_t Shield;
    int32_t Endurance, Kills;
  };
  ShootingRange range;
  // Each shot deals 1000 to a dummy with 500 health. Endurance or a shield of 5000 saves it, but a
  // shield of 300 makes only 800 in all, and it dies.
  for (auto [shield, endurance, kills] : {Case{0, 1, 0}, {5000, 0, 0}, {300, 0, 1}}) {
    range.Reset();
    int32_t told = 0;
    range.Shooter->OnKillEnemy().Subscribe(range.Shooter.get(), [&](auto&&) { ++told; });
    auto dummy = range.Dummy(0, 3);
    dummy->Status()->SetHp(500);
    dummy->SetShield(shield, 0, 99, false);
    dummy->Status()->ApplyEndurance(endurance);
    range.FireToItsEnd();
    EXPECT_EQ(std::pair(told, dummy->IsDie()), std::pair(kills, kills > 0)) << shield << " " << endurance;
    dummy->Status()->ApplyEndurance(-endurance);
  }
}

TEST(MissileHit, OfTwoWhoShareTheirHealthOnlyTheBlowThatSpendsItIsAKill) {
  ShootingRange range;
  // The partner stands at 30, out of the missile's reach, so it can lose health only through the
  // link.
  auto struck = range.Dummy(0, 3), other = range.Dummy(0, 30);
  for (auto& member : {struck, other}) {
    // Together they have 1800. The first blow of 1000 is more than the struck one's own 900 and
    // still must not kill; the second spends the rest.
    member->Status()->SetHp(900);
    range->HpLinkManager()->AddLink("twins", member, 1);
  }
  std::vector<bool> kills;
  for (int32_t blow = 0; blow < 2; ++blow) {
    int32_t told = 0;
    // Ends with each round, so a blow is judged only by the kills reported during it.
    Subscription listening = range.Shooter->OnKillEnemy().Subscribe([&](auto&&) { ++told; });
    range.FireToItsEnd();
    kills.push_back(told == 1);
    EXPECT_EQ(struck->IsDie(), kills.back()) << blow;
  }
  EXPECT_EQ(kills, std::vector({false, true}));
}

TEST(MissileHit, ARemoverEndsTheMissilesOfOtherSidesOnly) {
  ShootingRange range;
  for (auto [team, isLeft] : {std::pair{E_Team::Enemy, false}, {E_Team::Player, true}}) {
    range.Reset();
    range.Shooter->SetTeam(team);
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 10;
    auto slow = range.Fire();
    // The slow missile has already left under its own team. The remover that follows is always the
    // player's, so only the enemy's missile may vanish.
    range.Shooter->SetTeam(E_Team::Player);
    // The slow missile was fired from the old row, so the copy keeps it from becoming a remover as
    // well.
    range.Row = range.Row->Clone();
    range.Row->IsRemoveMissile = 1;
    auto remover = range.Fire();
    range.Play(0.2);
    EXPECT_EQ(slow->IsOnField(), isLeft);
    EXPECT_TRUE(remover->IsOnField());
  }
}

TEST(MissileHit, ABlockerEndsHostileMissilesUntilItBreaks) {
  ShootingRange range;
  auto blocker = TriggerAt({0, 1, 3}, 0.5f)->Add<MissileBlocker>();
  blocker->Initiailze(range.Hero(), 2);
  int32_t breaks = 0;
  blocker->OnBroken().Subscribe(&*blocker, [&](auto&&) { ++breaks; });

  struct Case {
    E_Team Team;
    int32_t Passes;
    bool IsBlocked;
    int32_t Breaks;
  };
  using enum E_Team;
  // One blocker that withstands two hits serves all five shots, so their order matters. Neither
  // the player's shot nor the one that ignores blockers uses it up; the second blocked shot breaks
  // it, and the fifth gets through.
  for (auto [team, passes, isBlocked, breaksSoFar] : {Case{Player, 0, false, 0},
                                                      {Enemy, 1, false, 0},
                                                      {Enemy, 0, true, 0},
                                                      {Enemy, 0, true, 1},
                                                      {Enemy, 0, false, 1}}) {
    range.Shooter->SetTeam(team);
    range.Row->IgnoreMissileBlocker = passes;
    // The blocker stands at 3, so a missile that ends short of it was stopped.
    EXPECT_EQ(range.FireToItsEnd().z < 3, isBlocked);
    EXPECT_EQ(breaks, breaksSoFar);
  }
}

TEST(MissileHit, AGuardianShieldStopsShotsButNoBlowsBlastsOrBeams) {
  ShootingRange range;
  auto shield = range.Run(range->PrefabCache()->GetOrLoadAsync("CharacterAround/Shield"))->CopyTo(*range->WorldRoot());
  shield->SetPosition({0, 1, 0.8f});
  // With 0 the shield does not wear out: it stops the arrow and still stops the orb after it.
  shield->Get<MissileBlocker>()->Initiailze(range.Hero(), 0);
  for (auto [id, isBlocked] : {std::pair{"EnemyArrow", true},
                               {"EnemyOrb", true},
                               {"EnemyHit", false},
                               {"EnemyBlast", false},
                               {"SunRay", false}}) {
    range.Reset();
    range.Row = MissileMaster::Get(id)->Clone();
    // Long enough that a missile gone at the check below was stopped by the shield and did not run
    // out by itself.
    range.Row->LifeTime = 5;
    range.Shooter->SetTeam(E_Team::Enemy);
    auto missile = range.Fire();
    // Counts from the moment the missile starts, since some rows wait first.
    range.Play(0.15 + range.Row->StartDelayTime);
    EXPECT_EQ(!missile->IsOnField(), isBlocked) << id;
  }
}

TEST(MissileHit, AttackersOfOneHashShareTheirPauseAndHitAgainAfterAReset) {
  ShootingRange range;
  range.Dummy(0, 3);
  std::vector<Handle<GoCollisionAttacker>> blades;
  for (int i = 0; i < 2; ++i) {
    auto blade = blades.emplace_back(TriggerAt({0, 1, 3}, 1)->Add<GoCollisionAttacker>());
    blade->Initialize(New<DamageParameter>(E_DamageType::Missile, 70, nullptr), 0,
                      [](std::string_view tag) { return tag == "Enemy"; });
    blade->SetCollisionHash(777, 0.5f);
  }
  // Resets come every 0.3 seconds, but the shared pause lasts 0.5. The blades hit at 0, are held
  // back at 0.3 and hit again at 0.6; at 0.9 the pause holds once more. That makes two hits in
  // all, not two for each blade.
  for (int i = 0; i < 4; ++i) {
    range.Play(0.3);
    for (auto& blade : blades) blade->ResetCollider();
  }
  EXPECT_EQ(range.Hits, (Damages{70, 70}));

  // Hidden in the middle of a reset, it still hurts when it is back.
  blades[0]->GetNode().SetActive(false);
  blades[1]->GetNode().Destroy();
  // Outlasts the pause, so only a reset left half done could keep the blade from hurting.
  range.Play(0.6);
  blades[0]->GetNode().SetActive(true);
  range.Play(0.1);
  EXPECT_EQ(range.Hits.size(), 3u);
}

TEST(MissilePool, EachObjectComesBackOnceAndEffectsDoNotPileUp) {
  ShootingRange range;
  auto& factory = range.Missiles().Factory();
  auto showing = [] { return Scenes::Active()->Top().GetAllBelow<ParticleSystem>().size(); };
  range.Play(3);
  // What the scene shows by itself, taken after 3 seconds for it to settle. Later counts are
  // compared with this.
  const size_t atRest = showing();
  range.Row->Prefab = "Arrow";
  range.Row->CreateEffect = "fx_hit";
  range.Pattern->MissilePerShot = 200;
  for (int round = 0; round < 2; ++round) {
    range.Fire();
    EXPECT_EQ(factory.Waiting("Arrow"), 0);
    range.Play(0.2);
    EXPECT_GT(showing(), atRest);
    // The volley has 200 missiles, so one effect for each would break this limit.
    EXPECT_LT(showing(), atRest + 100);
    range.Missiles().ClearFieldMissile();
    // Clearing twice must not return an object twice, or 400 would be waiting. The second round
    // shows that the same 200 are used again.
    range.Missiles().ClearFieldMissile();
    EXPECT_EQ(factory.Waiting("Arrow"), 200);
    range.Play(2.1);
    EXPECT_EQ(showing(), atRest);
  }
}

TEST(MissileHit, WhatAMissileLeavesHitsInTheNameOfWhoFiredIt) {
  ShootingRange range;
  for (bool isByContact : {false, true}) {
    range.Reset();
    // The blast comes either from a skill at the contact or from the row at the missile's end.
    // Both must behave alike.
    if (isByContact) range.Give({.Type = "Explosion", .Param1 = 1, .TargetId = "SmallBlast"});
    if (!isByContact) range.Row->DestroyMissileScript = "SmallBlast";
    int32_t hits = 0;
    Subscription counting = range.Dummy(0, 3)->OnDamage().Subscribe([&](const DamageInfo& hit) {
      ++hits;
      EXPECT_EQ(hit.Dealer, range.Hero()->Data());
    });
    range.Fire();
    range.Play(1.5);
    // One hit is the missile's own and the other that of the blast, and the handler has checked
    // the dealer of each.
    EXPECT_EQ(hits, 2) << isByContact;
  }
}
