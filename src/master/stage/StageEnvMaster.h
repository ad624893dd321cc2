#pragma once
#include "framework/master/MasterBase.h"

/// The look of a stage: fog, light and an effect over all. An unreadable colour leaves what the scene has.
struct StageEnvMaster : MasterBase<std::string, StageEnvMaster> {
  /// By which stages name it.
  std::string Key;
  std::string EnvPrefab;                               ///< In "Effect/".
  std::string ColorStart, ColorEnd, DirectionalColor;  ///< Of the fog.
  /// Where the fog begins and is full, in units from the camera and in height, and how softly.
  float FogDistanceStart = 0, FogDistanceEnd = 0, FogDistanceFalloff = 0, FogHeightStart = 0;
  /// Where the fog begins and is full, in units from the camera and in height, and how softly.
  float FogHeightEnd = 0, FogHeightFalloff = 0;
  /// Of the light from all sides.
  std::string EnvLightColor;
  int32_t EnvLightPower = 0;  ///< Thousandths; 0 turns the stage's lights off, below 0 leaves them.
  FIELDS(Key, EnvPrefab, ColorStart, ColorEnd, DirectionalColor, FogDistanceStart, FogDistanceEnd, FogDistanceFalloff,
         FogHeightStart, FogHeightEnd, FogHeightFalloff, EnvLightColor, EnvLightPower)
};
