#pragma once
#include <string>
#include <string_view>

/// A code or an address as its player means it: without the blanks that phones add behind a word, and with the usual
/// letters and digits where an East Asian keyboard has written wide ones.
std::string TypedCode(std::string_view line);
