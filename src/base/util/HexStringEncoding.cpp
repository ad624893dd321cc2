/*
 * Works on UTF-16 units in both directions, four digits for each, so a letter outside the basic
 * plane takes eight.
 */
#include "base/util/HexStringEncoding.h"

#include <charconv>

#include "engine/core/Utf16.h"

namespace {
uint8_t HexByte(std::string_view digits) {
  uint8_t byte = 0;
  // Parsing stops at the first sign that is no digit, so "4G" leaves the end unreached and throws.
  if (std::from_chars(digits.begin(), digits.end(), byte, 16).ptr != digits.end()) {
    throw std::invalid_argument(std::string(digits) + " is no hexadecimal number");
  }
  return byte;
}
}  // namespace

std::string HexStringEncoding::ToHexString(std::string_view str) {
  std::string digits;
  for (char16_t unit : Utf16::Units(str)) {
    // The shifts put the low byte first: U+AC00 becomes "00AC".
    for (int shift : {4, 0, 12, 8}) digits += "0123456789ABCDEF"[unit >> shift & 15];
  }
  return digits;
}

std::string HexStringEncoding::FromHexString(std::string_view hexString) {
  std::u16string units;
  for (; hexString.size() >= 4; hexString.remove_prefix(4)) {
    units += char16_t(HexByte(hexString.substr(0, 2)) | HexByte(hexString.substr(2, 2)) << 8);
  }
  if (hexString.size() >= 2) units += u'\uFFFD';  // half a letter
  return Utf16::FromUnits(units);
}
