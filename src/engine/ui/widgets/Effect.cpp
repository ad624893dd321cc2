/*
 * Holds the settings of one effect and lends them by pointer to what inherits, together with the
 * node they belong to.
 */
#include "engine/ui/widgets/Effect.h"

void Effect::PlayShine(float seconds, float pause, float brightness) {
  StopShine();
  _effect.ShineLight = brightness;
  float round = seconds + pause;
  // With 1 second and a pause of 3, the band arrives at a quarter of the round and stays at 1,
  // unseen, for the rest.
  _playing = Tween(this, round, [=, this](float t) { SetShine(std::min(1.0f, t * round / seconds)); })
                 .Ease(Easing::Linear)
                 .Loop(-1)
                 .On(Clock::Real);
}

void Effect::StopShine() {
  if (_playing) _playing->Kill();
  SetShine(0);
}

void Effect::Affect(Inherited& inherited) const {
  inherited.Effect = &_effect;
  inherited.EffectPlace = &GetNode();
}

void Effect::VisitFields(FieldVisitor& visitor) {
  Element::VisitFields(visitor);
  visitor.Field("_grey", _effect.Grey);
  visitor.Field("_glow", _effect.Glow);
  visitor.Field("_glowAmount", _effect.GlowAmount);
  visitor.Field("_shine", _effect.Shine);
  visitor.Field("_shineLight", _effect.ShineLight);
}
