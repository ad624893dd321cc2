#pragma once
#include "engine/core/Time.h"
#include "engine/render/effects/ParticleEmitter.h"
#include "engine/ui/Element.h"

/// A particle effect on the interface: over what stands before it, under what comes later. Like a `ParticleSystem` it
/// starts anew at each activation, but it goes on while the game stands still. Lengths are units; a Cone sprays
/// upwards, a Circle all round.
///
///   <ParticleImage looping="false" bursts="0:20" rate="0" shape="Circle" speed="300..600" gravity="900" form="Star"/>
class ParticleImage : public Element, public ParticleSettings {
public:
  ParticleImage();

  bool IsAlive() const { return _emitter.IsAlive(); }

  bool MakesNode() const override { return true; }
  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(Duration, Looping, Delay, Rate, Bursts, MaxCount, Lifetime, Speed, Size, Angle, Spin, Shape, Extent, Spread,
         Gravity, Drag, SizeOverLife, Colors, SizeY, Form, _clock)

protected:
  void OnEnable() override;
  void Update() override;

private:
  Clock _clock = Clock::Real;
  ParticleEmitter _emitter;
  DrawList _drawn;  // kept for its memory
};
