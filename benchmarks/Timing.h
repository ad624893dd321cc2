/*
 * Small stopwatch helpers for the benchmarks: one function times a single call, and a class
 * collects such times and sums them up.
 */
#pragma once
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <vector>

// Uses the steady clock, so a change of the system time can't distort a result.
template <class Work>
double MillisecondsOf(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// What each of several rounds took, in milliseconds.
class Timings {
public:
  template <class Work>
  void Time(Work work) {
    _rounds.push_back(MillisecondsOf(work));
  }
  int32_t Count() const { return int32_t(_rounds.size()); }

  double First() const { return _rounds.front(); }
  double Best() const { return std::ranges::min(_rounds); }
  double Worst() const { return std::ranges::max(_rounds); }
  // Sorts a copy, because First() relies on the order of the rounds. Of 11 rounds it takes the
  // sixth smallest, of an even number the upper of the middle two; at least one round must have
  // been timed.
  double Median() const {
    auto sorted = _rounds;
    std::ranges::sort(sorted);
    return sorted[sorted.size() / 2];
  }

private:
  std::vector<double> _rounds;
};
