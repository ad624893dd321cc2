/*
 * Fires missiles on a shooting range and checks where, when and at what they end. Each test resets
 * the range, changes fields of its row, places dummies, walls or a target, fires, and plays the
 * time on in fixed steps. Several tests repeat this at coarse steps or in slowed team time, since
 * the flight must not depend on either. Objects come from a pool, so some tests fire twice to see
 * that nothing is left over from the earlier shot.
 */
#include "battle/missile/ShootingRange.h"
#include "battle/root/BattleTime.h"
#include "battle/view/WarningAttackGuides.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/scene/Scenes.h"
#include "master/define/CharacterEnums.h"

namespace {
// Distances in rows are hundredths of a unit, so 1000 allows 10 units, enough for the target 5
// units away. The collider starts only after 99 seconds, so nothing is hit in flight and the
// landing place alone decides.
void Lob(MissileMaster& row) {
  row.BulletType = "Parabola";
  row.LifeTime = 0;
  row.DistanceMin = row.DistanceMax = 1000;
  row.IgnoreObstacle = 1;
  row.ColliderStartDelay = 99;
}

void Strike(MissileMaster& row, const char* type) {
  row.BulletType = type;
  row.SpeedStartMin = row.SpeedStartMax = 0;
}
}  // namespace

// One after the other on the same pooled objects, whose component changes with the way of flight.
TEST(MissileFlight, EachKindEndsWhereItsRowSays) {
  struct Case {
    const char* Name;
    std::function<void(MissileMaster&)> Change;
    Vec3 End;
    float Tolerance;
  };
  // Rows give speeds in hundredths too. The straight shot covers 5 units in half a second, which
  // is 10 units per second. A scale of 1000 that loses 4000 per second is gone after a quarter of
  // a second, hence 2.5 units for the one that shrinks.
  const Case cases[] = {
      {"straight", [](auto& row) { row.LifeTime = 0.5f; }, {0, 1, 5}, 0.2f},
      {"braking",
       [](auto& row) {
         // Falling from 10 to 2 units per second at 16 per second squared takes half a second and
         // 3 units; the lower limit then holds, and another half second at 2 gives the fourth
         // unit.
         row.SpeedAccel = -1600;
         row.LimitSpeedMin = 200;
         row.LimitSpeedMax = 1000;
       },
       {0, 1, 4},
       0.15f},
      {"half a circle by its spin",
       [](auto& row) {
         // At 3.14 units per second, one second covers half the circumference of a circle with
         // radius 1, so it ends 2 units to the side and about level with its start.
         row.Rotation = 1800;
         row.SpeedStartMin = row.SpeedStartMax = 314;
       },
       {2, 1, -0.1f},
       0.15f},
      {"shrunk to nothing", [](auto& row) { row.ScaleAccel = -4000; }, {0, 1, 2.5f}, 0.2f},
      {"lobbed at the target", Lob, {3, 0, 4}, 0.02f},
      {"lobbed a fixed way",
       [](auto& row) {
         // The target lies at (3, 0, 4), 5 units off. A fixed 2.5 units in that direction ends
         // halfway, at (1.5, 0, 2).
         Lob(row);
         row.UseAbsDistance = 1;
         row.DistanceMin = row.DistanceMax = 250;
       },
       {1.5f, 0, 2},
       0.02f},
      {"thrown as a body",
       [](auto& row) {
         Lob(row);
         row.ForceSplashRate = 1;
       },
       {3, 0, 4},
       0.25f},
      {"on the shooter, offset",
       [](auto& row) {
         Strike(row, "DirectSelf");
         row.SpawnPosition = "Bottom";
         row.UseAbsDistance = row.DistanceDivision = 1;
         row.DistanceMax = 200;
       },
       {0, 0, 2},
       0.001f},
      {"on the target", [](auto& row) { Strike(row, "DirectTarget"); }, {3, 0, 4}, 0.001f},
      {"falling on the target",
       [](auto& row) {
         // Set by hand instead of through Strike, which would also take away the speed.
         row.BulletType = "DirectTarget";
         row.LifeTime = 0;
       },
       {3, 0, 4},
       0.001f},
      {"straight again", [](auto& row) { row.LifeTime = 0.5f; }, {0, 1, 5}, 0.2f},
  };
  ShootingRange range;
  auto mark = Node::Create("mark");
  mark->SetPosition({3, 0, 4});
  for (auto& [name, change, end, tolerance] : cases) {
    SCOPED_TRACE(name);
    range.Reset();
    range.Target = mark;
    change(*range.Row);
    EXPECT_AT(range.FireToItsEnd(), end.x, end.y, end.z, tolerance);
    EXPECT_FALSE(range.Missiles().IsExistMissile());
  }
}

