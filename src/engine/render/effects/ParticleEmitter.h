#pragma once
#include <functional>
#include <vector>

#include "engine/core/Random.h"
#include "engine/render/effects/EffectArt.h"
#include "engine/render/effects/LifeCurve.h"
#include "engine/render/world/DrawList.h"

/// Where particles start and which way they go. Cone: forward from a disc, within an angle. Ball: outwards from its
/// centre. Circle: outwards over the ground. Box: upwards from anywhere in it.
ENUM(EmitterShape, Cone, Ball, Circle, Box)
/// Camera: upright to the viewer. Velocity: drawn out along its flight. Forward: a beam ahead of the emitter, twice as
/// long as its size along y. Ground: flat on it.
ENUM(ParticleFacing, Camera, Velocity, Forward, Ground)

struct ParticleSettings {
  float Duration = 1;  ///< Of one run, in seconds.
  bool Looping = true;
  float Delay = 0;
  float Rate = 10;   ///< Particles a second.
  LifeCurve Bursts;  ///< Seconds into the run and how many at once: "0:12 0.4:6".
  int32_t MaxCount = 200;

  ValueSpan Lifetime = 1, Speed = 2, Size = 0.3f;
  ValueSpan Angle, Spin;  ///< Degrees, and degrees a second.
  EmitterShape Shape = EmitterShape::Cone;
  Vec3 Extent{0.1f, 0.1f, 0.1f};  ///< Half the size of the shape.
  float Spread = 20;              ///< Of a Cone, in degrees to each side.
  float Gravity = 0, Drag = 0;    ///< Downwards, a second squared; the share of speed lost a second.

  LifeCurve SizeOverLife;
  LifeColors Colors;
  float SizeY = 1;  ///< Stretches all particles along y; may change in every frame.

  ParticleForm Form = ParticleForm::Dot;
  ParticleFacing Facing = ParticleFacing::Camera;
  bool Adds = false;        ///< Adds its light instead of covering.
  bool StaysBehind = true;  ///< What flies is left in the world when the emitter moves on.
};

/// Emits, moves and draws the particles of one effect. Goes on without a GPU, because hits may count for the game.
class ParticleEmitter {
public:
  /// Asked for each particle's way in a step; true ends the particle.
  using HitTest = std::function<bool(Vec3 from, Vec3 to)>;

  /// Starts a run. What flies already stays.
  void Play();
  /// Ends emitting; what flies lives out its time.
  void Stop() { _isEmitting = false; }
  void Clear();
  bool IsEmitting() const { return _isEmitting; }
  bool IsAlive() const { return _isEmitting || !_particles.empty(); }
  size_t Count() const { return _particles.size(); }

  /// `makesParticles` is false where nobody would see them: then only the time goes on.
  void Step(float seconds, const ParticleSettings& settings, const Mat4& place, bool makesParticles = true,
            const HitTest& hits = {});
  void Draw(const ParticleSettings& settings, const Mat4& place, int layer, DrawList& list) const;

private:
  struct Particle {
    Vec3 Position, Velocity;
    float Age, Life, Size, Angle, Spin;
  };
  void Emit(int count, const ParticleSettings& settings, const Mat4& place);

  std::vector<Particle> _particles;
  float _time = 0, _waiting = 0;  // into the run; share of the next particle
  uint32_t _clears = 0;
  bool _isEmitting = false, _makesParticles = true;
};
