/*
 * Trims a typed line and shifts wide signs to ASCII.
 */
#include "engine/core/TypedCode.h"

#include "engine/core/Utf16.h"

std::string TypedCode(std::string_view line) {
  constexpr char16_t firstWide = 0xFF01, lastWide = 0xFF5E, firstUsual = '!';
  std::u16string letters = Utf16::Units(Utf16::Trim(line));
  for (char16_t& letter : letters) {
    // Wide A is 0xFF21: 0xFF21 - 0xFF01 + 0x21 = 0x41.
    if (letter >= firstWide && letter <= lastWide) letter = char16_t(letter - firstWide + firstUsual);
  }
  return Utf16::FromUnits(letters);
}
