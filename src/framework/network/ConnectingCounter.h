#pragma once
#include "engine/core/Subject.h"

/// How many requests are under way; the connecting indicator shows while there is any.
struct ConnectingCounter {
  static void Connect() { _count.Set(_count + 1); }
  static void Complete() { _count.Set(std::max(0, _count - 1)); }
  static void ForceRelease() { _count.Set(0); }
  static Reactive<int32_t>& ConnectCount() { return _count; }

private:
  static inline Reactive<int32_t> _count;
};

/// Holds one count for as long as it lives.
struct Connecting {
  Connecting() { ConnectingCounter::Connect(); }
  Connecting(const Connecting&) = delete;
  ~Connecting() { ConnectingCounter::Complete(); }
};
