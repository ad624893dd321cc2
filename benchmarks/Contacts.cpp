/*
 * Measures a step of the contact world under the load of a full battle. The scene fills the world
 * with walls, figures with bodies and missiles without; each step then steers the figures, moves
 * the missiles by hand, lets the world move the bodies and counts the contacts it reports. The
 * order matters: velocities and places must be set before MoveBodies and Report.
 */
#include <cstdio>
#include <random>
#include <stdexcept>

#include "Timing.h"
#include "engine/physics/ContactWorld.h"

// Each time, whatever a step of a full battle asks for: 200 figures run into each other and into the walls of a field
// of 30 × 30, missiles cross them and are armed anew six times a second, and every enter, stay and exit is told to both
// sides.

namespace {
constexpr float half = 15, step = 1 / 60.0f;
constexpr int figureLayer = 8, missileLayer = 9, wallLayer = 10;

class ContactScene {
public:
  explicit ContactScene(int missiles) {
    _world.SetMeeting(missileLayer, missileLayer, false);
    for (float side : {-1.0f, 1.0f}) {
      _world.Add(Shape::Box({side * (half + 1), 1, 0}, {1, 1, half + 2}), wallLayer, false);
      _world.Add(Shape::Box({0, 1, side * (half + 1)}, {half + 2, 1, 1}), wallLayer, false);
    }
    for (Figure& figure : _figures) {
      _world.Add(Shape::Capsule(Place(0.9f), 0.4f, {0, 0.5f, 0}), figureLayer, false, _world.AddBody(figure.Body));
    }
    for (int i = 0; i < missiles; ++i) {
      _missiles.push_back({_world.Add(Shape::Sphere(Place(0.9f), 0.3f), missileLayer, true), Way() * 8.0f});
    }
  }

  void Step() {
    ++_steps;
    for (size_t i = 0; i < _figures.size(); ++i) {
      // The index staggers the turns: in step 1 figures 59, 119 and 179 get a new way, not all 200
      // at once.
      if ((_steps + i) % 60 == 0) _figures[i].Velocity = Way() * 3.0f;
      // Written again in each step, so that a figure keeps pushing whatever the last step left in
      // its body.
      _figures[i].Body.Velocity = _figures[i].Velocity;
    }
    for (size_t i = 0; i < _missiles.size(); ++i) {
      Missile& missile = _missiles[i];
      Vec3 place = _world.ShapeOf(missile.Id).Center + missile.Velocity * step;
      // A missile that leaves comes in again on the other side: one at x = 15.1 is put at -15.
      if (std::abs(place.x) > half) place.x = -std::copysign(half, place.x);
      if (std::abs(place.z) > half) place.z = -std::copysign(half, place.z);
      _world.Move(missile.Id, place);
      if ((_steps + i) % 10 != 0) continue;
      _world.SetEnabled(missile.Id, false);
      _world.SetEnabled(missile.Id, true);
    }
    _world.MoveBodies(step);
    _world.Report([this](const Contact&) { ++_heard; });
  }

  int64_t Heard() const { return _heard; }

private:
  struct Figure {
    ContactBody Body;
    Vec3 Velocity{0};
  };
  struct Missile {
    ColliderId Id;
    Vec3 Velocity;
  };

  float Random(float most) { return std::uniform_real_distribution<float>(-most, most)(_random); }
  Vec3 Place(float height) { return {Random(half - 1), height, Random(half - 1)}; }
  Vec3 Way() { return Rotate(AngleAxis(Random(180), Up), Forward); }

  ContactWorld _world;
  // Step steers the bodies by writing to these same objects, so the vector gets its size at once
  // and doesn't grow.
  std::vector<Figure> _figures{200};
  std::vector<Missile> _missiles;
  // Keeps its default seed, so each run plays the same scene.
  std::minstd_rand _random;
  int64_t _heard = 0;
  size_t _steps = 0;
};
}  // namespace

void BenchContacts(int missiles) {
  ContactScene scene(missiles);
  // Figures stand still until their first turn; after 60 steps each has had one.
  for (int i = 0; i < 60; ++i) scene.Step();
  constexpr int steps = 2000;
  const double time = MillisecondsOf([&] {
    for (int i = 0; i < steps; ++i) scene.Step();
  });
  if (scene.Heard() == 0) throw std::logic_error("nothing has met");
  std::printf("ms a step: %.3f\n", time / steps);
}
