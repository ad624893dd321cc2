/*
 * Keeps the count of blocks and tells listeners of changes.
 */
#include "framework/input/InputBlockController.h"

void InputBlockController::Block() {
  ++_count;
  _onBlock.Send();
}

void InputBlockController::Release(int32_t count) {
  _count = std::max(0, _count - count);
  if (_count == 0) _onRelease.Send();
}

InputBlock::InputBlock() : _forced(InputBlockController::_forced) { InputBlockController::Block(); }

void InputBlock::Dispose() {
  // A forced release has changed `_forced`, so a block from before it has nothing left to give
  // back.
  if (std::exchange(_holds, false) && _forced == InputBlockController::_forced) InputBlockController::Release();
}