TEST(MissileFlight, HomingFollowsOnlyWithinItsConeAndItsTime) {
  struct Case {
    int32_t Cone, UntilMs;
    size_t Hits;
  };
  ShootingRange range;
  for (auto [cone, untilMs, hits] : {Case{30, 0, 1}, {15, 0, 0}, {30, 20, 0}}) {
    range.Reset();
    // The angle counts to either side of the course: 20 degrees lie within 30 but not within 15.
    range.Dummy(2.2f, 6);  // 20 degrees off
    range.Row->GuideAngle = cone;
    range.Row->GuideCurveSpeed = 3;
    // Holds the milliseconds for which homing lasts, and 0 sets no limit. After 20 ms the missile
    // has hardly begun to turn, so it misses.
    range.Row->DistanceDivision = untilMs;
    range.FireToItsEnd();
    EXPECT_EQ(range.Hits.size(), hits) << cone << " " << untilMs;
  }
}

TEST(MissileFlight, ACirclingOneKeepsItsDistanceFromItsMovingParentWhateverTheStep) {
  for (int32_t stepsPerSecond : {60, 12}) {
    ShootingRange range(stepsPerSecond);
    Node& hero = range.Hero()->GetNode();
    hero.SetPosition(Vec3(0));
    range.Row->UseRotateAroundByStartPosition = range.Row->LinkParentMove = 1;
    range.Row->RotateAroundByStartPositionStartDelay = 0.2f;
    range.Row->LifeTime = 5;
    auto missile = range.Fire();
    // Outlasts the start delay of 0.2 seconds, so the distance is measured once it circles.
    range.Play(0.4);
    auto distance = [&] { return DistanceXZ(missile->GetNode().Position(), hero.Position()); };
    const float atFirst = distance();
    EXPECT_NEAR(atFirst, 2.3f, 0.7f);
    // Moving the hero shows that the circle follows him. The 4 seconds that follow still fall
    // within the missile's life of 5.
    hero.SetPosition({2, 0, 1});
    range.Play(4);
    EXPECT_NEAR(distance(), atFirst, 0.05f) << stepsPerSecond;
  }
}

TEST(MissileFlight, AtTwelveStepsASecondTargetsAndWallsStillHold) {
  ShootingRange range(12);
  // At 30 units per second and 12 steps it moves 2.5 units per step. The three places fall at
  // different points within a step, so a test of the end positions alone would miss some of them.
  // Penetration lets it go on to the wall, yet the dummy must be hurt only once.
  for (float z : {3.0f, 4.2f, 5.9f}) {
    range.Reset();
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 3000;
    range.Row->Penetration = 5;
    range.Dummy(0, z);
    range.Wall({0, 0, 8});
    EXPECT_AT(range.FireToItsEnd(), 0, 1, 8, 0.3f);
    EXPECT_EQ(range.Hits, Damages{1000}) << z;
  }
}

TEST(MissileFlight, ItKeepsTheTimeOfItsTeamButWaitsInThatOfTheGame) {
  ShootingRange range;
  range.Row->StartDelayTime = 0.5f;
  BattleTime::_SetTimeScale(E_Team::Player, 0.5f);
  auto missile = range.Fire();
  // The delay of 0.5 seconds runs in game time; at the team's half speed it would last a whole
  // second.
  range.Play(0.45);
  EXPECT_FALSE(missile->GetNode().IsActive());
  range.Play(1.55);
  // After 2 seconds in all, 1.5 have passed since the start. At half speed that is 0.75 seconds of
  // flight, or 7.5 units at 10 per second.
  EXPECT_NEAR(missile->GetNode().Position().z, 7.5f, 0.2f);
  range.Play(0.6);
  EXPECT_FALSE(missile->IsOnField());
  // The scale is static and would otherwise slow the tests that follow.
  BattleTime::ClearTimeScale();
}

