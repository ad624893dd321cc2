/*
 * Answers from a set of neighbouring signs, which the first call reads from the word list and
 * later calls share.
 */
#include "engine/ui/text/Words.h"

#include <cstdint>
#include <string>
#include <unordered_set>

#include "engine/data/Content.h"
#include "engine/ui/text/Utf8.h"

namespace {
using Pairs = std::unordered_set<uint64_t>;

// The order counts: the first sign fills the upper 32 bits.
uint64_t PairOf(char32_t before, char32_t after) { return uint64_t(before) << 32 | after; }

Pairs ReadPairs() {
  Pairs pairs;
  const std::string words = Content::Read("Text/words.txt").value_or("");
  char32_t before = ' ';
  for (size_t at = 0; at < words.size();) {
    char32_t after = NextCodePoint(words, at);
    // Spaces and line ends part the words, so no pair spans two of them.
    if (before > ' ' && after > ' ') pairs.insert(PairOf(before, after));
    before = after;
  }
  return pairs;
}
}  // namespace

bool AreInOneWord(char32_t before, char32_t after) {
  static const Pairs pairs = ReadPairs();
  return pairs.contains(PairOf(before, after));
}
