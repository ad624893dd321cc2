#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/ui/Element.h"
#include "engine/ui/paint/Frame.h"

/// Changes how its node and all below it look: without colour, glowing, with a shine that runs over it.
class Effect : public Element {
public:
  void SetGrey(float amount) {
    _effect.Grey = amount;
    Redraw();
  }
  /// 0: as it is, 1: all in this colour.
  void SetGlow(Color color, float amount) {
    _effect.Glow = color;
    _effect.GlowAmount = amount;
    Redraw();
  }
  /// Where the bright band stands; none to be seen at 0 and 1.
  void SetShine(float place) {
    if (place != std::exchange(_effect.Shine, place)) Redraw();
  }
  /// Runs the band over it again and again, on the real clock.
  void PlayShine(float seconds, float pause, float brightness = 0.6f);
  void StopShine();

  void Affect(Inherited& inherited) const override;
  void VisitFields(FieldVisitor& visitor) override;

protected:
  void OnFieldsSet() override { Redraw(); }
  void OnResized() override { _effect.Area = GetBox().Area(); }
  void OnEnable() override { _effect.Area = GetBox().Area(); }

private:
  PaintEffect _effect;
  std::optional<Tween> _playing;
};
