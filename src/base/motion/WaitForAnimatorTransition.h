#pragma once
#include "engine/animation/Animator.h"

/// Ends when the animator's state has played once or was left; with `isWaitSync`, the state that comes next, as after a
/// trigger. It lasts 5 seconds of the animator's time at the most, and not at all for one that is missing or inactive.
inline Task<> WaitForAnimatorTransition(Handle<Animator> animator, int32_t layer = 0, bool isWaitSync = true) {
  if (animator) co_await (isWaitSync ? animator->NextStateEnd(layer) : animator->StateEnd(layer));
}
