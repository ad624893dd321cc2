/*
 * Plays one clip of a list at a time by giving it weight 1 in a shared graph and the others 0.
 * With all weights at 0 before the first play, the graph moves nothing.
 */
#include "engine/animation/AnimationClipsPlayer.h"

#include "engine/core/Waits.h"

ClipGraph& AnimationClipsPlayer::Graph() {
  if (!_graph) {
    _graph.emplace(GetNode(), std::vector<Ref<AnimationClip>>(_animationClips.begin(), _animationClips.end()));
    for (auto& clip : _graph->Nodes) clip.Weight = 0;
  }
  return *_graph;
}

bool AnimationClipsPlayer::Animate() {
  bool goesOn = _graph->Advance(Time::Delta());
  if (GetNode().IsActive() || !goesOn) _graph->Pose();
  return goesOn;
}

Task<> AnimationClipsPlayer::PlayAsync(int32_t index) {
  if (_animationClips.empty()) co_return;
  // Must come before the index changes, as it rewinds the clip that played until now.
  Stop();
  _currentIndex = std::clamp<int32_t>(index, 0, ClipCount() - 1);
  for (auto& clip : Graph().Nodes) clip.Weight = 0;
  ClipNode& clip = Graph().Nodes[_currentIndex];
  clip.Weight = 1;
  clip.SetTime(0);
  clip.Play();
  Graph().PoseAnew();
  Run();
  // The index is read anew each frame, so an earlier call still waiting ends with the newer clip.
  // A missing or empty clip counts as finished.
  while (GetNormalizedTime(_currentIndex) < 1) {
    co_await NextFrame();
    if (IsDestroyed()) throw Cancelled();
  }
}

void AnimationClipsPlayer::Stop() {
  // Nothing has played yet, so no graph is built.
  if (_currentIndex < 0) return;
  ClipNode& clip = Graph().Nodes[_currentIndex];
  clip.IsPlaying = false;
  clip.SetTime(0);
}

float AnimationClipsPlayer::GetNormalizedTime(int32_t index) {
  ClipNode& clip = Graph().Nodes.at(index);
  return clip.Clip && clip.Clip->Length() > 0 ? float(clip.Time()) / clip.Clip->Length() : 1;
}
