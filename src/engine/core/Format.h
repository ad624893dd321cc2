#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

class DateTime;

/// One value of a composite text: an integer, a real number, a text or a date. Lives no longer than the call.
class FormatArgument {
public:
  template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char> && (sizeof(T) < 8 || std::signed_integral<T>))
  FormatArgument(T value) : _kind(Kind::Integer), _integer(value) {}
  FormatArgument(float value) : _kind(Kind::Float), _real(value) {}
  FormatArgument(double value) : _kind(Kind::Double), _real(value) {}
  FormatArgument(std::string_view value) : _kind(Kind::Text), _text(value) {}
  FormatArgument(const std::string& value) : FormatArgument(std::string_view(value)) {}
  FormatArgument(const char* value) : FormatArgument(std::string_view(value)) {}
  FormatArgument(const DateTime& value) : _kind(Kind::Date), _date(&value) {}

  /// Adds the value, printed as `format` tells: "", "N0", "D2", "0.#" …
  void AppendTo(std::string& text, std::string_view format) const;

private:
  enum class Kind : uint8_t { Integer, Float, Double, Text, Date };
  Kind _kind;
  union {
    int64_t _integer;
    double _real;
    std::string_view _text;
    const DateTime* _date;
  };
};

/// A composite text that its arguments don't fit: one is missing, a brace is left over, the form is unknown.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Fills the places {0}, {1} … of a text, as translators and tables write them; "{{" and "}}" stand for braces.
///
///   {0}      integers plain, reals with at most 7 digits (15 of a double) and no zeros at the end
///   {0:N1}   thousands apart, one digit after the point      {0:D3}   at least three digits
///   {0:F2}   two digits after the point                      {0:00}  {0:0.#}  {0:#,##0.00}   digits as drawn
///
/// Halves are rounded away from zero, as people expect of a displayed number. A form on a text is ignored; on a date it
/// is a pattern of `DateTime::ToText`. Throws `FormatError`.
std::string Format(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Values>
  requires(std::constructible_from<FormatArgument, const Values&> && ...)
std::string Format(std::string_view format, const Values&... values) {
  return Format(format, std::span<const FormatArgument>(std::array<FormatArgument, sizeof...(Values)>{values...}));
}

/// How the player's country writes numbers. Texts use a comma and a point until the game sets something else.
struct NumberSigns {
  std::string Thousands = ",";
  std::string Decimal = ".";

  static NumberSigns OfDevice();
};
void SetNumberSigns(NumberSigns signs);
