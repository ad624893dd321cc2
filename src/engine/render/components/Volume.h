#pragma once
#include "engine/core/Asset.h"
#include "engine/render/gpu/Texture.h"
#include "engine/scene/Component.h"

/// Light that spreads from what is bright.
class GlowEffect : public Component {
public:
  int32_t Quality = 8;  ///< 1 to 8.
  float Intensity = 1.5f;
  float ThresholdLow = 0.4f, ThresholdHigh = 10;
  FIELDS(Quality, Intensity, ThresholdLow, ThresholdHigh)
};

/// Replaces all colours by those of a strip of squares; see PictureSettings.
class ColorLookup : public Component {
public:
  Asset<Texture> Strip;
  FIELDS(Strip)
};

/// Switches the picture effects beside it on the same node, each of which may be missing: `Get<GlowEffect>()`.
class Volume : public Component {
protected:
  void OnEnable() override;
  void OnDisable() override;
};
