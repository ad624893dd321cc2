/*
 * Keeps the light in RenderWorld's list while it is active, and describes it for the draw list.
 */
#include "engine/render/components/Light.h"

#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Node.h"

void Light::OnEnable() { RenderWorld::Add(*this); }
void Light::OnDisable() { RenderWorld::Remove(*this); }

// Range becomes 0 for all kinds but Point, so a range set on a directional light has no effect.
LightItem Light::Item() const {
  return {.Direction = GetNode().Forward(),
          .Position = GetNode().Position(),
          .Range = Kind == LightKind::Point ? Range : 0,
          .Tint = Color,
          .Intensity = Intensity,
          .Layers = Layers.Bits,
          .ShadowLayers = ShadowLayers.Bits,
          .CastsShadows = CastsShadows};
}
