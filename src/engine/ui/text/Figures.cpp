#include "engine/ui/text/Figures.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Format.h"
#include "engine/core/Numbers.h"

namespace {
constexpr size_t shortest = 4, longest = 18;
constexpr int64_t leastToShorten = 10000;

bool IsDigit(char sign) { return sign >= '0' && sign <= '9'; }
bool IsLetter(char sign) { return std::isalpha(static_cast<unsigned char>(sign)); }

/// Whether a number may begin behind this: not inside a code, a colour or another number, nor behind a word joiner,
/// which marks the digits of a name. "x" stands for "times".
bool MayBeginBehind(std::string_view before) {
  if (before.empty()) return true;
  if (before.ends_with("\u2060")) return false;
  const char last = before.back(), beforeLast = before.size() < 2 ? ' ' : before[before.size() - 2];
  if (last == 'x') return !IsLetter(beforeLast);
  if (last == '.') return IsLetter(beforeLast);  // "Lv.1500"
  return !IsLetter(last) && last != ',' && last != '#' && last != '_';
}

/// "2027/01/31", "2027年"
bool IsYear(std::string_view number, std::string_view behind) {
  if (number.size() != 4) return false;
  if (behind.starts_with("年") || behind.starts_with("년")) return true;
  return behind.size() > 3 && std::string_view("/-.").contains(behind[0]) && behind[3] == behind[0];
}

size_t EndOfDigits(std::string_view text, size_t from) {
  return std::min(text.find_first_not_of("0123456789", from), text.size());
}

/// Where the number that begins here ends: "59,449,400" is one.
size_t EndOfNumber(std::string_view text, size_t from) {
  size_t end = EndOfDigits(text, from);
  if (end - from > 3) return end;
  while (text.substr(end).starts_with(',') && EndOfDigits(text, end + 1) == end + 4) end += 4;
  return end;
}

/// Behind the digits that follow its point.
size_t EndOfFraction(std::string_view text, size_t point) {
  const bool isThere = point + 1 < text.size() && text[point] == '.' && IsDigit(text[point + 1]);
  return isThere ? EndOfDigits(text, point + 1) : point;
}

/// With each long number replaced by what `print` makes of it.
template <class Print>
std::string Rewrite(std::string_view text, const Print& print) {
  std::string result;
  size_t copied = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (const size_t tagEnd = text[i] == '<' ? text.find('>', i) : text.npos; tagEnd != text.npos) i = tagEnd;
    if (!IsDigit(text[i])) continue;
    size_t end = EndOfNumber(text, i);
    std::string digits(text.substr(i, end - i));
    std::erase(digits, ',');
    if (digits.size() >= shortest && digits.size() <= longest && text[i] != '0' && MayBeginBehind(text.substr(0, i)) &&
        !IsYear(digits, text.substr(end))) {
      const std::string printed = print(*ParseInt64(digits));
      if (IsLetter(printed.back())) end = EndOfFraction(text, end);  // "12.3K" needs no more
      result.append(text.substr(copied, i - copied)).append(printed);
      copied = end;
    }
    i = end - 1;
  }
  return result.append(text.substr(copied));
}

std::string Apart(int64_t number) { return Format("{0:N0}", number); }

std::string ShortOf(int64_t number) {
  if (number < leastToShorten) return Apart(number);
  size_t power = 0;
  int64_t unit = 1;
  for (; number / unit >= 1000; unit *= 1000) ++power;
  const int64_t whole = number / unit;
  const int64_t step = whole >= 100 ? 1 : whole >= 10 ? 10 : 100;  // three digits, cut off
  const double shown = double(number / (unit / step)) / double(step);
  return Format("{0}{1}", shown, std::string_view("KMBTQ").substr(power - 1, 1));
}
}  // namespace

std::string WithThousandsApart(std::string_view text) { return Rewrite(text, Apart); }

std::string WithNumbersShort(std::string_view text) { return Rewrite(text, ShortOf); }
