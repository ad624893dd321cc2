#pragma once
#include "engine/core/Subject.h"

/// Counts who wants touches and the back key to do nothing: scene moves, windows that open or close, running requests.
///
///   InputBlock block;  // until the end of the scope
class InputBlockController {
public:
  static bool IsBlocking() { return _count > 0; }
  static void Block();
  static void Release(int32_t count = 1);
  /// Releases all, whoever holds them.
  static void ForceRelease() {
    ++_forced;
    Release(_count);
  }

  static Observable<>& OnBlock() { return _onBlock; }      ///< At every block, nested ones too.
  static Observable<>& OnRelease() { return _onRelease; }  ///< When none is left.

private:
  friend class InputBlock;
  static inline int32_t _count = 0, _forced = 0;
  static inline Subject<> _onBlock, _onRelease;
};

/// Blocks input as long as it lives. One that was released by force leaves those alone that came after it.
class [[nodiscard]] InputBlock {
public:
  InputBlock() { InputBlockController::Block(); }
  InputBlock(const InputBlock&) = delete;
  ~InputBlock() {
    if (_forced == InputBlockController::_forced) InputBlockController::Release();
  }

private:
  int32_t _forced = InputBlockController::_forced;
};

/// Switches the back key off. It isn't counted: the first who releases it releases it for all. `BackKeyBlock` does it
/// until the end of a scope.
struct BackKeyBlocker {
  static bool IsBlocking() { return _isBlocking; }
  static void Block(bool block) { _isBlocking = block; }

private:
  static inline bool _isBlocking = false;
};

struct [[nodiscard]] BackKeyBlock {
  BackKeyBlock() { BackKeyBlocker::Block(true); }
  BackKeyBlock(const BackKeyBlock&) = delete;
  ~BackKeyBlock() { BackKeyBlocker::Block(false); }
};
