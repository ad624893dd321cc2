#pragma once
#include "engine/render/components/Renderer.h"
#include "engine/render/effects/EffectArt.h"
#include "engine/render/effects/LineShape.h"

/// The band that a moving node leaves behind. Each activation begins without one.
class TrailRenderer : public Renderer, public LineStyle {
public:
  float Lifetime = 0.3f;      ///< How long a place is remembered, in seconds.
  float MinDistance = 0.15f;  ///< Between two remembered places.
  LineForm Form = LineForm::Plain;
  int32_t Order = 0;
  FIELDS(StartWidth, EndWidth, Colors, TextureScale, TextureOffset, LiesFlat, Adds, Lifetime, MinDistance, Form, Order)

  void Clear() { _points.Clear(); }

  Bounds WorldBounds() const override;

protected:
  void OnEnable() override;
  void LateUpdate() override;
  void Collect(DrawList& list) override;

private:
  TrailPoints _points;
};
