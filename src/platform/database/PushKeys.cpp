/*
 * Writes a key as eight base-64 digits of the time and twelve random ones, so that comparing keys
 * as text compares their times first. Within one moment the random part is counted up instead of
 * drawn anew, which keeps the order of the calls.
 */
#include "platform/database/PushKeys.h"

#include "engine/core/Entropy.h"

namespace {
// Sorted as databases sort texts.
constexpr std::string_view digits = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";
constexpr size_t timeSize = 8, tailSize = 12;
constexpr int64_t smallStep = 10'000;  // ms that a corrected clock may go back without keys changing their order
}  // namespace

std::string PushKeys::Next(int64_t unixMs) {
  // A clock that stands still or goes back a little keeps the old time: after 50000, a call at
  // 48000 still writes 50000.
  if (!_tail.empty() && unixMs <= _last && _last - unixMs < smallStep) {
    // Adds one with a carry: a tail that ends in "Az" then ends in "B-".
    size_t place = _tail.size() - 1;
    while (place > 0 && _tail[place] == digits.back()) _tail[place--] = digits.front();
    _tail[place] = digits[(digits.find(_tail[place]) + 1) % digits.size()];
  } else {
    _last = unixMs;
    _tail = Entropy::Bytes(tailSize);
    for (char& c : _tail) c = digits[uint8_t(c) % 64];
    _tail[0] = digits[digits.find(_tail[0]) / 2];  // leaves room to count up
  }
  std::string key(timeSize, ' ');
  // Fills in from the last digit to the first; a time of 64 becomes "------0-".
  for (int64_t time = _last, i = timeSize - 1; i >= 0; --i, time /= 64) key[size_t(i)] = digits[size_t(time % 64)];
  return key + _tail;
}

int64_t PushKeys::TimeOf(std::string_view key) {
  if (key.size() != timeSize + tailSize || key.find_first_not_of(digits) != key.npos) return 0;
  int64_t time = 0;
  for (char c : key.substr(0, timeSize)) time = time * 64 + int64_t(digits.find(c));
  return time;
}
