#include "engine/core/Palette.h"

#include "engine/core/Macros.h"

#define PALETTE_ONE(color) \
  if (name == #color) return color;

std::optional<Color> Palette::Find(std::string_view name) {
  // Only content names these.
  constexpr Color Short = Color::Hex(0xFF9C8A);  // a price that can't be paid, on dark ground
  constexpr Color Alert = Color::Hex(0xB8321F);  // a warning in words, on light ground
  constexpr Color Gain = Color::Hex(0x27701B);
  EACH(PALETTE_ONE, White, Plum, Faint, Dusk, Night, Shade, Cream, Sand, Stone, Violet, Gold, Gain, Yes, No, Pay, Other,
       Unusable, Health, EnemyHealth, Mana, Short, Alert)
  for (size_t i = 0; i < Grades.size(); ++i) {
    if (name == "Grade" + std::to_string(i + 1)) return Grades[i];
  }
  return {};
}

#undef PALETTE_ONE
