/*
 * Leads one layer through its states and tells the rig how much each clip counts. `Advance` picks
 * a transition by the time and values the last frame left, then moves all playing states on, notes
 * their events and drops those that are covered. `AddShares` afterwards splits the layer among the
 * states and their blended clips. Times are kept in lengths of a state, so clips of different
 * lengths stay in step within a blend.
 */
#include "engine/animation/AnimatorLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animations.h"

using Kind = AnimatorController::ParameterKind;

namespace {
constexpr float emptyLength = 1;   // of a state without a clip
constexpr double rounding = 1e-6;  // sums of frames may fall short of a round by a hair

bool Holds(const AnimatorController::Condition& condition, double value) {
  using Test = AnimatorController::Condition::Test;
  switch (condition.How) {
    case Test::Is: return float(value) == condition.Value;
    case Test::Not: return float(value) != condition.Value;
    case Test::Above: return value > condition.Value;
    case Test::Below: return value < condition.Value;
  }
  return false;
}
}  // namespace

AnimatorLayer::AnimatorLayer(const AnimatorController& controller, int32_t index)
    : Weight(controller.Layers()[index].Weight),
      _controller(&controller),
      _layer(&controller.Layers()[index]),
      _index(index) {
  // The first state begins without a fade and so covers fully, which `Advance` and `AddShares`
  // rely on.
  Begin(0, 0);
}

// ---- From state to state

bool AnimatorLayer::Advance(float seconds, std::vector<AnimatorValue>& values, Node& node) {
  const Transition* transition = FindTransition(values);
  // With speed 1.2, a `SpeedBy` value of 1.5 and a length of 0.9 seconds this is 1.8 / 0.9 = 2
  // lengths a second.
  auto pace = [&](const State& state) {  // lengths of the state a second
    const double speed = state.SpeedBy >= 0 ? state.Speed * float(values[state.SpeedBy].Value) : state.Speed;
    return speed / Length(state, values);
  };
  // The last frame has gone beyond the end of a state that only waited for that. The next one begins with the rest, or
  // each blow of a quick row would be late by half a frame.
  double rest = 0;
  if (transition && transition->After && transition->Conditions.empty()) {
    const Playing& last = _playing.back();
    // If `After` is 0.9, the time 0.96 and the pace 2, the state ran 0.03 seconds too long. It is
    // never more than this frame's time, and a state that stands still or runs backwards gives no
    // rest, which also avoids a division by zero.
    if (pace(*last.State) > 0) rest = std::min<double>(seconds, (last.Time - *transition->After) / pace(*last.State));
  }
  if (transition) {
    for (auto& condition : transition->Conditions) {
      // Only marked here: the value stays set for the layers still to come, and the animator
      // clears it after the last one.
      if (_controller->Parameters()[condition.Parameter].Kind == Kind::Trigger)
        values[condition.Parameter].IsUsed = true;
    }
    Begin(transition->To, transition->Fade);
  }
  for (auto& playing : _playing) {
    const State& state = *playing.State;
    double from = playing.Time;
    playing.Time += (&playing == &_playing.back() ? seconds + rest : seconds) * pace(state);
    // A time of 0.9999995 becomes 1, so that an event or transition at the end isn't a frame late.
    if (double round = std::ceil(playing.Time); round - playing.Time < rounding) playing.Time = round;
    // With a fade of 0.2 seconds, a frame of 0.05 adds a quarter.
    if (playing.Fade > 0) playing.Covers = std::min(1.0f, playing.Covers + seconds / playing.Fade);

    // Of a blend, the clip that is seen most speaks for all: otherwise each step would be heard twice.
    if (const Motion* motion = BlendOf(state, values).Motions[0]) {
      auto& clip = _controller->Clips()[motion->Clip];
      Animations::PassEvents(node, clip, from * clip->Length(), playing.Time * clip->Length(), playing.Begins);
    }
    // A state that hasn't moved yet still begins, or an event at its very start would be lost.
    if (playing.Time != from) playing.Begins = false;
  }
  size_t hidden = _playing.size() - 1;  // by the last one that covers all; the first one does
  while (_playing[hidden].Covers < 1) --hidden;
  // What lies under a full cover can't be seen any more. The state that is now first covers fully,
  // which ends the search above the next time.
  _playing.erase(_playing.begin(), _playing.begin() + ptrdiff_t(hidden));
  return transition;
}

