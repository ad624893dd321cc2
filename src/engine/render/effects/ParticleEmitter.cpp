/*
 * Launches, moves and draws the particles of one emitter. Step first moves what flies and asks for
 * hits, then goes on with the run's time and emits by rate and by bursts, so a new particle first
 * moves in the next step. With StaysBehind, particles are kept in world space from their launch;
 * otherwise they stay in the emitter's space, and `place` is applied for each hit test and
 * drawing. Changing that setting while particles fly would misread their positions.
 */
#include "engine/render/effects/ParticleEmitter.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Effects are for the eye: they draw from numbers of their own, so that a battle with a fixed seed runs the same
// without them.
Random& Dice() {
  static Random random(1);
  return random;
}

float Roll(float min = 0, float max = 1) { return Dice().Range(min, max); }
// Equal ends draw no number from the sequence.
float Roll(ValueSpan span) { return span.Min == span.Max ? span.Min : Roll(span.Min, span.Max); }

Vec3 AnyDirection() {
  // An even choice of height spreads directions evenly over a ball, and the radius follows from
  // it: at height 0.6 it is 0.8.
  const float up = Roll(-1, 1), around = Roll(0, glm::radians(360.f)), out = std::sqrt(1 - up * up);
  return {out * std::cos(around), up, out * std::sin(around)};
}

struct Launch {
  Vec3 Position, Direction;
};

Launch LaunchFrom(const ParticleSettings& settings) {
  const float around = Roll(0, glm::radians(360.f));
  const Vec2 circle(std::cos(around), std::sin(around));
  switch (settings.Shape) {
    case EmitterShape::Ball: {
      const Vec3 way = AnyDirection();
      // The distance is chosen evenly, so particles are denser near the centre.
      return {way * settings.Extent * Roll(), way};
    }
    case EmitterShape::Circle: return {Vec3(circle.x, 0, circle.y) * settings.Extent, {circle.x, 0, circle.y}};
    case EmitterShape::Box: return {Vec3(Roll(-1, 1), Roll(-1, 1), Roll(-1, 1)) * settings.Extent, Up};
    case EmitterShape::Cone: break;
  }
  // The root spreads starts evenly over the disc: a quarter of them fall within half the radius.
  // The tilt grows outwards, from straight ahead in the middle to Spread at the rim, and stays
  // below 90 degrees, where the tangent has no bound.
  const float out = std::sqrt(Roll()), tilt = std::tan(glm::radians(std::min(settings.Spread, 89.f))) * out;
  return {Vec3(circle * out, 0) * settings.Extent, Normalize(Vec3(circle * tilt, 1))};
}

// The 0 as fourth part leaves out the emitter's position but keeps its turn and scale.
Vec3 Direction(const Mat4& place, Vec3 way) { return Vec3(place * Vec4(way, 0)); }

}  // namespace

void ParticleEmitter::Play() {
  _time = 0;
  _waiting = 0;
  _isEmitting = true;
}

void ParticleEmitter::Clear() {
  _particles.clear();
  // Tells a Step that is under way to drop the particles it has taken out of the list.
  ++_clears;
}

void ParticleEmitter::Emit(int count, const ParticleSettings& settings, const Mat4& place) {
  if (!_makesParticles) return;
  // The count turns negative when there are more particles than MaxCount; the loop then does
  // nothing.
  count = std::min(count, settings.MaxCount - int(_particles.size()));
  for (int i = 0; i < count; ++i) {
    Launch launch = LaunchFrom(settings);
    launch.Direction *= Roll(settings.Speed);
    if (settings.StaysBehind) launch = {TransformPoint(place, launch.Position), Direction(place, launch.Direction)};
    // The shortest life of 0.01 keeps Draw from dividing by zero.
    _particles.push_back({launch.Position, launch.Direction, 0, std::max(Roll(settings.Lifetime), 0.01f),
                          Roll(settings.Size), Roll(settings.Angle), Roll(settings.Spin)});
  }
}

