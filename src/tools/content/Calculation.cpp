/*
 * Works out a cell's formula straight from its text, without building a tree. Each rank calls the
 * next tighter one: `Comparison`, `Sum`, `Product`, `Signed`, `Power`, `Value`; brackets and the
 * values given to functions start again at `Comparison`. All of them eat from the front of `_rest`
 * through `Next` and `Take`, while `_text` stays whole for the messages. Errors leave as
 * `DataError`.
 */
#include "tools/content/Calculation.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>
#include <vector>

#include "engine/data/DataError.h"

namespace {
/// Reads and works out in one pass; each function takes the operators of one rank.
class Calculator {
public:
  Calculator(std::string_view text, const std::function<double(std::string_view)>& valueOf)
      : _text(text), _rest(text), _valueOf(valueOf) {}

  double Run() {
    double result = Comparison();
    // Whatever is left over makes the text invalid, as the second number in "2 3" does.
    if (!Next().empty()) Fail();
    // Division by zero and the root of a negative number aren't stopped where they happen; they
    // end up here as infinity or NaN, unless the formula drops them on the way.
    if (!std::isfinite(result)) throw DataError("\"" + std::string(_text) + "\" has no result");
    return result;
  }

private:
  double Comparison() {
    double left = Sum();
    // Longer signs come first: if "<" were tried before "<=", "a <= 3" would lose its "<" and then
    // fail at "=". Only one comparison is taken per bracket, so "1 < 2 < 3" fails.
    for (std::string_view sign : {"<=", ">=", "<>", "<", ">", "="}) {
      if (!Take(sign)) continue;
      double right = Sum();
      if (sign == "<=") return left <= right;
      if (sign == ">=") return left >= right;
      if (sign == "<>") return left != right;
      return sign == "<" ? left < right : sign == ">" ? left > right : left == right;
    }
    return left;
  }

  double Sum() {
    double value = Product();
    for (;;) {
      if (Take("+")) {
        value += Product();
      } else if (Take("-")) {
        value -= Product();
      } else {
        return value;
      }
    }
  }

  double Product() {
    double value = Signed();
    for (;;) {
      if (Take("*")) {
        value *= Signed();
      } else if (Take("/")) {
        value /= Signed();
      } else {
        return value;
      }
    }
  }

  // The minus is taken before the power, so -2^2 is -(2^2) = -4.
  double Signed() { return Take("-") ? -Signed() : Power(); }

  double Power() {
    double base = Value();
    // The exponent is read by `Signed`, which allows 2^-1 and groups from the right: 2^3^2 is 2^9
    // = 512.
    return Take("^") ? std::pow(base, Signed()) : base;
  }

  double Value() {
    if (Take("(")) {
      double value = Comparison();
      if (!Take(")")) Fail();
      return value;
    }
    std::string_view rest = Next();
    if (rest.empty()) Fail();
    if (std::isalpha(static_cast<unsigned char>(rest[0]))) return Named();
    double value = 0;
    auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), value);
    if (error != std::errc()) Fail();
    _rest.remove_prefix(size_t(end - rest.data()));
    return value;
  }

  double Named() {
    // `Value` has skipped the space before the name already, so `_rest` begins with its first
    // letter.
    auto isPart = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    auto end = std::ranges::find_if_not(_rest, isPart);
    std::string_view name = _rest.substr(0, size_t(end - _rest.begin()));
    _rest.remove_prefix(name.size());
    if (!Take("(")) return _valueOf(name);

    std::vector<double> given;
    do {
      given.push_back(Comparison());
    } while (Take(","));
    if (!Take(")")) Fail();
    return Call(name, given);
  }

  double Call(std::string_view name, const std::vector<double>& given) {
    size_t count = given.size();
    // There is at least one value here, since `Named` reads one before it looks for a comma; `min`
    // and `max` of an empty list would be undefined.
    if (name == "min") return std::ranges::min(given);
    if (name == "max") return std::ranges::max(given);
    if (count == 1) {
      if (name == "round") return std::round(given[0]);
      if (name == "floor") return std::floor(given[0]);
      if (name == "ceil") return std::ceil(given[0]);
      if (name == "sqrt") return std::sqrt(given[0]);
    }
    // round(47, 10) is round(4.7) * 10 = 50.
    if (name == "round" && count == 2) return std::round(given[0] / given[1]) * given[1];
    // Both branches have been worked out by now. So if(B = 0, 0, A / B) gives 0 for B = 0, but an
    // unknown name in the branch not chosen still throws.
    if (name == "if" && count == 3) return given[0] != 0 ? given[1] : given[2];
    if (name == "pick" && count > 1) {
      // The number itself sits at index 0, so the choices count from 1: pick(2, 5, 7, 9) gives 7.
      // Fractions are cut off, 2.9 picks the second.
      if (given[0] >= 1 && given[0] < double(count)) return given[size_t(given[0])];
      throw DataError("pick has no value number " + std::to_string(int64_t(given[0])));
    }
    throw DataError("there is no function " + std::string(name) + " of " + std::to_string(count) + " values");
  }

  std::string_view Next() {
    // When only space is left the search gives `npos`, which `min` turns into the whole length, so
    // the rest becomes empty.
    _rest.remove_prefix(std::min(_rest.find_first_not_of(" \n\t"), _rest.size()));
    return _rest;
  }

  bool Take(std::string_view sign) {
    if (!Next().starts_with(sign)) return false;
    _rest.remove_prefix(sign.size());
    return true;
  }

  [[noreturn]] void Fail() const { throw DataError("\"" + std::string(_text) + "\" is no number and no calculation"); }

  std::string_view _text, _rest;
  const std::function<double(std::string_view)>& _valueOf;
};
}  // namespace

double Calculate(std::string_view text, const std::function<double(std::string_view name)>& valueOf) {
  return Calculator(text, valueOf).Run();
}
