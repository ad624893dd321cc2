/*
 * Controls the time, speed and playing state of the current clip in a graph that is built and
 * posed on first access. Playing and setting the time follow one order: change the clip's state,
 * pose anew, then call Run. The waiting tasks only watch time and speed frame by frame, so other
 * calls may turn or stop the clip under them.
 */
#include "engine/animation/AnimationClipPlayerBase.h"

#include <cmath>

#include "engine/core/Waits.h"

ClipGraph& AnimationClipPlayerBase::Graph() {
  if (!_graph) {
    auto clips = ClipsToPlay();
    // Current() takes the front node, so the graph needs at least one, even with a null clip.
    if (clips.empty()) clips.emplace_back();  // plays nothing and is over at once
    _graph.emplace(GetNode(), clips);
    _graph->Pose();
  }
  return *_graph;
}

bool AnimationClipPlayerBase::Animate() {
  bool goesOn = _graph->Advance(::Time::Delta(_clock));
  // An inactive node is posed only on the last step, which saves work but leaves the right resting
  // pose.
  if (GetNode().IsActive() || !goesOn) _graph->Pose();
  return goesOn;
}

void AnimationClipPlayerBase::Play() {
  ClipNode& clip = Current();
  if (Graph().Speed <= 0) Graph().Speed = 1;
  clip.SetTime(0);
  clip.Play();
  Graph().PoseAnew();
  Run();
}

Task<> AnimationClipPlayerBase::PlayAsync() {
  co_await PlayOutAsync();
  // Stops the caller from going on with a destroyed component.
  if (IsDestroyed()) throw Cancelled();
}

// A negative speed ends the wait, but a speed of 0 doesn't: a clip frozen on its way keeps the
// task waiting.
Task<> AnimationClipPlayerBase::PlayOutAsync() {
  Play();
  while (!IsDestroyed() && NormalizedTime() < 1 && Graph().Speed >= 0) co_await NextFrame();
}

Task<> AnimationClipPlayerBase::PlayBackAsync() {
  ClipNode& clip = Current();
  float speed = Graph().Speed;
  // Keeps the pace and turns the direction: 2 becomes -2, and 0 becomes -1 so that the clip moves
  // at all.
  Graph().Speed = speed == 0 ? -1 : -std::abs(speed);
  clip.SetTime(Length());
  clip.Play();
  Graph().PoseAnew();
  Run();
  while (Length() > 0 && Time() > 0) {
    co_await NextFrame();
    if (IsDestroyed()) throw Cancelled();
    if (Graph().Speed >= 0) co_return;  // somebody plays it forwards again
  }
  Pause();
  // Forwards again, so that a later Restart doesn't run below the start.
  Graph().Speed = std::abs(Graph().Speed);
}

void AnimationClipPlayerBase::Stop() {
  Pause();
  SetTime(0);
}

void AnimationClipPlayerBase::Pause() { Current().IsPlaying = false; }

void AnimationClipPlayerBase::Restart() {
  Current().Play();
  Run();
}

void AnimationClipPlayerBase::SetSpeed(float speed) {
  Graph().Speed = speed;
  if (IsPlaying()) Run();
}

float AnimationClipPlayerBase::NormalizedTime() { return Length() > 0 ? Time() / Length() : 1; }
void AnimationClipPlayerBase::SetNormalizedTime(float time) { SetTime(std::clamp(time, 0.0f, 1.0f) * Length()); }

float AnimationClipPlayerBase::Time() { return float(Current().Time()); }
void AnimationClipPlayerBase::SetTime(float seconds) {
  Current().SetTime(seconds);
  Graph().PoseAnew();
  if (IsPlaying()) Run();
}

float AnimationClipPlayerBase::Length() {
  auto& clip = Current().Clip;
  return clip ? clip->Length() : 0;
}

bool AnimationClipPlayerBase::IsPlaying() { return Current().IsPlaying; }
