#pragma once
#include "engine/render/components/Camera.h"
#include "engine/render/components/Light.h"

/// Fog over the world, thicker with the distance from the camera and thinner with height. The one switched on last
/// counts.
class HeightFog : public Component {
public:
  Color Start, End;               ///< Near and far.
  Color Directional{1, 1, 1, 0};  ///< Towards the main light; its alpha is the strength.
  float DistanceStart = 0, DistanceEnd = 100, DistanceFalloff = 1;
  float HeightStart = 0, HeightEnd = 100, HeightFalloff = 1;
  Maybe<Light> MainLight;
  Maybe<Camera> MainCamera;  ///< Null for all cameras that draw onto the screen.
  bool ManualPlace = false;  ///< The fog is everywhere in any case: neither place nor size of the node matter.
  FIELDS(Start, End, Directional, DistanceStart, DistanceEnd, DistanceFalloff, HeightStart, HeightEnd, HeightFalloff,
         MainLight, MainCamera, ManualPlace)

  FogSettings Settings() const;

protected:
  void OnEnable() override;
  void OnDisable() override;
};
