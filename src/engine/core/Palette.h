#pragma once
#include <algorithm>
#include <array>

#include "engine/core/Color.h"

/// The colours of the interface. Prefabs, tables and rich text know them by the same names: `color="Cream"`,
/// `<color=Gold>`, `Grade3`.
namespace Palette {
inline constexpr Color White = Color::Hex(0xFFFFFF);
inline constexpr Color Plum = Color::Hex(0x2B1B33);    ///< Outlines, and text on light ground.
inline constexpr Color Faint = Color::Hex(0x6E5661);   ///< Text that matters less.
inline constexpr Color Dusk = Color::Hex(0x4A3552);    ///< Empty gauges and other hollows.
inline constexpr Color Night = Color::Hex(0x3A2550);   ///< What covers the whole screen.
inline constexpr Color Shade = Color::Hex(0x1C1224);   ///< Dims what lies behind a window.
inline constexpr Color Cream = Color::Hex(0xFFF3DA);   ///< Panels.
inline constexpr Color Sand = Color::Hex(0xF3E2BD);    ///< Rows.
inline constexpr Color Stone = Color::Hex(0xD9C7A6);   ///< Closed tabs.
inline constexpr Color Violet = Color::Hex(0x5B3A8C);  ///< Window heads, the main menu, icons on cream.
inline constexpr Color Gold = Color::Hex(0xF6AE2D);    ///< Progress, and whatever is precious.
inline constexpr Color Gain = Color::Hex(0x27701B);    ///< A better value, on light ground.
inline constexpr Color Alert = Color::Hex(0x9E2616);   ///< A warning in words, on light ground.
inline constexpr Color Short = Color::Hex(0xFF9C8A);   ///< A price that can't be paid, on dark ground.

// Buttons.
inline constexpr Color Yes = Color::Hex(0x5FBF45), No = Color::Hex(0xE2543F), Pay = Gold, Other = Color::Hex(0x3E9BDC),
                       Unusable = Color::Hex(0xA9A0A8);
// Gauges.
inline constexpr Color Health = Color::Hex(0x7ED957), EnemyHealth = Color::Hex(0xF0603F), Mana = Color::Hex(0x5BD3E6);

inline constexpr std::array Grades{Color::Hex(0xB9B2A6), Color::Hex(0x69B84E), Color::Hex(0x3E8FDE),
                                   Color::Hex(0x9A5CDB), Color::Hex(0xF2A11E), Color::Hex(0xDE4638),
                                   Color::Hex(0x1B7F7B)};
/// From 1, common, to 7; others count as the nearest.
constexpr Color Grade(int grade) { return Grades[size_t(std::clamp(grade, 1, int(Grades.size())) - 1)]; }

/// By its exact name.
std::optional<Color> Find(std::string_view name);
}  // namespace Palette
