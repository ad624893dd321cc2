#pragma once
#include <optional>
#include <string>
#include <string_view>

/// A colour of four parts from 0 to 1. Parts above 1 glow.
struct Color {
  float R = 1, G = 1, B = 1, A = 1;

  /// Reads "#RRGGBB", "#RRGGBBAA" (upper or lower case) and the names of `Palette` and the common ones; nothing where
  /// the text is no colour.
  static std::optional<Color> Parse(std::string_view text);
  static constexpr Color Hex(unsigned rrggbb, float alpha = 1) {
    return {float(rrggbb >> 16 & 255) / 255, float(rrggbb >> 8 & 255) / 255, float(rrggbb & 255) / 255, alpha};
  }

  /// "#RRGGBBAA", in upper case.
  std::string ToText() const;

  Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
  Color operator*(Color o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
  bool operator==(const Color&) const = default;
};

Color Lerp(Color a, Color b, float t);
