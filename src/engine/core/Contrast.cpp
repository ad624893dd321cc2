/*
 * Measures contrast from the luminance of two colours, and blends words towards plum or white,
 * whichever stands out more from the ground, until they can be read.
 */
#include "engine/core/Contrast.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Palette.h"

namespace {
/// How light the eye takes a colour to be, 0 to 1.
float Luminance(Color color) {
  auto linear = [](float part) { return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f); };
  return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}
}  // namespace

float Contrast(Color one, Color other) {
  auto [low, high] = std::minmax(Luminance(one), Luminance(other));
  return (high + 0.05f) / (low + 0.05f);
}

Color LegibleOn(Color ground, Color words) {
  const Color ink = Contrast(ground, Palette::Plum) > Contrast(ground, Palette::White) ? Palette::Plum : Palette::White;
  Color shade = words;
  // Goes in steps of a twentieth and aims at 4.7, a little above `LeastContrast`; words that
  // already reach it stay unchanged.
  for (float part = 0; part < 1 && Contrast(shade, ground) < LeastContrast + 0.2f; part += 0.05f)
    shade = Lerp(words, ink.WithAlpha(words.A), part);
  return shade;
}
