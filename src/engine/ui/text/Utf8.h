#pragma once
#include <cstddef>
#include <string_view>

/// Reads the code point at `at` and moves behind it. Bytes that are no UTF-8 read as one replacement sign (U+FFFD)
/// each, so that a broken text still shows and its length in bytes stays known.
char32_t NextCodePoint(std::string_view text, size_t& at);
