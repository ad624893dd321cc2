/*
 * Turns dates into text and back. A pattern is cut into runs of one repeated letter, and both the
 * exact `Parse` and `ToText` work through it run by run. The `Parse` without a pattern uses
 * `LenientReader`, which collects numbers, names, time and zone as they come and decides only at
 * the end which number is the year, month or day. Both ways of reading fill a `Parts`, whose
 * `Make` rejects impossible dates.
 */
#include <algorithm>
#include <cctype>

#include "engine/core/DateTime.h"

// The text forms of DateTime.
namespace {
constexpr std::string_view Months[] = {"January", "February", "March",     "April",   "May",      "June",
                                       "July",    "August",   "September", "October", "November", "December"};
constexpr std::string_view WeekDays[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; }

/// Takes the run of one letter at the start of a pattern.
std::string_view TakeRun(std::string_view& pattern) {
  // The pattern must not be empty. "yyyy-MM" gives "yyyy" and leaves "-MM"; a run that reaches the
  // end is taken whole.
  std::string_view run = pattern.substr(0, pattern.find_first_not_of(pattern[0]));
  pattern.remove_prefix(run.size());
  return run;
}

/// Takes up to `most` digits; nothing where there are fewer than `least`.
std::optional<int> TakeNumber(std::string_view& text, size_t least, size_t most) {
  int value = 0;
  size_t count = 0;
  while (count < most && count < text.size() && IsDigit(text[count])) value = value * 10 + (text[count++] - '0');
  // The text is left untouched on failure.
  if (count < least) return {};
  text.remove_prefix(count);
  return value;
}

/// A fraction of a second, as many digits as there are.
int64_t TakeFraction(std::string_view& text) {
  int64_t ticks = 0;
  // The first digit is worth a tenth of a second, so "5" gives 5,000,000 ticks. From the eighth
  // digit on the worth is 0: such digits are consumed but add nothing.
  for (int64_t digit = TimeSpan::Second / 10; !text.empty() && IsDigit(text[0]); digit /= 10) {
    ticks += (text[0] - '0') * digit;
    text.remove_prefix(1);
  }
  return ticks;
}

/// The number from 1 of a name that is written out or cut after three letters or more; 0 where none fits.
template <size_t N>
int NumberOf(std::string_view word, const std::string_view (&names)[N]) {
  // Three letters are enough to tell the names apart, such as "Mar" from "May". "Sept" fits
  // September, and a word longer than the name fails since the lengths differ.
  for (size_t i = 0; i < N && word.size() >= 3; ++i) {
    if (std::ranges::equal(word, names[i].substr(0, word.size()), {}, tolower, tolower)) return int(i) + 1;
  }
  return 0;
}

// What a text doesn't mention keeps these defaults, so a pattern of "HH:mm" gives a time on the
// first day of year 1.
struct Parts {
  int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;
  int64_t Fraction = 0;

  std::optional<DateTime> Make(DateKind kind) const {
    // Checked first because the constructor throws on a date that doesn't exist, while bad text
    // should only give nothing.
    if (!DateTime::IsValid(Year, Month, Day, Hour, Minute, Second)) return {};
    return DateTime(Year, Month, Day, Hour, Minute, Second, kind) + TimeSpan{Fraction};
  }
};

/// Reads dates in whatever order people write them, word by word.
class LenientReader {
public:
  explicit LenientReader(std::string_view text) : _text(text) {}

  std::optional<DateTime> Read() {
    while (!_text.empty()) {
      if (!ReadNext()) return {};
    }
    if (!PutDateInOrder()) return {};
    // The remainder makes 12 AM hour 0 and keeps 12 PM at 12; 7 PM becomes 19.
    if (_afternoon) _parts.Hour = _parts.Hour % 12 + (*_afternoon ? 12 : 0);
    auto date = _parts.Make(_zone ? DateKind::Utc : DateKind::Local);
    // The text holds the zone's own clock, so its offset is taken off: 16:23 at +09:00 is 07:23
    // UTC.
    return date && _zone ? *date - *_zone : date;
  }

private:
  bool ReadNext() {
    char c = _text[0];
    if (IsDigit(c)) return ReadNumber();
    if (IsLetter(c)) return ReadWord();
    // Has to come before the separators: a '-' divides the parts of a date until a time has been
    // read, and from then on it starts an offset.
    if ((c == '+' || c == '-') && _hasTime) return ReadZone();
    if (std::string_view(" \t\r\n,/-.").find(c) == std::string_view::npos) return false;
    _text.remove_prefix(1);
    return true;
  }

  bool ReadNumber() {
    size_t before = _text.size();
    int number = *TakeNumber(_text, 1, 4);
    // A colon shows that the number was an hour, so it isn't counted among the numbers of the
    // date.
    if (_text.starts_with(':') && !_hasTime) return ReadTime(number);
    if (_count == 3) return false;
    // The count of digits is kept because `PutDateInOrder` knows the year by its four digits.
    _digits[_count] = before - _text.size();
    _numbers[_count++] = number;
    // A fifth digit in a row means that this is no part of a date.
    return _text.empty() || !IsDigit(_text[0]);
  }

  bool ReadTime(int hour) {
    _hasTime = true;
    _parts.Hour = hour;
    _text.remove_prefix(1);
    auto minute = TakeNumber(_text, 1, 2);
    if (!minute) return false;
    _parts.Minute = *minute;
    if (!_text.starts_with(':')) return true;

    _text.remove_prefix(1);
    auto second = TakeNumber(_text, 1, 2);
    if (!second) return false;
    _parts.Second = *second;
    if (!_text.starts_with('.')) return true;
    _text.remove_prefix(1);
    _parts.Fraction = TakeFraction(_text);
    return true;
  }