void ParticleEmitter::Step(float seconds, const ParticleSettings& settings, const Mat4& place, bool makesParticles,
                           const HitTest& hits) {
  _makesParticles = makesParticles;
  // The exponential makes the loss independent of how time is cut into steps: a Drag of 1 leaves
  // 37 % of the speed after a second.
  const float slower = std::exp(-settings.Drag * seconds);
  // Whoever hears of a hit may clear this emitter.
  const uint32_t clears = _clears;
  // The list is taken out, so that a Clear from within a hit test can't change it during the walk.
  std::vector<Particle> flying = std::exchange(_particles, {});
  std::erase_if(flying, [&](Particle& p) {
    if (clears != _clears) return true;
    p.Age += seconds;
    if (p.Age >= p.Life) return true;
    p.Velocity = (p.Velocity - Up * (settings.Gravity * seconds)) * slower;
    p.Angle += p.Spin * seconds;
    const Vec3 from = p.Position;
    p.Position += p.Velocity * seconds;
    if (!hits) return false;
    // The test gets world positions in both cases.
    return settings.StaysBehind ? hits(from, p.Position)
                                : hits(TransformPoint(place, from), TransformPoint(place, p.Position));
  });
  // After a Clear the old particles are dropped here instead of coming back.
  if (clears == _clears) _particles = std::move(flying);
  if (!_isEmitting) return;

  const float before = _time - settings.Delay;
  _time += seconds;
  float now = _time - settings.Delay;
  if (now <= 0) return;  // also while time stands still: the first burst would come in every frame
  // A burst at 0 belongs to the first step of a run, whose time before lies below it.
  const auto burst = [&](float from, float to) {
    // A burst counts after `from` and up to `to`, so that one on the border of two steps comes
    // once.
    for (Vec2 key : settings.Bursts.Keys)
      if ((key.x > from || (key.x == 0 && from <= 0)) && key.x <= to) Emit(int(key.y), settings, place);
  };
  const float length = std::max(settings.Duration, 0.01f);
  // The part of this step that lies within the run; a run that doesn't loop emits no longer than
  // that.
  const float shown = std::min(now, length) - std::max(before, 0.f);
  _waiting += settings.Rate * std::max(settings.Looping ? seconds : shown, 0.f);
  Emit(int(_waiting), settings, place);
  // Keeps the fraction for later steps: at a Rate of 10 and steps of 0.016 s, the seventh reaches
  // 1.12, emits one and keeps 0.12. What MaxCount refuses is not made up for.
  _waiting -= std::floor(_waiting);

  burst(before, std::min(now, length));
  if (now < length) return;
  if (!settings.Looping) return Stop();
  // Starts the next run with the time left over: from 0.9 to 1.2 in a run of 1, bursts up to 1
  // come first, then those from 0 to 0.2.
  now = std::fmod(now, length);
  _time = settings.Delay + now;
  if (now > 0) burst(0, now);  // else it is the next step's
}

void ParticleEmitter::Draw(const ParticleSettings& settings, const Mat4& place, int layer, DrawList& list) const {
  if (_particles.empty()) return;
  RibbonItem& item = list.BeginRibbon(&EffectArt::Particles(), settings.Adds ? Blend::Add : Blend::Alpha, layer);
  item.Center = Vec3(place[3]);
  const Rect frame = EffectArt::FrameOf(settings.Form);
  const float scale = glm::length(Vec3(place[1]));
  const Vec3 ahead = Normalize(Vec3(place[2]));
  // What lies on the ground and goes along with its emitter also turns with it.
  Vec3 heading = settings.StaysBehind ? Forward : Normalize(ahead * Vec3(1, 0, 1));
  // An emitter that points straight up or down has no heading over the ground.
  if (heading == Vec3(0)) heading = Forward;
  const Vec3 across(heading.z, 0, -heading.x);

  for (const Particle& p : _particles) {
    // Step removes particles at the end of their life, so the time stays below 1.
    const float time = p.Age / p.Life, half = p.Size * settings.SizeOverLife.At(time) * scale / 2;
    const uint32_t color = PackColor(settings.Colors.At(time));
    const Vec3 position = settings.StaysBehind ? p.Position : TransformPoint(place, p.Position);
    const float angle = glm::radians(p.Angle), c = std::cos(angle), s = std::sin(angle);

    RibbonVertex corners[4];
    for (int i = 0; i < 4; ++i) {
      // The corners go around from the lower left: (-1, -1), (1, -1), (1, 1), (-1, 1).
      const Vec2 unit(i == 1 || i == 2 ? 1 : -1, i >= 2 ? 1 : -1);
      RibbonVertex& corner = corners[i];
      corner = {.Position = position, .Uv = frame.Min + frame.Size * (unit * 0.5f + 0.5f), .Color = color};
      const Vec2 wide = unit * Vec2(half, half * settings.SizeY);
      const Vec2 turned(wide.x * c - wide.y * s, wide.x * s + wide.y * c);
      switch (settings.Facing) {
        case ParticleFacing::Camera: corner.Offset = turned; break;
        case ParticleFacing::Ground: corner.Position += across * turned.x + Up * 0.02f + heading * turned.y; break;
        case ParticleFacing::Velocity:
          // The velocity is in the emitter's space unless the particle stays behind, and must then
          // be turned into the world.
          corner.Along = Normalize(settings.StaysBehind ? p.Velocity : Direction(place, p.Velocity));
          corner.Offset = wide;
          break;
        case ParticleFacing::Forward:
          corner.Along = ahead;
          // The beam begins at the particle and reaches 2 * SizeY ahead, whatever the particle's
          // Size: 6 units for a SizeY of 3.
          corner.Offset = {wide.x, (unit.y + 1) * settings.SizeY};
          break;
      }
    }
    list.AddQuad(corners);
  }
}
