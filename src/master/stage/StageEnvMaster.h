#pragma once
#include "framework/master/MasterBase.h"

/// The look of a stage: fog, light and an effect over all. An unreadable colour leaves what the scene has.
struct StageEnvMaster : MasterBase<std::string, StageEnvMaster> {
  std::string Key;
  std::string EnvPrefab;                               ///< In "Effect/".
  std::string ColorStart, ColorEnd, DirectionalColor;  ///< Of the fog.
  float FogDistanceStart = 0, FogDistanceEnd = 0, FogDistanceFalloff = 0, FogHeightStart = 0;
  float FogHeightEnd = 0, FogHeightFalloff = 0;
  std::string EnvLightColor;
  int32_t EnvLightPower = 0;  ///< Thousandths; 0 turns the stage's lights off, below 0 leaves them.
  FIELDS(Key, EnvPrefab, ColorStart, ColorEnd, DirectionalColor, FogDistanceStart, FogDistanceEnd, FogDistanceFalloff,
         FogHeightStart, FogHeightEnd, FogHeightFalloff, EnvLightColor, EnvLightPower)
};
