#pragma once
#include "engine/render/world/DrawList.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

ENUM(LightKind, Directional, Point)

/// Lights the layers of its mask. A directional one shines along its node's forward axis, a point light all around, up
/// to its range. The strongest directional light of a layer parts light and shade on its figures; the others only add.
class Light : public Component {
public:
  LightKind Kind = LightKind::Directional;
  ::Color Color;
  float Intensity = 1;
  float Range = 8;  ///< Of a point light.
  LayerMask Layers;
  bool CastsShadows = false;  ///< On the ground, from renderers that ask for it …
  LayerMask ShadowLayers{0};  ///< … and from everything on these layers.
  FIELDS(Kind, Color, Intensity, Range, Layers, CastsShadows, ShadowLayers)

  LightItem Item() const;

protected:
  void OnEnable() override;
  void OnDisable() override;
};
