#pragma once
#include "engine/core/Subject.h"

/// How many requests are under way; the connecting indicator shows while there is any.
struct ConnectingCounter {
  static void Connect() { _count.Set(_count + 1); }
  static void Complete() { _count.Set(std::max(0, _count - 1)); }
  static void ForceRelease() {
    ++_forced;
    _count.Set(0);
  }
  static Reactive<int32_t>& ConnectCount() { return _count; }

private:
  friend struct Connecting;
  static inline Reactive<int32_t> _count;
  static inline int32_t _forced = 0;
};

/// Holds one count for as long as it lives. One that was released by force leaves those alone that came after it.
struct Connecting {
  Connecting() { ConnectingCounter::Connect(); }
  Connecting(const Connecting&) = delete;
  ~Connecting() {
    if (_forced == ConnectingCounter::_forced) ConnectingCounter::Complete();
  }

private:
  int32_t _forced = ConnectingCounter::_forced;
};
