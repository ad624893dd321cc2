/*
 * Fills numbered places such as {0:N2} in a text with arguments, and writes numbers with the signs
 * set for thousands and decimals. `Format` finds the places and hands each form to its argument.
 * Numbers become a `Decimal`, their form becomes a `Form`, and `Append` rounds the one to fit the
 * other and writes it. Rounding thus works on decimal digits, not on the binary value. A malformed
 * place or number form ends in a `FormatError`.
 */
#include "engine/core/Format.h"

#include <langinfo.h>
#include <locale.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/DateTime.h"

namespace {
// Shared by all calls and read without a lock, so it is to be set before other threads format.
NumberSigns signs;

/// A number as its digits: 0.`Digits` × 10^`Point`.
struct Decimal {
  // 12.3 is "123" with `Point` 2, and 0.05 is "5" with `Point` -1. Zero has no digits at all,
  // which is how `Append` recognizes it.
  std::string Digits;
  int Point = 0;
  bool Negative = false;

  static Decimal Of(int64_t value) {
    // Negated as unsigned, because the lowest int64_t has no positive counterpart.
    uint64_t size = value < 0 ? -uint64_t(value) : uint64_t(value);
    std::string digits = size ? std::to_string(size) : "";
    int point = int(digits.size());
    return {std::move(digits), point, value < 0};
  }

  /// Single precision holds 7 digits, double 15: more would show how the number is stored (12.300000190734863).
  static Decimal Of(double value, int digits) {
    char buffer[32];
    auto end =
        std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::scientific, digits - 1);
    std::string_view text(buffer, end.ptr - buffer);
    size_t exponentAt = text.find('e');
    int exponent = 0;
    // The plus sign of the exponent is stepped over, since `from_chars` reads only a minus. 12.3
    // arrives as "1.23…e+01", so the exponent 1 gives `Point` 2.
    std::from_chars(text.data() + exponentAt + (text[exponentAt + 1] == '+' ? 2 : 1), end.ptr, exponent);

    Decimal result{std::string(1, text[0]), exponent + 1, value < 0};
    if (exponentAt > 2) result.Digits += text.substr(2, exponentAt - 2);
    result.DropZeros();
    return result;
  }

  void DropZeros() {
    while (Digits.ends_with('0')) Digits.pop_back();
    if (Digits.empty()) Point = 0;
  }

  /// Keeps `fraction` digits after the point; halves go away from zero.
  void Round(int fraction) {
    // The number of digits that stay. Below zero, even the first digit lies too far right to round
    // up, so the result is zero.
    int kept = Point + fraction;
    if (kept >= int(Digits.size())) return;
    if (kept < 0) {
      Digits.clear();
      Point = 0;
      return;
    }
    // Rounding up carries through nines: 9.96 to one place is "996" with `Point` 1, keeps "99",
    // loses both nines and becomes "1" with `Point` 2, which is 10.
    bool isUp = Digits[kept] >= '5';
    Digits.resize(kept);
    if (isUp) {
      while (Digits.ends_with('9')) Digits.pop_back();
      if (Digits.empty()) {
        Digits = "1";
        ++Point;
      } else {
        ++Digits.back();
      }
    }
    DropZeros();
  }
};

/// Seven digits at most. A product such as 84 × 0.1 lies a step beside the number that is meant (8.400001): where six
/// digits come that close, they are enough.
int DigitsOf(float value) {
  char buffer[32];
  auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific, 5);
  float shorter = 0;
  std::from_chars(buffer, end.ptr, shorter);
  // For 8.400001 six digits give 8.4, about 9.5e-7 away; the limit is about 2.0e-6, so six are
  // enough.
  return std::abs(value - shorter) <= 2.4e-7f * std::abs(value) ? 6 : 7;
}

/// How many digits to print.
struct Form {
  // The least digits before the point; `Fraction` and `MostFraction` are the least and the most
  // after it.
  int Integer = 1;
  int Fraction = 0, MostFraction = 0;
  bool IsGrouped = false;
};

[[noreturn]] void Fail(std::string_view why, std::string_view format) {
  throw FormatError(std::string(why).append(" in the text \"").append(format).append("\""));
}

/// Reads "N0", "D2", "F1" or digits as drawn: "00", "0.#", "#,##0.00".
Form FormOf(std::string_view format) {
  // Small letters count as well. The form must not be empty; the callers handle that case first.
  char letter = char(format[0] & ~32);
  if (letter == 'N' || letter == 'D' || letter == 'F') {
    // Used where no number follows: "N" and "F" then show two digits after the point.
    int digits = letter == 'D' ? 1 : 2;
    if (format.size() > 1) {
      auto [end, error] = std::from_chars(format.data() + 1, format.data() + format.size(), digits);
      if (error != std::errc() || end != format.data() + format.size() || digits < 0 || digits > 99) {
        Fail("unknown form", format);
      }
    }
    return letter == 'D' ? Form{std::max(digits, 1)} : Form{1, digits, digits, letter == 'N'};
  }

  // Starts from no digits, unlike the default of one, as the drawn ones are counted.
  Form form{0};
  bool isFraction = false;
  for (char c : format) {
    if (c == '.' && !isFraction) {
      isFraction = true;
    } else if (c == ',' && !isFraction) {
      form.IsGrouped = true;
    } else if (c != '0' && c != '#') {
      Fail("unknown form", format);
    } else if (isFraction) {
      ++form.MostFraction;
      // The last 0 sets the least: "0.0#" shows one or two digits.
      if (c == '0') form.Fraction = form.MostFraction;
    } else if (c == '0' || form.Integer > 0) {
      ++form.Integer;
    }
  }
  return form;
}

