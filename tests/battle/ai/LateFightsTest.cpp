/*
 * Fires enemy missile scripts and plays enemy minds in a simulated stage, then measures the
 * flights, ground marks, movement and hits that come of it. LateShots looks at the field once a
 * frame and files what it sees by missile or guide, so that a check works on a finished record
 * instead of objects that may be gone by then. The later tests do without this record: they step a
 * field themselves, hand an enemy a short tree or let its own mind run, and compare places,
 * counters and stats.
 */
#include <map>

#include "battle/ai/MindField.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/LookAtTargetForCharacter.h"
#include "battle/missile/MissileShooter.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"

namespace {

// Multiplying by this drops the height, so that directions are compared in the plane alone.
constexpr auto OnTheGround = Vec3(1, 0, 1);

/// A missile's whole way, noted in each frame.
struct Track {
  std::string Kind;
  // Filled together in each noted frame, so one index means the same frame in Places, Headings and
  // Sizes. Headings lie flat and have length one.
  std::vector<Vec3> Places, Headings;
  std::vector<float> Sizes;
  double Start = 0;

  /// Degrees, summed over all bends.
  float Turn() const {
    float sum = 0;
    // Bends add up without a sign, so a left and a right turn of 30 degrees make 60. The clamp
    // keeps rounding from pushing the product of two unit vectors past 1, where acos would give no
    // number.
    for (size_t i = 1; i < Headings.size(); ++i)
      sum += glm::degrees(std::acos(std::clamp(glm::dot(Headings[i - 1], Headings[i]), -1.0f, 1.0f)));
    return sum;
  }
  // Steps are lengths per frame, so the ratio of two is a ratio of speeds. Both need a track of at
  // least two frames.
  float FirstStep() const { return Distance(Places[0], Places[1]); }
  float LastStep() const { return Distance(Places[Places.size() - 2], Places.back()); }
  float Nearest(Vec3 point) const {
    float nearest = 99;
    for (Vec3 place : Places) nearest = std::min(nearest, DistanceXZ(place, point));
    return nearest;
  }
};

/// An enemy six units before the hero fires one of the game's scripts.
class LateShots : public MindField {
public:
  std::vector<Track> Tracks;
  // Set up after the base class has put the hero in the middle. The frames played meanwhile aren't
  // noted, as Watch runs in Fire alone.
  Handle<GoCharacterEnemy> Enemy = Put("Goblin", {0, 0, 6});

  std::vector<Track> Of(const std::string& kind) const {
    std::vector<Track> found;
    std::ranges::copy_if(Tracks, std::back_inserter(found), [&](auto& track) { return track.Kind == kind; });
    return found;
  }

  void Fire(const std::string& key, double seconds) {
    auto script = New<DataMissileScript>(key);
    Run(Battle().MissileManager()->PreloadAsync(script->Scripts()));
    Enemy->SetTarget(Hero());
    Enemy->LookAtDirect(Middle);
    Enemy->ShootMissile(script, Enemy->Position() + Up, nullptr);
    // Watches before it steps, so the first look falls in the frame of the shot itself and the
    // state after the last step isn't noted.
    for (const double end = Time::Now() + seconds; Time::Now() < end; Step()) Watch();
  }

  /// Of the places where such missiles have begun, the share that had been marked for at least so long.
  double MarkedShare(const std::string& kind, double seconds) const {
    auto blows = Of(kind);
    auto marked = std::ranges::count_if(blows, [&](const Track& blow) {
      // A mark counts for a blow when it lies within 0.4 units of its first place and is old
      // enough: seen at 10.0, it has lain 0.7 seconds for a blow at 10.7, enough for 0.6.
      return std::ranges::any_of(_marks, [&](auto& mark) {
        return DistanceXZ(mark.second.Place, blow.Places[0]) < 0.4f && blow.Start - mark.second.Since >= seconds;
      });
    });
    // No blows at all give 0 instead of a division by zero, so a check for a share of 1 also fails
    // when nothing fell.
    return double(marked) / double(std::max<size_t>(1, blows.size()));
  }

private:
  struct Mark {
    Vec3 Place{0};
    double Since = 0;
  };