TEST(MissileFlight, OneThatEndsWhileItWarnsLeavesNoMarkAndDoesNotStartTheNextEarly) {
  ShootingRange range;
  auto marks = [] { return Scenes::Active()->Top().GetAllBelow<WarningAttackGuideGround>().size(); };
  Strike(*range.Row, "DirectSelf");
  range.Row->WarningTime = range.Row->StartDelayTime = 1;
  auto first = range.Fire();
  range.Play(0.6);
  EXPECT_EQ(marks(), 1u);
  first->ForceDestroy(true);
  EXPECT_EQ(marks(), 0u);

  auto second = range.Fire();
  // The rest proves something only if the pool hands out the same object again.
  ASSERT_EQ(second, first);
  // A timer left over from the first shot would fire 0.4 seconds after the second, so one that
  // still waits at 0.8 has its own full delay.
  range.Play(0.8);
  EXPECT_FALSE(second->GetNode().IsActive());
  EXPECT_EQ(marks(), 1u);
  range.Play(0.3);
  EXPECT_TRUE(second->GetNode().IsActive());
  EXPECT_EQ(marks(), 0u);
}

TEST(MissileFlight, AMarkStaysUntilWhatItWarnsOfHasLandedAlsoInSlowedTime) {
  ShootingRange range;
  auto mark = Node::Create("mark");
  mark->SetPosition({3, 0, 4});
  for (auto* type : {"Parabola", "DirectTarget"}) {
    range.Reset();
    range.Target = mark;
    Lob(*range.Row);
    range.Row->BulletType = type;
    range.Row->WarningTime = 2.5f;
    BattleTime::_SetTimeScale(E_Team::Player, 0.3f);
    auto missile = range.Fire();
    // Holds the last moment at which a mark was seen. It is updated before the end is checked, so
    // a mark that vanishes early leaves a gap above 0.1 seconds.
    double marked = 0;
    range.PlayUntil([&] {
      if (!Scenes::Active()->Top().GetAllBelow<WarningAttackGuideGround>().empty()) marked = Time::Now();
      return !missile->IsOnField();
    });
    EXPECT_LT(Time::Now() - marked, 0.1) << type;
    BattleTime::ClearTimeScale();
  }
}

TEST(MissileFlight, BeamsEndAtWhatStopsThem) {
  struct Case {
    const char* Prefab;
    Damages Hits;
    float Length;
  };
  ShootingRange range;
  for (auto& [prefab, hits, length] : {Case{"Ray", {1000}, 2.55f}, Case{"Beam", {1000, 1000}, 6.9f}}) {
    range.Reset();
    range.Hero()->GetNode().SetPosition(Vec3(0));
    range.Row->Prefab = prefab;
    range.Row->BulletType = "Lazer";
    range.Row->DistanceMin = range.Row->DistanceMax = 1000;
    // The ray stops at the first dummy. The beam goes through the first two and ends at the wall
    // at 7, which shields the third at 8.5.
    for (float z : {3.0f, 5.0f, 8.5f}) range.Dummy(0, z);
    range.Wall({0, 0, 7});
    auto beam = range.Fire();
    range.Play(0.5);
    EXPECT_AT(beam->GetNode().Find("hitBox")->Position(), 0, 1, length, 0.1f);
    // Plays past the end of the beam, so the hits compared below also show that it does not hurt
    // the same dummy twice.
    range.Play(0.6);
    EXPECT_FALSE(beam->IsOnField());
    EXPECT_EQ(range.Hits, hits) << prefab;
    EXPECT_EQ(range.Shooter->DamageTotal(), int64_t(1000 * hits.size()));
  }
}

TEST(MissileFlight, ABeamThatHurtsByItselfShowsItsWholeLengthAtAnySize) {
  ShootingRange range;
  for (int32_t scale : {1000, 1250, 2000}) {
    range.Reset();
    range.Row = MissileMaster::Get("SunRay")->Clone();
    range.Row->Scale = scale;
    auto beam = range.Fire();
    range.Play(0.1);
    // The far end of the collider is the measure, and the last point of each line must reach it in
    // world space.
    const float reach = beam->Get<CapsuleCollider>()->WorldBounds().Max.z;
    for (auto& line : beam->GetNode().GetAllBelow<LineRenderer>())
      EXPECT_NEAR(line->GetNode().ToWorld(line->Points().back()).z, reach, 0.1f) << scale;
  }
}

