/*
 * Compares a name, case included, with the listed constants and then with Grade1 to Grade7; an
 * unknown name gives nothing.
 */
#include "engine/core/Palette.h"

#include "engine/core/Macros.h"

#define PALETTE_ONE(color) \
  if (name == #color) return color;

std::optional<Color> Palette::Find(std::string_view name) {
  // A new colour is found only once it stands in this list.
  EACH(PALETTE_ONE, White, Plum, Faint, Dusk, Night, Shade, Cream, Sand, Stone, Violet, Gold, Gain, Alert, Short, Yes,
       No, Pay, Other, Unusable, Health, EnemyHealth, Mana)
  for (size_t i = 0; i < Grades.size(); ++i) {
    if (name == "Grade" + std::to_string(i + 1)) return Grades[i];
  }
  return {};
}

#undef PALETTE_ONE
