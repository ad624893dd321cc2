#include "platform/database/PushKeys.h"

#include "engine/core/Entropy.h"

namespace {
// Sorted as databases sort texts.
constexpr std::string_view digits = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";
constexpr int64_t smallStep = 10'000;  // ms that a corrected clock may go back without keys changing their order
}  // namespace

std::string PushKeys::Next(int64_t unixMs) {
  if (!_tail.empty() && unixMs <= _last && _last - unixMs < smallStep) {
    size_t place = _tail.size() - 1;
    while (place > 0 && _tail[place] == digits.back()) _tail[place--] = digits.front();
    _tail[place] = digits[(digits.find(_tail[place]) + 1) % digits.size()];
  } else {
    _last = unixMs;
    _tail = Entropy::Bytes(12);
    for (char& c : _tail) c = digits[uint8_t(c) % 64];
    _tail[0] = digits[digits.find(_tail[0]) / 2];  // leaves room to count up
  }
  std::string key(8, ' ');
  for (int64_t time = _last, i = 7; i >= 0; --i, time /= 64) key[size_t(i)] = digits[size_t(time % 64)];
  return key + _tail;
}
