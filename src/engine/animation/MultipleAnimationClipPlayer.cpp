/*
 * Picks one clip of a graph that holds them all, by giving its node weight 1 and the others 0.
 * Each choice also stops and rewinds every node, so playing starts only after it.
 */
#include "engine/animation/MultipleAnimationClipPlayer.h"

std::vector<Ref<AnimationClip>> MultipleAnimationClipPlayer::ClipsToPlay() {
  return {_animationClips.begin(), _animationClips.end()};
}

ClipNode& MultipleAnimationClipPlayer::Current() {
  // -1 means that nothing has been chosen yet.
  if (_currentIndex < 0) SetClipIndex(0);
  return Graph().Nodes[_currentIndex];
}

void MultipleAnimationClipPlayer::SetClipIndex(int32_t index) {
  auto& nodes = Graph().Nodes;
  _currentIndex = std::clamp<int32_t>(index, 0, int32_t(nodes.size()) - 1);
  for (auto& node : nodes) {
    node.Weight = &node == &nodes[_currentIndex] ? 1 : 0;
    node.SetTime(0);
    node.IsPlaying = false;
  }
  Graph().PoseAnew();
}

void MultipleAnimationClipPlayer::Play(int32_t index) {
  SetClipIndex(index);
  Play();
}

Task<> MultipleAnimationClipPlayer::PlayAsync(int32_t index) {
  SetClipIndex(index);
  return PlayAsync();
}

void MultipleAnimationClipPlayer::SetNormalizedTime(int32_t index, float time) {
  // Choosing the same clip again would only rewind and pose it needlessly.
  if (index != _currentIndex) SetClipIndex(index);
  SetNormalizedTime(time);
}

void MultipleAnimationClipPlayer::SetNormalizedTime(float time) {
  Pause();
  SetTime(time * Length());
}
