/*
 * Narrows doubles to integers, and turns text into numbers and back regardless of locale. Rounding
 * and truncating both end in Saturate. The parsers strip their text with Bare, then ParseWhole
 * accepts it only if the reader gets to its last character.
 */
#include "engine/core/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {
template <class Integer>
Integer Saturate(double value) {
  // The upper end of 64 bits is no double; the next one above it is.
  constexpr double above = -2.0 * double(std::numeric_limits<Integer>::min() / 2);
  // This test and the range checks must precede the cast, which is undefined for NaN and values
  // out of range.
  if (std::isnan(value)) return 0;
  if (value >= above) return std::numeric_limits<Integer>::max();
  if (value <= -above) return std::numeric_limits<Integer>::min();
  return Integer(value);
}

/// Cuts blanks around and a leading plus, which the standard reader refuses.
std::string_view Bare(std::string_view text) {
  constexpr std::string_view blanks = " \t\n\v\f\r";
  // In a text of blanks only, this cut takes everything; the next search then gives npos, and npos
  // + 1 wraps to 0.
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  text.remove_suffix(text.size() - (text.find_last_not_of(blanks) + 1));
  // "+-5" keeps its plus so that the reader refuses it; without the plus it would pass as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return text;
}

template <class Number>
std::optional<Number> ParseWhole(std::string_view text) {
  Number value;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

template <class Number>
std::string Print(Number value) {
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}
}  // namespace

int32_t RoundEven(double value) { return Saturate<int32_t>(std::nearbyint(value)); }
int64_t RoundEven64(double value) { return Saturate<int64_t>(std::nearbyint(value)); }
int32_t ToInt32(double value) { return Saturate<int32_t>(value); }
int64_t ToInt64(double value) { return Saturate<int64_t>(value); }

bool AboutEqual(float a, float b) {
  float largest = std::max(std::abs(a), std::abs(b));
  // Near 1000 the tolerance is about 0.001; the tiny floor lets 0 equal 0 despite the strict
  // comparison.
  return std::abs(b - a) < std::max(1e-6f * largest, 8 * std::numeric_limits<float>::denorm_min());
}

std::optional<int32_t> ParseInt32(std::string_view text) { return ParseWhole<int32_t>(Bare(text)); }
std::optional<int64_t> ParseInt64(std::string_view text) { return ParseWhole<int64_t>(Bare(text)); }

std::optional<float> ParseFloat(std::string_view text) {
  text = Bare(text);
  // The standard reader knows words for infinity as well; here they are texts like any other.
  if (text.find_first_not_of("0123456789.,+-eE") != text.npos) return {};

  size_t comma = text.find(',');
  if (comma == text.npos) return ParseWhole<float>(text);
  // "1,234.5" goes on as "1234.5", while "1.5,0" is refused. Group sizes aren't checked: "1,5"
  // reads as 15.
  if (comma == 0 || text.find_last_of(',') > text.find_first_of(".eE")) return {};
  std::string plain(text);
  std::erase(plain, ',');
  return ParseWhole<float>(plain);
}

std::string PrintNumber(float value) { return Print(value); }
std::string PrintNumber(double value) { return Print(value); }