  void Watch() {
    // The key holds x in rounded tenths, 1.26 becoming 13, so a guide that turns up elsewhere
    // along x starts a mark of its own. For a known key try_emplace changes nothing and the first
    // time stays.
    for (auto& guide : All<WarningAttackGuideBase>())
      _marks.try_emplace({guide.get(), RoundEven(guide->GetNode().Position().x * 10)},
                         Mark{guide->GetNode().Position(), Time::Now()});
    for (auto& missile : Battle().MissileManager()->FieldMissiles()) {
      const Node& node = missile->GetNode();
      if (!node.IsActive()) continue;
      // The flight id tells apart two flights of one missile object. Tracks.size() is the index
      // that a new track is about to get; a known key keeps its old one.
      auto [entry, isNew] = _indices.try_emplace({missile.get(), missile->FlightId()}, Tracks.size());
      if (isNew) Tracks.push_back({missile->Data()->Master()->MissileId, {}, {}, {}, Time::Now()});
      // Looked up after the push, which may move the whole vector.
      Track& track = Tracks[entry->second];
      track.Places.push_back(node.Position());
      track.Headings.push_back(Normalize(node.Forward() * OnTheGround));
      track.Sizes.push_back(node.WorldScale().x);
    }
  }

  std::map<std::pair<const void*, int32_t>, size_t> _indices;
  std::map<std::pair<const void*, int32_t>, Mark> _marks;
};

std::vector<float> LandingDistances(const std::vector<Track>& tracks, Vec3 from) {
  std::vector<float> distances;
  for (auto& track : tracks) distances.push_back(DistanceXZ(track.Places.back(), from));
  std::ranges::sort(distances);
  return distances;
}

float Spread(const std::vector<Track>& tracks) {
  float most = 0;
  for (auto& one : tracks) {
    for (auto& other : tracks) most = std::max(most, DistanceXZ(one.Places[0], other.Places[0]));
  }
  return most;
}

}  // namespace

TEST(LateFights, ShotsCurveCircleGrowGatherSpeedAndFireOnTheirWay) {
  {
    LateShots cogs;
    cogs.Fire("Enemy_Cogs", 2.2);
    ASSERT_EQ(cogs.Tracks.size(), 2u);
    for (auto& cog : cogs.Tracks) {
      EXPECT_GT(cog.Turn(), 60);
      EXPECT_LT(cog.Nearest(cogs.Middle), 1.2f);
    }
  }
  {
    LateShots spiral;
    spiral.Fire("Enemy_Spiral", 3);
    EXPECT_EQ(spiral.Tracks.size(), 21u);
    EXPECT_GT(spiral.Tracks[0].Turn(), 60);
  }
  {
    LateShots halo;
    halo.Fire("Enemy_Halo", 3);
    ASSERT_EQ(halo.Tracks.size(), 5u);
    for (auto& orb : halo.Tracks) {
      EXPECT_GT(orb.Turn(), 250);
      EXPECT_NEAR(DistanceXZ(orb.Places.back(), halo.Enemy->Position()), 3, 0.6);
    }
    MindField::Kill(*halo.Enemy);
    halo.Play(0.1);
    EXPECT_FALSE(halo->MissileManager()->IsExistMissile());  // they go with whom they circle
  }
  {
    LateShots snow;
    snow.Fire("Enemy_Snowballs", 3);
    for (auto& ball : snow.Of("EnemySnowball")) EXPECT_GT(ball.Sizes.back(), 1.3f * ball.Sizes.front());
    EXPECT_EQ(snow.Of("EnemySnowball").size(), 3u);
    EXPECT_GE(snow.Of("EnemySplinter").size(), 12u);
  }
  {
    LateShots flare;
    flare.Hero()->GetNode().SetPosition(flare.Middle + Vec3(9, 0, 0));
    flare.Fire("Enemy_Flare", 1.2);
    ASSERT_EQ(flare.Tracks.size(), 1u);
    EXPECT_GT(flare.Tracks[0].LastStep(), 3 * flare.Tracks[0].FirstStep());
  }
  {
    LateShots clock;
    clock.Fire("Enemy_ClockHands", 1.6);
    EXPECT_EQ(clock.Tracks.size(), 28u);
    EXPECT_GT(clock.Tracks.back().Start - clock.Tracks.front().Start, 0.7);
  }
  {
    LateShots lances;
    lances.Fire("Enemy_Lances", 0.2);
    ASSERT_EQ(lances.Tracks.size(), 3u);
    EXPECT_NEAR(Spread(lances.Tracks), 1.8, 0.1);
    for (auto& lance : lances.Tracks) EXPECT_GT(glm::dot(lance.Headings[0], lances.Tracks[0].Headings[0]), 0.999f);
  }
}

