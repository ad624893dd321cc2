#pragma once
#include <string>
#include <string_view>

/// A text as the hexadecimal digits of its UTF-16 bytes, the lower byte first: "AB" is "41004200".
namespace HexStringEncoding {
std::string ToHexString(std::string_view str);
/// Throws `std::invalid_argument` for anything but digits.
std::string FromHexString(std::string_view hexString);
}  // namespace HexStringEncoding
