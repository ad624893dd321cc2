#pragma once
#include <string>
#include <string_view>

// How people read the numbers of a text that holds them as plain digits.

/// "x1234567" becomes "x1,234,567". Years stay; so do codes ("A12345"), what follows a decimal point, and the tags of a
/// rich text.
std::string WithThousandsApart(std::string_view text);

/// "+15139588" becomes "+15.1M": for what is read in passing, where three digits tell enough. Numbers of up to four
/// digits stay.
std::string WithNumbersShort(std::string_view text);
