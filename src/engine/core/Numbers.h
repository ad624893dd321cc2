#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// How the game's numbers change their kind. Single-precision steps are computed by the caller, in single precision;
// widening the result for these functions is exact.

/// The nearest integer, halves to the even one: 2.5 gives 2, 3.5 gives 4. Beyond the integer's range its end, 0 for
/// "no number".
int32_t RoundEven(double value);
int64_t RoundEven64(double value);

/// The value without its fraction. Beyond the integer's range its end, 0 for "no number".
int32_t ToInt32(double value);
int64_t ToInt64(double value);

/// Whether two numbers differ by no more than single precision loses in a few steps.
bool AboutEqual(float a, float b);

// These read a whole text in the same way on every device: an optional sign, digits, blanks around. Nothing where the
// text is something else or the number doesn't fit.
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
/// Takes a decimal point, an exponent and commas between the digits before the point as well.
std::optional<float> ParseFloat(std::string_view text);
/// The shortest text that is read as this number again. For data: players are shown numbers by `Format`.
std::string PrintNumber(float value);
std::string PrintNumber(double value);
