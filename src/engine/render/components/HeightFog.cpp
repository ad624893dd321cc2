/*
 * Keeps the fog in RenderWorld's list while it is active, and turns its fields into settings for
 * the draw list.
 */
#include "engine/render/components/HeightFog.h"

#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Node.h"

void HeightFog::OnEnable() { RenderWorld::Add(*this); }
void HeightFog::OnDisable() { RenderWorld::Remove(*this); }

// Worked out anew for each camera in this fog, so a light that has turned counts at the next draw.
// Without a light the direction is straight down.
FogSettings HeightFog::Settings() const {
  return {.Enabled = true,
          .Start = Start,
          .End = End,
          .Directional = Directional,
          .DistanceStart = DistanceStart,
          .DistanceEnd = DistanceEnd,
          .DistanceFalloff = DistanceFalloff,
          .HeightStart = HeightStart,
          .HeightEnd = HeightEnd,
          .HeightFalloff = HeightFalloff,
          .LightDirection = MainLight ? MainLight->GetNode().Forward() : -Up};
}