  bool ReadWord() {
    size_t length = std::ranges::find_if_not(_text, IsLetter) - _text.begin();
    std::string_view word = _text.substr(0, length);
    _text.remove_prefix(length);
    // Zones and AM or PM count only in capitals, while names of months and days fit in either
    // case.
    if (word == "Z" || word == "GMT" || word == "UTC") {
      _zone = TimeSpan();
    } else if (word == "AM" || word == "PM") {
      _afternoon = word == "PM";
    } else if (int month = NumberOf(word, Months)) {
      _month = month;
    } else {
      // The "T" between date and time and the day of the week are skipped; the day isn't compared
      // with the date.
      return word == "T" || NumberOf(word, WeekDays) > 0;
    }
    return true;
  }

  bool ReadZone() {
    int sign = _text[0] == '-' ? -1 : 1;
    _text.remove_prefix(1);
    auto hours = TakeNumber(_text, 2, 2);
    if (!hours) return false;
    // The colon is optional, and so are the minutes: "+09:00", "+0900" and "+09" mean the same.
    if (_text.starts_with(':')) _text.remove_prefix(1);
    int minutes = TakeNumber(_text, 2, 2).value_or(0);
    _zone = TimeSpan{sign * (*hours * TimeSpan::Hour + minutes * TimeSpan::Minute)};
    return true;
  }

  /// Year first where it has four digits; else month, day, year. A month by its name leaves day and year.
  bool PutDateInOrder() {
    // "26 Dec 2026" has two numbers besides its month, "12/26/2026" has three. The year needs four
    // digits in either case, so "12/26/26" is refused.
    if (_count != (_month ? 2 : 3)) return false;
    if (_month) {
      bool isYearFirst = _digits[0] == 4;
      _parts.Month = _month;
      _parts.Year = _numbers[isYearFirst ? 0 : 1];
      _parts.Day = _numbers[isYearFirst ? 1 : 0];
      return _digits[isYearFirst ? 0 : 1] == 4;
    }
    bool isYearFirst = _digits[0] == 4;
    _parts.Year = _numbers[isYearFirst ? 0 : 2];
    _parts.Month = _numbers[isYearFirst ? 1 : 0];
    _parts.Day = _numbers[isYearFirst ? 2 : 1];
    return _digits[isYearFirst ? 0 : 2] == 4;
  }

  std::string_view _text;
  Parts _parts;
  int _numbers[3] = {}, _count = 0, _month = 0;
  size_t _digits[3] = {};
  bool _hasTime = false;
  std::optional<bool> _afternoon;
  std::optional<TimeSpan> _zone;
};
}  // namespace

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern, DateKind kind) {
  Parts parts;
  while (!pattern.empty()) {
    char letter = pattern[0];
    std::string_view run = TakeRun(pattern);
    int* part = letter == 'y'   ? &parts.Year
                : letter == 'M' ? &parts.Month
                : letter == 'd' ? &parts.Day
                : letter == 'H' ? &parts.Hour
                : letter == 'm' ? &parts.Minute
                : letter == 's' ? &parts.Second
                                : nullptr;
    if (part) {
      // A single letter takes one or two digits, a longer run exactly its length: "yyyy/M/d" reads
      // "2026/7/4" as well as "2026/12/26". Names aren't read here; "MMM" asks for three digits.
      auto number = TakeNumber(text, run.size(), std::max<size_t>(run.size(), 2));
      if (!number) return {};
      *part = *number;
    } else if (letter == 'f') {
      if (text.size() < run.size()) return {};
      std::string_view digits = text.substr(0, run.size());
      text.remove_prefix(run.size());
      parts.Fraction = TakeFraction(digits);
      // `TakeFraction` stops at the first character that is no digit, so anything left over is an
      // error.
      if (!digits.empty()) return {};
    } else {
      if (!text.starts_with(run)) return {};
      text.remove_prefix(run.size());
    }
  }
  if (!text.empty()) return {};
  return parts.Make(kind);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) { return LenientReader(text).Read(); }

std::string DateTime::ToText(std::string_view pattern) const {
  std::string text;
  auto addNumber = [&](int64_t value, size_t width) {
    std::string digits = std::to_string(value);
    // Numbers are padded but never cut: "yy" still prints 2026 in full.
    if (digits.size() < width) text.append(width - digits.size(), '0');
    text += digits;
  };
  while (!pattern.empty()) {
    char letter = pattern[0];
    std::string_view run = TakeRun(pattern);
    size_t width = run.size();
    switch (letter) {
      case 'y': addNumber(Year(), width); break;
      case 'M': width < 3 ? addNumber(Month(), width) : void(text += Months[Month() - 1].substr(0, 3)); break;
      case 'd': {
        std::string_view name = WeekDays[int(DayOfWeek())];
        width < 3 ? addNumber(Day(), width) : void(text += width == 3 ? name.substr(0, 3) : name);
        break;
      }
      case 'H': addNumber(Hour(), width); break;
      case 'm': addNumber(Minute(), width); break;
      case 's': addNumber(Second(), width); break;
      case 'f': {
        // Adding a whole second gives eight digits, whose first is then dropped, and so the
        // leading zeros survive: 40,000 ticks become "10040000", then "0040000", and "fff" prints
        // "004". The rest is cut, not rounded.
        std::string digits = std::to_string(TimeSpan::Second + _ticks % TimeSpan::Second).substr(1);
        text += digits.substr(0, width);
        break;
      }
      default: text += run;
    }
  }
  return text;
}
