/*
 * Checks particles, the curves and colours that steer them, trails and lines, all on the processor
 * without a display. Emitters are stepped by hand with fixed times, so the number of living
 * particles can be foretold exactly. Lines are judged by the indices they leave in a draw list.
 */
#include <gmock/gmock.h>

#include "engine/render/effects/LineShape.h"
#include "engine/render/effects/ParticleEmitter.h"

namespace {

struct EmitterTest : testing::Test {
  ParticleEmitter emitter;
  ParticleSettings settings{.Looping = false, .Rate = 0, .Lifetime = 10, .Speed = 0};

  // The counts are taken after each step, so they include what was born in it and leave out what
  // died.
  std::vector<size_t> Counts(int steps, float seconds) {
    std::vector<size_t> counts;
    while (steps--) {
      emitter.Step(seconds, settings, Mat4(1));
      counts.push_back(emitter.Count());
    }
    return counts;
  }
};

TEST_F(EmitterTest, BurstsComeOnceARunAndLoopsRepeatThem) {
  // Keys are time:value, here three particles at once and two more at 0.5. They live for 10
  // seconds, so none is lost during the test.
  settings.Bursts = *LifeCurve::Parse("0:3 0.5:2");
  emitter.Play();
  EXPECT_EQ(Counts(2, 0), (std::vector<size_t>{0, 0}));  // the game has just been paused
  EXPECT_EQ(Counts(5, 0.25f), (std::vector<size_t>{3, 5, 5, 5, 5}));
  EXPECT_FALSE(emitter.IsEmitting());

  emitter.Clear();
  settings.Looping = true;
  emitter.Play();
  // A run lasts 1 second: the fifth step is the first of the second run and brings the next three.
  EXPECT_EQ(Counts(8, 0.25f), (std::vector<size_t>{3, 5, 5, 5, 8, 10, 10, 10}));
  // From 2.0 to 4.1 the run that begins at 2 gives its 5, the one at 3 is skipped and the one at 4
  // gives its first 3: 10 + 5 + 3 = 18.
  EXPECT_EQ(Counts(1, 2.1f)[0], 18u);  // a slow frame skips the runs between its first and its last
}

TEST_F(EmitterTest, EmitsAtItsRateAndStopsWhileTheRestLivesOn) {
  // Ten a second in steps of 0.1 make one particle a step. With a life of 0.45 each is in five
  // counts and gone by the sixth.
  settings.Rate = 10;
  settings.Lifetime = 0.45f;
  settings.Looping = true;
  emitter.Play();
  EXPECT_EQ(Counts(3, 0.1f), (std::vector<size_t>{1, 2, 3}));
  emitter.Stop();
  EXPECT_EQ(Counts(5, 0.1f), (std::vector<size_t>{3, 3, 2, 1, 0}));
  EXPECT_FALSE(emitter.IsAlive());
}

TEST_F(EmitterTest, ParticlesEndWhereTheyHitInTheWorldWhereverTheyFly) {
  for (bool staysBehind : {true, false}) {
    settings.StaysBehind = staysBehind;
    settings.Bursts = *LifeCurve::Parse("0:4");
    settings.Speed = 10;
    settings.Spread = 0;
    emitter.Clear();
    emitter.Play();
    const Mat4 place = Transform({0, 0, 5}, AngleAxis(90, Up), Vec3(1));  // forward is +x
    int hits = 0;
    // Is true only for the step that crosses x = 1.5, and counts it. At speed 10 a step covers 1
    // unit, so three steps carry the particles past the wall. It must be asked in places of the
    // world, whichever space the particles are kept in.
    const auto wall = [&](Vec3 from, Vec3 to) { return from.x < 1.5f && to.x >= 1.5f && ++hits; };
    for (int i = 0; i < 3; ++i) emitter.Step(0.1f, settings, place, true, wall);
    EXPECT_EQ(hits, 4);
    EXPECT_EQ(emitter.Count(), 0u);
  }
}

TEST(LifeCurve, ReadsKeysAndRefusesOtherTexts) {
  const auto at = [](const char* text, float time) { return LifeCurve::Parse(text)->At(time); };
  // Keys without times are spread evenly, here at 0, 0.5 and 1.
  EXPECT_FLOAT_EQ(at("0 1 0", 0.25f), 0.5f);
  EXPECT_FLOAT_EQ(at("0.2:4 0.6:8", 0.1f), 4);
  // Three quarters of the way from 0.2 to 0.6, so 4 + 0.75 * 4 = 7. Before the first key its value
  // holds.
  EXPECT_FLOAT_EQ(at("0.2:4 0.6:8", 0.5f), 7);
  EXPECT_FLOAT_EQ(at("3", 0.9f), 3);
  EXPECT_FLOAT_EQ(at("", 0.9f), 1);
  for (const char* bad : {"x", "0:1 0:", "0.5:1 0.2:1", "1,2"}) EXPECT_FALSE(LifeCurve::Parse(bad)) << bad;
  EXPECT_EQ(LifeColors::Parse("#FF0000 #0000FF")->At(0.5f), (Color{0.5f, 0, 0.5f}));
  EXPECT_EQ(ValueSpan::Parse("1..3"), ValueSpan(1, 3));
  EXPECT_FALSE(ValueSpan::Parse("1..x"));
}

TEST(Trail, ForgetsOldPlacesAndStartsAnewAfterClearing) {
  TrailPoints trail;
  // The last point comes at 1.0 with a life of 0.35, so what came before 0.65 is gone and the
  // places 7 to 10 remain, newest first.
  for (int i = 0; i <= 10; ++i) trail.Add({float(i), 0, 0}, i * 0.1, 0.35f, 0.5f);
  EXPECT_THAT(trail.Points(), testing::ElementsAre(Vec3(10, 0, 0), Vec3(9, 0, 0), Vec3(8, 0, 0), Vec3(7, 0, 0)));

  trail.Clear();
  trail.Add({50, 0, 0}, 1.1, 0.35f, 0.5f);
  DrawList list;
  DrawLine(trail.Points(), {}, nullptr, 0, list);
  EXPECT_TRUE(list.Ribbons.empty());  // one point is no line, and no streak leads to the old place
}

TEST(Line, HasCornersOnlyWhereItTurnsOrChangesItsColour) {
  const auto pieces = [](std::vector<Vec3> points, const char* colors) {
    LineStyle style;
    style.Colors = *LifeColors::Parse(colors);
    DrawList list;
    DrawLine(points, style, nullptr, 0, list);
    // Each piece of the ribbon is a quad of two triangles, so six indices.
    return list.Ribbons.at(0).IndexCount / 6;
  };
  const std::vector<Vec3> straight = {{0, 0, 0}, {1, 0, 0}, {3, 0, 0}, {4, 0, 0}};
  EXPECT_EQ(pieces(straight, "#FFFFFF #FFFFFF00"), 1u);
  EXPECT_EQ(pieces(straight, "#FFFFFF #FF0000 #FFFFFF00"), 3u);
  EXPECT_EQ(pieces({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {2, 0, 1}}, "#FFFFFF"), 2u);
  std::vector<Vec3> bow;  // every single bend is small
  // 46 points, each turned by about 1.1 degrees from the last. Judging each bend by itself would
  // drop them all and leave a straight line, so the bends must add up.
  for (int i = 0; i <= 45; ++i) bow.push_back({std::sin(0.02f * float(i)), 0, std::cos(0.02f * float(i))});
  EXPECT_GT(pieces(bow, "#FFFFFF"), 20u);
}

}  // namespace
