/*
 * Moves clips through time and mixes their poses on one rig. Advance changes the nodes' times and
 * passes events, but a new pose shows only once Pose has turned times and weights into shares.
 * Play notes the current frame, so that Advance leaves the time alone until the next one.
 */
#include "engine/animation/ClipGraph.h"

#include <cmath>

#include "engine/animation/Animations.h"

namespace {
// Sums of frames may fall short of the end by a hair.
constexpr double endTolerance = 1e-5;
}  // namespace

void ClipNode::SetTime(double seconds) {
  _time = seconds;
  _begins = true;
}

void ClipNode::Play() {
  IsPlaying = true;
  _lastFrame = Time::Frame();
}

ClipGraph::ClipGraph(Node& root, const std::vector<Ref<AnimationClip>>& clips) : _root(&root), _rig(root) {
  for (auto& clip : clips) {
    ClipNode& node = Nodes.emplace_back();
    node.Clip = clip;
    if (clip) node._binding = _rig.Bind(clip);
  }
}

bool ClipGraph::Advance(float seconds) {
  bool goesOn = false;
  for (auto& node : Nodes) {
    if (!node.IsPlaying || !node.Clip) continue;
    if (node._lastFrame == ::Time::Frame()) {  // it started in this frame: its first pose is to be seen
      goesOn = true;
      continue;
    }
    double from = node._time, to = from + double(seconds) * Speed, length = node.Clip->Length();
    if (!node.Clip->IsLoop()) {
      // A clip of 1 second that reaches 0.999995 is put at 1, so it counts as finished now and not
      // a frame later.
      if (Speed > 0 && to > length - endTolerance) to = std::max(to, length);
      if (Speed < 0 && to < endTolerance) to = std::min(to, 0.0);
    }
    if (node.Weight > 0) Animations::PassEvents(*_root, node.Clip, from, to, node._begins);
    if (to != from) node._begins = false;  // at time scale 0 it is still to begin
    node._time = to;
    goesOn |= node.Clip->IsLoop() || (Speed >= 0 ? to < length : to > 0);
  }
  return goesOn;
}

void ClipGraph::Pose() {
  float sum = 0;
  for (auto& node : Nodes) sum += node.Clip ? node.Weight : 0;
  _shares.clear();
  for (auto& node : Nodes) {
    if (!node.Clip || node.Weight <= 0) continue;
    // Weights 1 and 3 become shares 0.25 and 0.75.
    _shares.push_back({node._binding, node.Clip->MomentAt(node._time), node.Weight / sum});
  }
  _rig.Pose(_shares);
}

void ClipGraph::PoseAnew() {
  _rig.Refresh();
  _rig.Forget();
  Pose();
}
