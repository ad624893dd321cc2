/*
 * Maps timeline seconds to a share of the clip: in a stretch from 2 lasting 4, second 3 sets 0.25.
 */
#include "engine/animation/AnimationClipPlayerTrack.h"

void AnimationClipPlayerTrack::SetTime(float seconds) {
  for (const Vec2& clip : _clips) {
    const float since = seconds - clip.x;
    if (since >= 0 && since <= clip.y && clip.y > 0) return _player->SetNormalizedTime(since / clip.y);
  }
}
