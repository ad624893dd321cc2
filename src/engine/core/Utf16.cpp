/*
 * Counts, cuts and searches UTF-8 text by UTF-16 units, mostly without converting it. The walks
 * over UTF-8 go through First, which decodes one letter and tells how many bytes it took. That is
 * at least one, so the loops end on broken input too. PositionOf turns a unit index into a byte
 * index for Sub and Find; Length turns bytes back into units.
 */
#include "engine/core/Utf16.h"

#include <algorithm>
#include <stdexcept>

namespace {
constexpr char32_t Replacement = 0xFFFD;

struct Letter {
  char32_t Code;
  int Bytes;
  // Tells a broken sequence from a real U+FFFD in the text, which has the same code but is valid.
  bool Valid = true;

  int Units() const { return Code > 0xFFFF ? 2 : 1; }
};

/// The letter at the start of a text that isn't empty. Of a broken one it takes the bytes that could have begun a
/// letter.
Letter First(std::string_view text) {
  // Behind the end it reads 0, which is no continuation byte, so a letter cut off by the end fails
  // the range test below.
  auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
  uint8_t lead = byte(0);
  if (lead < 0x80) return {lead, 1};

  int bytes = lead >= 0xC2 && lead < 0xE0 ? 2 : lead >= 0xE0 && lead < 0xF0 ? 3 : lead >= 0xF0 && lead < 0xF5 ? 4 : 0;
  if (bytes == 0) return {Replacement, 1, false};

  // The second byte rules out needlessly long forms, halves of pairs and codes beyond Unicode.
  uint8_t low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
  uint8_t high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
  // Keeps the lead's own bits of the code: the mask is 0x1F for two bytes, 0x0F for three, 0x07
  // for four.
  char32_t code = lead & (0x7F >> bytes);
  for (int i = 1; i < bytes; ++i) {
    // The byte that doesn't fit isn't taken, so it is read afresh: E2 82 41 gives one replacement
    // of two bytes, then "A".
    if (byte(i) < low || byte(i) > high) return {Replacement, i, false};
    code = code << 6 | (byte(i) & 0x3F);
    low = 0x80, high = 0xBF;
  }
  return {code, bytes};
}

void Append(std::string& text, char32_t code) {
  if (code < 0x80) {
    text += char(code);
  } else if (code < 0x800) {
    text += {char(0xC0 | code >> 6), char(0x80 | (code & 0x3F))};
  } else if (code < 0x10000) {
    text += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 0x3F)), char(0x80 | (code & 0x3F))};
  } else {
    text += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 0x3F)), char(0x80 | (code >> 6 & 0x3F)),
             char(0x80 | (code & 0x3F))};
  }
}

/// Goes forward by `units`; stops before a letter that would go beyond, and at the end. Returns the units left over.
int32_t Skip(std::string_view text, size_t& position, int32_t units) {
  while (units > 0 && position < text.size()) {
    Letter letter = First(text.substr(position));
    if (letter.Units() > units) break;
    position += letter.Bytes;
    units -= letter.Units();
  }
  return units;
}

/// The byte where unit `start` begins; of a letter's second unit, the byte behind the letter.
size_t PositionOf(std::string_view text, int32_t start) {
  size_t position = 0;
  int32_t left = start < 0 ? 1 : Skip(text, position, start);
  // Units left at the end mean a start beyond the text. Before the end just one can be left, when
  // the start falls inside a pair. A start equal to the length leaves none and passes.
  if (left > 0 && (start < 0 || position == text.size())) throw std::out_of_range("text position out of range");
  if (left > 0) position += First(text.substr(position)).Bytes;
  return position;
}

bool IsBlank(char32_t code) {
  return (code >= 9 && code <= 13) || code == ' ' || code == 0x85 || code == 0xA0 || code == 0x1680 ||
         (code >= 0x2000 && code <= 0x200A) || code == 0x2028 || code == 0x2029 || code == 0x202F || code == 0x205F ||
         code == 0x3000;
}
}  // namespace

int32_t Utf16::Length(std::string_view text) {
  int32_t length = 0;
  for (size_t i = 0; i < text.size();) {
    Letter letter = First(text.substr(i));
    length += letter.Units();
    i += letter.Bytes;
  }
  return length;
}

std::string Utf16::Sub(std::string_view text, int32_t start, int32_t length) {
  size_t from = PositionOf(text, start), to = from;
  // If the start fell inside a pair, `from` is already one unit further, and that unit counts
  // against the length: an emoji followed by "ab", cut from 1 with length 2, gives "a".
  bool halved = Length(text.substr(0, from)) > start;
  Skip(text, to, halved ? length - 1 : length);
  return std::string(text.substr(from, to - from));
}

std::optional<int32_t> Utf16::Find(std::string_view text, std::string_view part, int32_t start) {
  // Bytes can be compared directly, since in valid UTF-8 no letter begins inside another.
  size_t from = PositionOf(text, start), found = text.find(part, from);
  if (found == text.npos) return {};
  return Length(text.substr(0, found));
}

std::u16string Utf16::Units(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (size_t i = 0; i < text.size();) {
    Letter letter = First(text.substr(i));
    if (letter.Units() == 1) {
      units += char16_t(letter.Code);
    } else {
      // U+1F600 less 0x10000 is 0xF600: its upper bits, 0x3D, give 0xD83D, and its lower ten,
      // 0x200, give 0xDE00.
      units += char16_t(0xD800 + ((letter.Code - 0x10000) >> 10));
      units += char16_t(0xDC00 + (letter.Code & 0x3FF));
    }
    i += letter.Bytes;
  }
  return units;
}

std::string Utf16::FromUnits(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t code = units[i];
    bool isPair = code >= 0xD800 && code < 0xDC00 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
    if (isPair) {
      // Takes the second half along, so that the loop doesn't meet it again as a lone one.
      code = 0x10000 + ((code & 0x3FF) << 10) + (units[++i] & 0x3FF);
    } else if (code >= 0xD800 && code < 0xE000) {
      // A lone half has no form in UTF-8.
      code = Replacement;
    }
    Append(text, code);
  }
  return text;
}

std::string_view Utf16::Trim(std::string_view text) {
  size_t from = 0;
  while (from < text.size()) {
    Letter letter = First(text.substr(from));
    if (!IsBlank(letter.Code)) break;
    from += letter.Bytes;
  }
  // Moves only behind letters that aren't blank, so blanks inside stay and those at the end fall
  // off. The result is a view into the argument and must not outlive it.
  size_t to = from;
  for (size_t i = from; i < text.size();) {
    Letter letter = First(text.substr(i));
    i += letter.Bytes;
    if (!IsBlank(letter.Code)) to = i;
  }
  return text.substr(from, to - from);
}

std::string Utf16::Repair(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size());
  for (size_t i = 0; i < bytes.size();) {
    Letter letter = First(bytes.substr(i));
    if (letter.Valid) {
      text += bytes.substr(i, letter.Bytes);
    } else {
      Append(text, Replacement);
    }
    i += letter.Bytes;
  }
  return text;
}