void Append(std::string& text, Decimal number, const Form& form) {
  number.Round(form.MostFraction);
  // Places outside the stored digits read as 0, which fills up both ends: 7 in the form "00"
  // becomes "07".
  auto digitAt = [&](int i) { return i >= 0 && i < int(number.Digits.size()) ? number.Digits[i] : '0'; };

  // Asked after rounding, so -0.4 without fraction is "0" and not "-0".
  if (number.Negative && !number.Digits.empty()) text += '-';
  for (int place = std::max(number.Point, form.Integer); place > 0; --place) {
    text += digitAt(number.Point - place);
    // In 1234567 a sign follows the digits at places 7 and 4, giving 1,234,567 with a comma as the
    // sign.
    if (form.IsGrouped && place > 1 && place % 3 == 1) text += signs.Thousands;
  }
  int fraction = std::max(form.Fraction, int(number.Digits.size()) - number.Point);
  if (fraction > 0) text += signs.Decimal;
  for (int i = 0; i < fraction; ++i) text += digitAt(number.Point + i);
}

void AppendReal(std::string& text, double value, int digits, std::string_view format) {
  if (!std::isfinite(value)) {
    text += std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
  } else if (format.empty()) {
    // The high limit keeps every digit there is, so nothing is rounded a second time.
    Append(text, Decimal::Of(value, digits), {.MostFraction = 1000});
  } else if (std::abs(value) >= 1e6 && std::abs(value) < 1e18 && value == std::floor(value)) {
    Append(text, Decimal::Of(int64_t(value)), FormOf(format));  // a form shows all of a big whole number
  } else {
    Append(text, Decimal::Of(value, digits), FormOf(format));
  }
}
}  // namespace

void FormatArgument::AppendTo(std::string& text, std::string_view format) const {
  switch (_kind) {
    case Kind::Integer:
      if (format.empty()) {
        text += std::to_string(_integer);
      } else {
        Append(text, Decimal::Of(_integer), FormOf(format));
      }
      break;
    case Kind::Float: AppendReal(text, _real, DigitsOf(float(_real)), format); break;
    case Kind::Double: AppendReal(text, _real, 15, format); break;
    case Kind::Text: text += _text; break;
    case Kind::Date: text += format.empty() ? _date->ToText() : _date->ToText(format); break;
  }
}

std::string Format(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string text;
  text.reserve(format.size() + 8 * arguments.size());
  for (size_t i = 0; i < format.size();) {
    size_t brace = std::min(format.find_first_of("{}", i), format.size());
    text += format.substr(i, brace - i);
    if (brace == format.size()) break;

    i = brace + 1;
    // A doubled brace stands for a single one in the text.
    if (i < format.size() && format[i] == format[brace]) {
      text += format[i++];
      continue;
    }
    size_t end = format.find('}', i);
    if (format[brace] == '}' || end == format.npos) Fail("stray brace", format);

    std::string_view place = format.substr(i, end - i);
    // "0:N2" splits into the index 0 and the form "N2"; without a colon the form is empty.
    size_t colon = std::min(place.find(':'), place.size());
    size_t index = 0;
    auto [rest, error] = std::from_chars(place.data(), place.data() + colon, index);
    // Only digits may stand before the colon, so "{}" and "{ 0}" are refused.
    if (error != std::errc() || rest != place.data() + colon) Fail("no argument's number", format);
    if (index >= arguments.size()) Fail("missing argument", format);
    arguments[index].AppendTo(text, place.substr(std::min(colon + 1, place.size())));
    i = end + 1;
  }
  return text;
}

NumberSigns NumberSigns::OfDevice() {
  NumberSigns result;
  locale_t locale = newlocale(LC_NUMERIC_MASK | LC_CTYPE_MASK, "", nullptr);
  if (!locale) return result;
  // In another encoding the signs would be bytes that don't belong in UTF-8 text, so the defaults
  // stay.
  const bool isUnicode = std::string_view(nl_langinfo_l(CODESET, locale)) == "UTF-8";
  // Copied into strings before `freelocale`, as the returned pointers belong to the locale.
  std::string thousands = nl_langinfo_l(THOUSEP, locale), decimal = nl_langinfo_l(RADIXCHAR, locale);
  freelocale(locale);
  if (thousands == "\u202F") thousands = "\u00A0";  // few fonts have a narrow blank
  // Plain locales name no sign for thousands; numbers without any are hard to read.
  if (isUnicode && !thousands.empty() && !decimal.empty()) result = {thousands, decimal};
  return result;
}

void SetNumberSigns(NumberSigns value) { signs = std::move(value); }
