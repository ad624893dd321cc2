#pragma once
#include <utility>

#include "engine/core/Subject.h"

/// Blocks input until it is disposed or goes. One that was released by force leaves those alone that came after it.
class [[nodiscard]] InputBlock {
public:
  InputBlock();
  InputBlock(InputBlock&& other) noexcept : _forced(other._forced), _holds(std::exchange(other._holds, false)) {}
  ~InputBlock() { Dispose(); }
  void Dispose();

private:
  int32_t _forced;
  bool _holds = true;
};

/// Counts who wants touches and the back key to do nothing: scene moves, windows that open or close, running requests.
///
///   auto block = InputBlockController::BlockWithUsing();  // until the end of the scope
class InputBlockController {
public:
  static bool IsBlocking() { return _count > 0; }
  static void Block();
  static InputBlock BlockWithUsing() { return {}; }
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
