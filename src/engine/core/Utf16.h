#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Texts are UTF-8, but the game counts them in UTF-16 units: limits, positions and cuts. Most letters are one unit,
/// emoji are two. Bytes that are no UTF-8 count and read as one replacement sign (U+FFFD) for each broken sequence.
namespace Utf16 {
int32_t Length(std::string_view text);

/// The stretch of `length` units from `start`, or less where the text ends before. A letter of two units that the cut
/// would halve is left out. A start beyond the text throws `std::out_of_range`.
std::string Sub(std::string_view text, int32_t start, int32_t length = INT32_MAX);

/// Where `part` begins first, at or after `start`.
std::optional<int32_t> Find(std::string_view text, std::string_view part, int32_t start = 0);

/// The units themselves, for tests of letter ranges.
std::u16string Units(std::string_view text);
std::string FromUnits(std::u16string_view units);

/// The text without white space at both ends, as Unicode tells it: no-break and wide blanks count, U+200B doesn't.
std::string_view Trim(std::string_view text);

/// The text with a replacement sign for everything that is no UTF-8.
std::string Repair(std::string_view bytes);
}  // namespace Utf16
