#pragma once
#include <optional>

#include "engine/animation/Animations.h"
#include "engine/animation/AnimatorLayer.h"

/// Moves its node and all below it through the states of a controller, as parameters say.
///
/// - Names may be given as texts or as `NameHash`; those that the controller lacks are ignored.
/// - What is set acts at the next animation phase, never at once. A trigger stays set until a change of state uses it.
/// - Each activation starts with the first states and with flags and triggers at their defaults; numbers stay, also
///   those set while the node was inactive. An inactive animator takes no triggers. Another controller starts the same
///   way and keeps the numbers that it knows.
class Animator : public AnimatedComponent {
  Asset<AnimatorController> _controller;
  float _speed = 1;
  Clock _clock = Clock::Game;
  FIELDS(_controller, _speed, _clock)

public:
  /// A state that plays.
  struct StateInfo {
    NameHash Name, Path;       ///< Of "Attack" and of "Base.Attack"; 0 where there is no state.
    float NormalizedTime = 0;  ///< 1 when it has played once; goes on from there.
    float Length = 0;          ///< In seconds, at speed 1.
  };

  Ref<AnimatorController> Controller() const { return _controller; }
  void SetController(Ref<AnimatorController> controller);

  void SetTrigger(NameHash name);
  void ResetTrigger(NameHash name);
  void SetBool(NameHash name, bool value);
  int32_t GetInt(NameHash name) { return int32_t(Value(name)); }
  void SetInt(NameHash name, int32_t value);
  float GetFloat(NameHash name) { return float(Value(name)); }
  void SetFloat(NameHash name, float value);
  /// Goes some way towards the value: called each frame, it is there after about `seconds`.
  void SetFloat(NameHash name, float value, float seconds, float delta);

  /// 0 freezes everything.
  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = std::max(0.0f, speed); }
  void SetClock(Clock clock) { _clock = clock; }

  /// The state that plays; during a change the one that it leads away from.
  StateInfo CurrentState(int32_t layer = 0) const;
  /// The state that a change leads to; without a change none, whose name is 0.
  StateInfo NextState(int32_t layer = 0) const;

  /// Ends when the state at hand has played once or was left. Like the next one, after `limit` seconds of the
  /// animator's time at the latest, and at once where the animator is inactive or has no controller.
  Task<> StateEnd(int32_t layer = 0, float limit = 5);
  /// Ends when the state that comes next, say by a trigger set just now, has played once or was left.
  Task<> NextStateEnd(int32_t layer = 0, float limit = 5);

protected:
  void OnEnable() override;

private:
  bool Animate() override;
  void Prepare();
  void Begin();
  void Pose();
  double Value(NameHash name);
  AnimatorValue* Find(NameHash name);
  const AnimatorLayer* Layer(int32_t layer) const;
  StateInfo InfoOf(const AnimatorLayer& layer, const AnimatorLayer::Playing* playing) const;
  Task<> Played(int32_t layer, int64_t number, bool isNext, float limit);

  Ref<AnimatorController> _prepared;  // whose parameters and states these are:
  std::vector<AnimatorValue> _values;
  std::vector<AnimatorLayer> _layers;  // none before the first activation
  std::vector<int32_t> _bindings;      // of its clips
  std::vector<AnimationRig::Share> _shares;
  std::optional<AnimationRig> _rig;
};
