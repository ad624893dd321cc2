#pragma once
#include <optional>
#include <string>
#include <string_view>

/// Standard ciphers, digests and encodings. Bytes travel in strings, as texts do, so that neither is copied into the
/// other.
namespace Ciphers {
/// AES in CBC mode with PKCS#7 padding. The key has 16 bytes (AES-128; 24 and 32 work too), the start vector 16.
/// Other lengths throw `std::invalid_argument`.
std::string EncryptAes(std::string_view data, std::string_view key, std::string_view vector);
/// Nothing where the data was cut, altered or enciphered under another key, as far as its padding tells.
[[nodiscard]] std::optional<std::string> DecryptAes(std::string_view data, std::string_view key,
                                                    std::string_view vector);

std::string HmacSha256(std::string_view data, std::string_view key);
std::string Md5(std::string_view data);

/// Unpredictable bytes for start vectors, keys and identifiers.
std::string RandomBytes(size_t count);

/// With "=" at the end, as the standard has it.
std::string ToBase64(std::string_view bytes);
[[nodiscard]] std::optional<std::string> FromBase64(std::string_view text);

/// Two lower-case digits a byte.
std::string ToHex(std::string_view bytes);
}  // namespace Ciphers