TEST(MissileFlight, ChildrenComeOnItsWayAndAtItsEndButNotWhenTheFieldIsCleared) {
  ShootingRange range;
  range.Row->SpeedStartMin = range.Row->SpeedStartMax = 100;
  range.Row->LifeTime = 4;
  range.Row->MoveMissileScript = range.Row->DestroyMissileScript = "SmallBlast";
  range.Row->MoveMissileStartDelay = 0.5f;
  range.Row->MoveMissileRepeatTime = 1;
  range.Row->MoveMissileLimitCount = 3;
  // At 1 unit per second the children come after 0.5, 1.5 and 2.5 seconds, which gives 1, 3 and 5.
  // The limit of three prevents one at 3.5, and the end after 4 seconds adds 8.
  Numbers32 places;  // in halves of a unit
  Subscription children = range.Shooter->OnCreate().Subscribe([&](Handle<GoMissileBase> missile) {
    // Counts direct children only, neither the shot itself nor what its children might create.
    if (missile->InheritCount() == 1) places.push_back(RoundEven(missile->GetNode().Position().z * 2));
  });
  range.FireToItsEnd();
  range.Play(0.2);
  EXPECT_EQ(places, (Numbers32{1, 3, 5, 8}));

  range.Fire();
  range.Missiles().ClearFieldMissile();
  range.Play(1);
  EXPECT_EQ(places.size(), 4u);
}

// A row that nothing ends would fill the field, and one without a collider or damage would be for show only.
TEST(MissileFlight, EveryRowOfTheTableHurtsWhomItIsAimedAtAsOftenAtAnyFrameRateAndEnds) {
  std::map<std::pair<std::string, bool>, std::map<int32_t, size_t>>
      hits;  // by row, and whether it hits again on its way
  for (int32_t stepsPerSecond : {12, 30, 60, 144}) {
    ShootingRange range(stepsPerSecond);
    range.Hero()->GetNode().SetPosition({0, 0, -0.5f});
    for (auto& row : MissileMaster::GetList()) {
      const bool isBlow = row->BulletType == "DirectSelf", circles = row->UseRotateAroundByStartPosition == 1;
      // Each row is fired at two distances suited to its kind, and the hits of both are added up.
      for (float z : {isBlow ? 1.1f : circles ? 2.5f : 3.3f, isBlow ? 1.5f : circles ? 2.2f : 4}) {
        range.Reset();
        range.Row = row->Clone();
        range.Row->UseAbsDistance = range.Row->Rotation = 0;  // no scatter, and no bend
        // Asks the table's row, because the copy has just lost this flag.
        if (row->UseAbsDistance == 1 && row->BulletType == "Parabola") {
          range.Row->DistanceMin = range.Row->DistanceMax = 1000;
        }
        const bool grazes = row->BulletType == "Linear" && !circles;
        // A straight missile gets its dummy 0.55 to the side, so that it only brushes past, where
        // a coarse step would most easily miss it.
        range.Target = &range.Dummy(grazes ? 0.55f : 0, z)->GetNode();
        range.Row->GuideAngle = 0;
        range.Fire();
        range.Play(row->LifeTime > 9 ? row->LifeTime + 1 : 9);  // a held beam that nobody lets go lasts its whole life
        for (E_Team team : range.Each([](auto& missile) { return missile.MyTeam(); })) {
          EXPECT_NE(team, E_Team::Player) << row->MissileId;  // a dummy that thaws fights back
        }
        const bool hitsAgain = row->ColliderResetTime > 0 || !row->MoveMissileScript.empty();
        hits[{row->MissileId, hitsAgain}][stepsPerSecond] += range.Hits.size();
      }
    }
  }
  for (auto& [row, atRate] : hits) {
    SCOPED_TRACE(row.first);
    const auto usual = double(atRate[60]);
    EXPECT_GT(usual, 0);
    // What moves may have left its target by then.
    const double tolerance = row.second ? 1 + 0.1 * usual : 0;
    for (int32_t rate : {30, 144}) EXPECT_NEAR(double(atRate[rate]), usual, tolerance) << rate;
    EXPECT_NEAR(double(atRate[12]), usual, std::max(tolerance, 0.25 * usual));
  }
}
