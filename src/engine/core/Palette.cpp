#include "engine/core/Palette.h"

#include "engine/core/Macros.h"

#define PALETTE_ONE(color) \
  if (name == #color) return color;

std::optional<Color> Palette::Find(std::string_view name) {
  constexpr std::pair<std::string_view, Color> ownColors[] = {
      {"Short", Color::Hex(0xFF9C8A)},  // a price that can't be paid, on dark ground
      {"Alert", Color::Hex(0x9E2616)},  // a warning in words, on light ground
      {"Gain", Color::Hex(0x27701B)}};
  for (auto& [own, color] : ownColors) {
    if (name == own) return color;
  }
  EACH(PALETTE_ONE, White, Plum, Faint, Dusk, Night, Shade, Cream, Sand, Stone, Violet, Gold, Yes, No, Pay, Other,
       Unusable, Health, EnemyHealth, Mana)
  for (size_t i = 0; i < Grades.size(); ++i) {
    if (name == "Grade" + std::to_string(i + 1)) return Grades[i];
  }
  return {};
}

#undef PALETTE_ONE
