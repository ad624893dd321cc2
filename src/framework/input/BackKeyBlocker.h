#pragma once

/// Switches the back key off. It isn't counted: the first who releases it releases it for all.
struct BackKeyBlocker {
  /// Releases the key when it goes.
  struct [[nodiscard]] Scope {
    Scope() { Blocker = true; }
    Scope(const Scope&) = delete;
    ~Scope() { Blocker = false; }
  };

  static inline bool Blocker = false;

  static bool IsBlocking() { return Blocker; }
  static void Block(bool block) { Blocker = block; }
  static Scope BlockWithUsing() { return {}; }
};
