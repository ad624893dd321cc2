#pragma once
#include <vector>

#include "engine/animation/AnimationRig.h"
#include "engine/animation/AnimatorController.h"

/// A parameter's present value; a float and a whole number both fit exactly.
struct AnimatorValue {
  double Value = 0;
  float Velocity = 0;   ///< Of a damped float.
  bool IsUsed = false;  ///< A trigger that has changed a state in this frame.
};

/// One layer of an animator on its way through its states.
///
/// While states fade into each other, all of them play on: the last one covers those before it by the part of its fade
/// that has gone. So a change may come at any time without a jump.
class AnimatorLayer {
public:
  struct Playing {
    const AnimatorController::State* State;
    int64_t Number = 0;  ///< Unlike that of any other state that ever began.
    double Time = 0;     ///< In lengths of the state.
    float Fade = 0;      ///< In seconds.
    float Covers = 1;
    bool Begins = true;
  };

  AnimatorLayer(const AnimatorController& controller, int32_t index);

  /// Takes one transition at most, marking the triggers that it used, and then moves on. True where a state begins.
  bool Advance(float seconds, std::vector<AnimatorValue>& values, Node& node);
  void AddShares(const std::vector<AnimatorValue>& values, const std::vector<int32_t>& bindings,
                 std::vector<AnimationRig::Share>& shares) const;

  /// What a fade leads away from, or the only state.
  const Playing& Current() const { return IsFading() ? _playing[_playing.size() - 2] : _playing.back(); }
  /// What a fade leads to; null without one.
  const Playing* Next() const { return IsFading() ? &_playing.back() : nullptr; }
  bool IsFading() const { return _playing.size() > 1; }
  const Playing& Latest() const { return _playing.back(); }
  /// Null when the state of this number has been left for good.
  const Playing* Find(int64_t number) const;
  float Length(const AnimatorController::State& state, const std::vector<AnimatorValue>& values) const;

  float Weight;

private:
  using State = AnimatorController::State;
  using Transition = AnimatorController::Transition;
  using Motion = AnimatorController::Motion;

  /// The motions that play, with their parts; two at most, the greater one first.
  struct Blend {
    const Motion* Motions[2] = {nullptr, nullptr};
    float Weights[2] = {0, 0};
  };
  static Blend BlendOf(const State& state, const std::vector<AnimatorValue>& values);

  const Transition* FindTransition(const std::vector<AnimatorValue>& values) const;
  bool IsOpen(const Transition& transition, const std::vector<AnimatorValue>& values) const;
  void Begin(int32_t state, float fade);

  const AnimatorController* _controller;  // which the animator holds
  const AnimatorController::Layer* _layer;
  int32_t _index;
  std::vector<Playing> _playing;  // the latest last; never empty
};