TEST(LateFights, WhatFallsFromAboveFallsWhereTheGroundWasMarked) {
  struct Case {
    const char *Script, *Blow;
    size_t Blows;
    float Spread;  ///< At least.
  };
  for (auto [script, blow, blows, spread] : {Case{"Enemy_FireRain", "EnemySmallBlast", 10, 2},
                                             {"Enemy_Storm", "EnemyStormBolt", 12, 2},
                                             {"Enemy_Broadside", "EnemyBlast", 5, 6},
                                             {"Enemy_Pots", "EnemySmallBlast", 10, 2}}) {
    SCOPED_TRACE(script);
    LateShots shots;
    shots.Fire(script, 6);
    EXPECT_EQ(shots.Of(blow).size(), blows);
    EXPECT_GT(Spread(shots.Of(blow)), spread);
    EXPECT_EQ(shots.MarkedShare(blow, 0.6), 1);
  }

  LateShots broadside;
  broadside.Fire("Enemy_Broadside", 4);
  const auto distances = LandingDistances(broadside.Of("EnemyBroadside"), broadside.Enemy->Position());
  ASSERT_EQ(distances.size(), 5u);
  EXPECT_NEAR(distances.front(), 2.5, 0.7);
  EXPECT_NEAR(distances.back(), 10, 0.7);
}

TEST(LateFights, WolvesOfTheSnowPounceOnThePlaceWhereTheirVictimStood) {
  for (bool stepsAside : {false, true}) {
    MindField field;
    auto wolf = field.Spawn("SnowWolf", field.Middle + Vec3(0, 0, 6));
    int32_t leaps = 0;
    float fastest = 0;
    Vec3 before = wolf->Position();
    for (int frame = 0; frame < 60 * 12; ++frame) {
      field.Step();
      // The step of one frame times 60 frames a second: 0.15 units make a speed of 9.
      const float speed = 60 * DistanceXZ(wolf->Position(), std::exchange(before, wolf->Position()));
      // fastest holds the speed of the frame before, so a leap counts once, when the speed rises
      // past 8.
      if (speed > 8 && fastest < 8) {
        ++leaps;
        const Vec3 way = Normalize((field.Hero()->Position() - wolf->Position()) * OnTheGround);
        // (z, -x) is the way turned by a right angle, so the hero steps 1.5 units aside just as
        // the leap begins.
        if (stepsAside) field.Hero()->GetNode().SetPosition(field.Hero()->Position() + Vec3(way.z, 0, -way.x) * 1.5f);
      }
      fastest = speed;
    }
    EXPECT_GE(leaps, 3);
    EXPECT_EQ(field.HitsOnHero >= 3, !stepsAside) << field.HitsOnHero;
  }
}

TEST(LateFights, TheRamsOfTheCloudsHurtWithTheirWholeBodyAlsoWhomTheyTouchAlready) {
  for (float distance : {2.2f, 0.9f}) {
    MindField field;
    auto ram = field.Put("CloudRam", {0, 0, distance});
    field.Play(0.5);
    int32_t rammed = 0;
    Subscription hits = field.Hero()->OnCollisionDamage().Subscribe(
        [&](ICollisionAttacker& attacker) { rammed += &attacker.AttackerNode() == &ram->GetNode(); });
    field.Do(*ram, "<NcAttackForEnemy SpeedRate='2'/>");
    EXPECT_EQ(rammed, 1) << distance;
    EXPECT_FALSE(ram->DamageParam());
  }
}

TEST(LateFights, BorrsHammerHurtsWhoStaysInItsCircleUntilHeIsStunned) {
  constexpr const char* whirl = "<NcAttackForEnemy AttackIndex='4' SpeedRate='2.2'/>";
  for (auto [distance, isHurt] : {std::pair{2.2f, true}, {3.5f, true}, {5, true}, {6.2f, false}}) {
    MindField field;
    field.Do(*field.Put("StormGiant", {0, 0, distance}), whirl);
    EXPECT_EQ(field.HitsOnHero > 0, isHurt) << distance;
  }

  MindField field;
  auto borr = field.Put("StormGiant", {0, 0, 3.5f});
  // Give returns at once, where Do would wait for the end of the whirl, so the stun can fall right
  // after the first blow.
  MindField::Give(*borr, whirl);
  field.PlayUntil([&] { return field.HitsOnHero > 0; });
  borr->Stun(true);
  field.Play(1.2);  // longer than the pause between two of its blows
  EXPECT_EQ(field.HitsOnHero, 1);
}

