#pragma once
#include <vector>

#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/world/ImagePass.h"

/// What happens to the world's finished picture on its way to the screen. Each costs time on every pixel, so that a
/// picture without any is drawn straight onto the screen.
struct PictureSettings {
  float Scale = 1;      ///< Share of the screen's pixels that the world is drawn with, along each side.
  bool Smooth = false;  ///< Softens the steps at edges.

  bool Glow = false;
  int GlowQuality = 8;                                        ///< 1 to 8: how far and how finely the light spreads.
  float GlowIntensity = 1.5f, GlowLow = 0.4f, GlowHigh = 10;  ///< What is brighter than Low glows, at most by High.

  /// Colours to replace others with: a strip of squares (256 × 16 or 1024 × 32), red to the right, green upwards, blue
  /// from square to square.
  const Texture* Lookup = nullptr;
  std::vector<const Material*> Passes;  ///< Bitmap materials, one after the other.

  bool IsPlain() const { return Scale == 1 && !Smooth && !Glow && !Lookup && Passes.empty(); }
};

class PictureEffects {
public:
  /// Where to draw the world; null is the screen itself.
  const RenderTarget* Begin(const PictureSettings& settings);
  /// Brings the picture to the screen.
  void End(const PictureSettings& settings, ImagePass& images);

private:
  void SpreadGlow(const PictureSettings& settings, ImagePass& images);
  const Shader& FinalShader(const PictureSettings& settings);

  RenderTarget _world, _sampled, _spare, _glow, _glowSpare;
  Shader _final[8], _bright, _spread;
};
