/*
 * Turns colours into text and back, and blends them. Parse takes hex digits behind a '#', or else
 * a name, which it seeks first in the palette and then in the table here. What ToText writes,
 * Parse can read.
 */
#include "engine/core/Color.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include "engine/core/Palette.h"

namespace {
struct Named {
  std::string_view name;
  unsigned rgba;
};

/// Red is lightened: pure red can't be read on the dark grounds of cells and gauges.
constexpr Named names[] = {
    {"aqua", 0x00ffffff},   {"black", 0x000000ff},   {"blue", 0x0000ffff},     {"brown", 0xa52a2aff},
    {"clear", 0x00000000},  {"cyan", 0x00ffffff},    {"darkblue", 0x0000a0ff}, {"fuchsia", 0xff00ffff},
    {"gray", 0x808080ff},   {"green", 0x008000ff},   {"grey", 0x808080ff},     {"lightblue", 0xadd8e6ff},
    {"lime", 0x00ff00ff},   {"magenta", 0xff00ffff}, {"maroon", 0x800000ff},   {"navy", 0x000080ff},
    {"olive", 0x808000ff},  {"orange", 0xffa500ff},  {"purple", 0x800080ff},   {"red", 0xff5c45ff},
    {"silver", 0xc0c0c0ff}, {"teal", 0x008080ff},    {"white", 0xffffffff},    {"yellow", 0xffff00ff},
};

// The upper 24 bits are the colour and the lowest 8 its alpha: 0xff5c45ff splits into 0xff5c45 and
// 255 / 255 = 1.
Color FromRgba(unsigned rgba) { return Color::Hex(rgba >> 8, float(rgba & 255) / 255); }
}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.starts_with('#')) {
    if (auto color = Palette::Find(text)) return color;
    for (auto& [name, rgba] : names) {
      // Setting bit 32 makes ASCII capitals small, so "Red" matches. Only the text is changed, so
      // the table's names must be in small letters.
      if (std::ranges::equal(text, name, {}, [](unsigned char c) { return c | 32; })) return FromRgba(rgba);
    }
    return {};
  }
  text.remove_prefix(1);
  unsigned value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  // The number must reach to the end of the text: "#12xy" stops after two digits and is refused.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  if (text.size() == 6) return Hex(value);
  if (text.size() == 8) return FromRgba(value);
  return {};
}

std::string Color::ToText() const {
  std::string text = "#";
  for (float part : {R, G, B, A}) {
    // Clamped, or the digits could lie outside the string below. 0.5 gives 127.5, rounded to 128,
    // which is "80".
    int value = int(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
    for (int digit : {value >> 4, value & 15}) text += "0123456789ABCDEF"[digit];
  }
  return text;
}

Color Lerp(Color a, Color b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}
