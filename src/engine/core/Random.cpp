/*
 * Every draw goes through Next, which subtracts two entries of a ring of 55 numbers and stores the
 * result back in it. Reset fills the ring and places both indices, so both constructors call it.
 * Entry 0 of the array is never drawn from.
 */
#include "engine/core/Random.h"

#include <cstdlib>
#include <limits>

#include "engine/core/Entropy.h"
#include "engine/core/Log.h"

// Knuth's subtractive generator. Stored and shared seeds rest on this very sequence: never exchange it.
namespace {
constexpr int32_t Largest = std::numeric_limits<int32_t>::max();
constexpr int32_t Origin = 161803398;
}  // namespace

Random::Random() { Reset(int32_t(Entropy::Next())); }

Random& Random::Shared() {
  static Random shared;
  return shared;
}

void Random::Reset(int32_t seed) {
  // The smallest integer has no positive counterpart, so Largest takes its place. Seeds 5 and -5
  // give the same sequence.
  int32_t previous = Origin - (seed == std::numeric_limits<int32_t>::min() ? Largest : std::abs(seed));
  int32_t value = 1;
  _state[0] = 0;
  _state[55] = previous;
  for (int i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each slot from 1 to 54
    // once.
    int32_t& slot = _state[21 * i % 55];
    slot = value;
    value = previous - value;
    if (value < 0) value += Largest;
    previous = slot;
  }
  for (int round = 0; round < 4; ++round) {
    for (int i = 1; i < 56; ++i) {
      _state[i] -= _state[1 + (i + 30) % 55];
      if (_state[i] < 0) _state[i] += Largest;
    }
  }
  _first = 0;
  _second = 21;
}

int32_t Random::Next() {
  if (++_first == 56) _first = 1;
  if (++_second == 56) _second = 1;
  int32_t value = _state[_first] - _state[_second];
  // Keeps results below Largest, and so Fraction below 1.
  if (value == Largest) --value;
  if (value < 0) value += Largest;
  return _state[_first] = value;
}

double Random::Fraction() { return Next() * (1.0 / Largest); }

int32_t Random::Range(int32_t min, int32_t max) {
  if (max < min) {
    LogError("random min max invalid");
    std::swap(min, max);
  }
  int64_t span = int64_t(max) - min;
  if (span <= Largest) return int32_t(min + int64_t(Fraction() * double(span)));

  // A wide span takes two draws, size and then sign, where others take one. The sum runs from 0 to
  // 4294967292, so the quotient stays below 1.
  double value = Next();
  if (Next() % 2 == 0) value = -value;
  return int32_t(min + int64_t((value + (Largest - 1)) / 4294967293.0 * double(span)));
}

float Random::Range(float min, float max) { return float((double(max) - double(min)) * Fraction() + double(min)); }