const AnimatorLayer::Transition* AnimatorLayer::FindTransition(const std::vector<AnimatorValue>& values) const {
  // The latest state decides even during a fade, so a change can be interrupted by another.
  const State* state = _playing.back().State;
  for (auto& transition : _layer->FromAny) {
    if (!IsOpen(transition, values)) continue;
    // A flag that stays set would start the same state again and again.
    bool hasTrigger = std::ranges::any_of(transition.Conditions, [this](auto& condition) {
      return _controller->Parameters()[condition.Parameter].Kind == Kind::Trigger;
    });
    if (hasTrigger || &_layer->States[transition.To] != state) return &transition;
  }
  for (auto& transition : state->Transitions) {
    if (IsOpen(transition, values)) return &transition;
  }
  return nullptr;
}

bool AnimatorLayer::IsOpen(const Transition& transition, const std::vector<AnimatorValue>& values) const {
  // A transition with neither `After` nor conditions is open at once.
  if (transition.After && _playing.back().Time < *transition.After) return false;
  return std::ranges::all_of(transition.Conditions,
                             [&](auto& condition) { return Holds(condition, values[condition.Parameter].Value); });
}

void AnimatorLayer::Begin(int32_t state, float fade) {
  static int64_t lastNumber = 0;
  // Without a fade nothing before remains visible. With one, the old states stay below and the new
  // one starts at a cover of 0, even if it is the same state again.
  if (fade <= 0) _playing.clear();
  _playing.push_back({&_layer->States[state], ++lastNumber});
  if (fade > 0) _playing.back().Covers = 0;
  _playing.back().Fade = fade;
}

const AnimatorLayer::Playing* AnimatorLayer::Find(int64_t number) const {
  auto found = std::ranges::find(_playing, number, &Playing::Number);
  return found == _playing.end() ? nullptr : &*found;
}

// ---- Poses

AnimatorLayer::Blend AnimatorLayer::BlendOf(const State& state, const std::vector<AnimatorValue>& values) {
  Blend blend;
  if (state.Motions.empty()) return blend;
  const Motion* last = &state.Motions.back();
  const Motion* next = &state.Motions.front();
  double value = state.BlendBy >= 0 ? values[state.BlendBy].Value : 0;
  while (next != last && next->At < value) ++next;
  // One motion plays alone at or below the first place, exactly on a place, and beyond the last.
  // This expects the motions in ascending order of `At`.
  if (next == &state.Motions.front() || next->At <= value) return {{next, nullptr}, {1, 0}};
  const Motion* before = next - 1;
  float part = InverseLerp(before->At, next->At, float(value));
  // With Idle at 0 and Run at 1, a value of 0.3 gives Idle 0.7 and Run 0.3; 0.8 gives Run 0.8
  // first, then Idle 0.2. `Advance` takes events from the first.
  if (part > 0.5f) return {{next, before}, {part, 1 - part}};
  return {{before, next}, {1 - part, part}};
}

float AnimatorLayer::Length(const State& state, const std::vector<AnimatorValue>& values) const {
  Blend blend = BlendOf(state, values);
  float length = 0;
  for (int i = 0; i < 2; ++i) {
    if (blend.Motions[i]) length += blend.Weights[i] * _controller->Clips()[blend.Motions[i]->Clip]->Length();
  }
  // Never 0, since `Advance` divides by it. Clips of 2 and 1 seconds with parts 0.7 and 0.3 make
  // 1.7.
  return length > 0 ? length : emptyLength;
}

void AnimatorLayer::AddShares(const std::vector<AnimatorValue>& values, const std::vector<int32_t>& bindings,
                              std::vector<AnimationRig::Share>& shares) const {
  if (Weight <= 0) return;
  float uncovered = 1;
  for (size_t i = _playing.size(); i-- > 0;) {
    const Playing& playing = _playing[i];
    // From the latest down, each state takes its part of what is left, and the first takes the
    // remainder so that the sum is 1. Covers of 0.5 for the latest and 0.4 for the one before give
    // 0.5, 0.2 and 0.3.
    float weight = uncovered * (i == 0 ? 1 : playing.Covers);
    uncovered -= weight;
    Blend blend = BlendOf(*playing.State, values);
    for (int part = 0; part < 2; ++part) {
      const Motion* motion = blend.Motions[part];
      if (!motion || weight * blend.Weights[part] <= 0) continue;
      auto& clip = _controller->Clips()[motion->Clip];
      shares.push_back({bindings[motion->Clip], clip->MomentAt(playing.Time * clip->Length()),
                        weight * blend.Weights[part], _index, Weight});
    }
  }
}