TEST(LateFights, TheTinGunnersBarrelFollowsWhileItsBodyStands) {
  MindField field;
  auto gunner = field.Put("TinGunner", {0, 0, 5});
  gunner->SetTarget(field.Hero());
  const Vec3 facing = gunner->GetNode().Forward();
  auto barrel = gunner->GetNode().GetBelow<LookAtTargetForCharacter>();
  ASSERT_TRUE(barrel);

  field.Hero()->GetNode().SetPosition(gunner->Position() + Vec3(5, 0, 0));
  field.Play(0.3);
  // The hero now stands at a right angle to the gunner's first facing; x is the sine of the
  // barrel's turn, so 0.7 means about 44 degrees after 0.3 seconds.
  EXPECT_LT(barrel->GetDirection().x, 0.7f);  // who runs around it is faster
  field.Play(2);
  EXPECT_GT(barrel->GetDirection().x, 0.97f);

  std::optional<Vec3> shot;
  Subscription shots = gunner->MissileShooter()->OnCreate().Subscribe(
      [&](Handle<GoMissileBase> missile) { shot = missile->GetNode().Forward(); });
  field.Do(*gunner, "<NcAttackForEnemy/>");
  ASSERT_TRUE(shot);
  EXPECT_GT(shot->x, 0.95f);
  EXPECT_GT(glm::dot(gunner->GetNode().Forward(), facing), 0.99f);
}

TEST(LateFights, ASteamRollerNeedsRoomToTurn) {
  for (bool stepsAside : {false, true}) {
    MindField field;
    auto roller = field.Spawn("SteamRoller", field.Middle + Vec3(0, 0, 7));
    Vec3 before = roller->Position();
    float mostSideways = 0;
    for (int frame = 0; frame < 60 * 15; ++frame) {
      field.Step();
      const Vec3 step = roller->Position() - std::exchange(before, roller->Position());
      const Vec3 facing = roller->GetNode().Forward();
      // Size of the step's part across the facing. Facing (0, 0, 1), a step of (0.05, 0, 0.1)
      // slides 0.05, more than the 0.03 allowed. Knockbacks are left out, since then others move
      // it.
      if (!roller->IsKnockBack())
        mostSideways = std::max(mostSideways, std::abs(step.x * facing.z - step.z * facing.x));
      const Vec3 way = (field.Hero()->Position() - roller->Position()) * OnTheGround;
      // Within 2.2 units and about 37 degrees of the facing. The side step below is as long as
      // this distance, as way keeps its length.
      const bool isClose = glm::length(way) < 2.2f && glm::dot(Normalize(way), facing) > 0.8f;
      if (stepsAside && isClose) field.Hero()->GetNode().SetPosition(field.Hero()->Position() + Vec3(way.z, 0, -way.x));
    }
    EXPECT_LT(mostSideways, 0.03f);
    EXPECT_EQ(field.HitsOnHero >= 3, !stepsAside) << field.HitsOnHero;
  }
}

TEST(LateFights, AHitStopsTheThief) {
  MindField field;
  auto thief = field.Spawn("GoblinThief", field.Middle + Vec3(0, 0, 3));
  auto run = [&](float seconds) {
    // Adds up the path frame by frame, so running in a circle counts as much as running straight.
    float way = 0;
    Vec3 before = thief->Position();
    for (const double end = Time::Now() + seconds; Time::Now() < end; field.Step())
      way += DistanceXZ(thief->Position(), std::exchange(before, thief->Position()));
    return way;
  };
  field.PlayUntil([&] { return thief->IsStartAI(); });
  EXPECT_GT(run(3), 6);
  field.Hero()->LookAtDirect(thief->Position());
  // The shot starts at the thief's own place; the 0.2 seconds after it leave time for the hit
  // before the path is measured.
  field.Hero()->ShootMissile(New<DataMissileScript>("Enemy_Blast"), thief->Position(), nullptr);
  field.Play(0.2);
  EXPECT_LT(run(0.8f), 0.3f);
  EXPECT_GT(run(2), 3);
  EXPECT_EQ(field.HitsOnHero, 0);
}

TEST(LateFights, WhoFightsInsideTheFrostHaloStrikesMoreSlowly) {
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 2.2f});
  const int32_t speed = field.Hero()->Status()->AtkSpeed();
  EnemySpecialSkillHandler::Execute(DataEnemySpecialSkill::TryCreate("FrostHalo"), goblin);
  field.PlayUntil([&] { return field.Hero()->Status()->AtkSpeed() < speed; }, 8);
  EXPECT_GE(field.HitsOnHero, 1);
}

TEST(LateFights, TheWebsOfManySpidersLeaveAHeroTimeToReachThem) {
  // 120 seconds at 30 steps each: 3600 frames, of which the hero may be held in fewer than 1800.
  constexpr int32_t steps = 30, frames = 120 * steps;
  Field field{{.world = 2, .stage = 2, .sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = steps}};
  field.Hero()->Status()->Reinforce(3, 3);
  field.Hero()->Status()->SetNoDieMode();
  int32_t held = 0;
  for (int32_t frame = 0; frame < frames; ++frame) {
    field.Step();
    held += field.Hero()->TimeEffect()->IsSnare();
  }
  EXPECT_GT(held, 0);
  EXPECT_LT(held, frames / 2);
}
