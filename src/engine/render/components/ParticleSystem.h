#pragma once
#include "engine/render/components/Renderer.h"
#include "engine/render/effects/ParticleEmitter.h"
#include "engine/scene/LayerMask.h"

/// A component that derives from this as well hears of particles that hit a collider on its own node.
struct ParticleHitListener {
  virtual ~ParticleHitListener() = default;
  virtual void OnParticleHit(Node& effect) = 0;  ///< `effect` carries the particle system.
};

/// An effect of many small pictures. Starts anew at each activation of its node; what it drew before has gone.
///
///   <ParticleSystem looping="false" bursts="0:12" rate="0" speed="2..4" lifetime="0.3..0.6" form="Star" gravity="6"/>
class ParticleSystem : public Renderer, public ParticleSettings {
public:
  bool PlaysAtOnce = true;
  /// Particles that meet a collider of these layers end there and are reported; see ParticleHitListener.
  LayerMask HitLayers{0};
  int32_t Order = 0;  ///< Higher ones are drawn over others, whatever their distance.
  FIELDS(Duration, Looping, Delay, Rate, Bursts, MaxCount, Lifetime, Speed, Size, Angle, Spin, Shape, Extent, Spread,
         Gravity, Drag, SizeOverLife, Colors, SizeY, Form, Facing, Adds, StaysBehind, PlaysAtOnce, HitLayers, Order)

  void Play() { _emitter.Play(); }
  /// Ends emitting; what flies lives out its time.
  void Stop() { _emitter.Stop(); }
  bool IsPlaying() const { return _emitter.IsEmitting(); }
  bool IsAlive() const { return _emitter.IsAlive(); }

  Bounds WorldBounds() const override;

protected:
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void Collect(DrawList& list) override;

private:
  bool Hits(Vec3 from, Vec3 to);

  ParticleEmitter _emitter;
};
