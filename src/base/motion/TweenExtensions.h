#pragma once
#include "engine/core/Tween.h"

/// Tweens and sequences can be awaited as they are; these are for those who keep the wait, or don't want it.
namespace TweenExtensions {
inline Task<> ToTask(const Tween& tween) { return tween.End(); }
inline void Forget(const Tween&) {}
}  // namespace TweenExtensions
