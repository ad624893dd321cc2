/*
 * Measures the throughput of two engine basics, awaiting tasks that have their value at once and
 * sending events to one subscriber.
 */
#include <cstdio>

#include "Timing.h"
#include "engine/core/Subject.h"
#include "engine/core/Task.h"

namespace {
// Count per millisecond, divided by 1,000, is millions a second: 5,000,000 in 250 ms are 20,000 a
// millisecond, so 20.
template <class Work>
double MillionsASecond(int count, Work work) {
  return count / MillisecondsOf([&] { work(count); }) / 1e3;
}

Task<int32_t> Ready(int32_t value) { co_return value; }

Task<> AwaitAll(int count, int64_t* sum) {
  for (int i = 0; i < count; ++i) *sum += co_await Ready(i);
}
}  // namespace

void BenchAwaits() {
  int64_t sum = 0;
  std::printf("%.0f million a second\n",
              MillionsASecond(5'000'000, [&](int count) { AwaitAll(count, &sum).Forget(); }));
}

void BenchEvents() {
  Subject<int32_t> subject;
  auto owner = New<Object>();
  int64_t sum = 0;
  subject.Subscribe(owner.get(), [&](int32_t value) { sum += value; });
  std::printf("%.0f million a second\n", MillionsASecond(20'000'000, [&](int count) {
                for (int i = 0; i < count; ++i) subject.Send(i);
              }));
}
