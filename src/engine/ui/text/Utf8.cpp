/*
 * Decodes one sign; `at` must be inside the text. It moves past the following bytes only once all
 * have proved valid, so a fault costs a single byte.
 */
#include "engine/ui/text/Utf8.h"

char32_t NextCodePoint(std::string_view text, size_t& at) {
  unsigned char first = (unsigned char)text[at++];
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4 || at + size_t(more) > text.size()) return 0xFFFD;

  char32_t value = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    unsigned char next = (unsigned char)text[at + size_t(i)];
    if ((next & 0xC0) != 0x80) return 0xFFFD;
    value = value << 6 | (next & 0x3F);
  }
  // Longer forms than needed are refused: E0 80 80 gives 0, below 0x800.
  static constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
  if (value < least[more] || value > 0x10FFFF || (value >= 0xD800 && value < 0xE000)) return 0xFFFD;
  at += size_t(more);
  return value;
}
