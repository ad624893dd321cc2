#pragma once
#include "framework/master/MasterBase.h"

/// The look of a stage: fog, light and an effect over all. An unreadable colour leaves what the scene has.
struct StageEnvMaster : MasterBase<std::string, StageEnvMaster> {
  /// Environment key, named by `StageBattleMaster::EnvKey`; the ascension battle takes `AscendBattleStageEnv` instead
  std::string Key;
  /// Environment effect asset, loaded from "Effect/" followed by the name and placed under the scene's "Env" object;
  /// empty for none
  std::string EnvPrefab;
  std::string ColorStart;        ///< Fog start colour, HTML notation; empty or unparsable leaves the scene's value
  std::string ColorEnd;          ///< Fog end colour
  std::string DirectionalColor;  ///< Directional fog colour
  float FogDistanceStart = 0;
  float FogDistanceEnd = 0;
  float FogDistanceFalloff = 0;
  float FogHeightStart = 0;
  float FogHeightEnd = 0;
  float FogHeightFalloff = 0;
  std::string EnvLightColor;  ///< Colour of the stage lights, HTML notation
  /// Below 0: the stage lights stay as they are; 0: they are switched off; 1 or more: they take `EnvLightColor` and
  /// an intensity of `EnvLightPower` in thousandths
  int32_t EnvLightPower = 0;
  FIELDS(Key, EnvPrefab, ColorStart, ColorEnd, DirectionalColor, FogDistanceStart, FogDistanceEnd, FogDistanceFalloff,
         FogHeightStart, FogHeightEnd, FogHeightFalloff, EnvLightColor, EnvLightPower)
};
