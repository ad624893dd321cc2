/*
 * Drives a rig from a controller: setters change the parameter values, and each animation phase
 * lets the layers advance by them, clears the triggers used and poses the rig with the shares of
 * all layers. Values, layers and bindings match the controller by index, so `Prepare` rebuilds or
 * empties them together when it changes. `Begin` restarts the states on each activation. The
 * waiting tasks watch the layers frame by frame, recognising a state by its number.
 */
#include "engine/animation/Animator.h"

#include "engine/core/Waits.h"

using Kind = AnimatorController::ParameterKind;

// ---- Controller

/// Makes room for the controller's parameters. Prefabs set the field itself.
void Animator::Prepare() {
  if (_prepared == _controller) return;
  // The old controller is held to the end, since its parameters tell what the old values mean.
  // Without one there are no old values either, so `old` isn't touched while null.
  auto old = std::exchange(_prepared, _controller);
  auto oldValues = std::exchange(_values, {});
  _layers.clear();
  _bindings.clear();
  if (!_controller) return;
  for (auto& parameter : _controller->Parameters()) {
    AnimatorValue& value = _values.emplace_back(parameter.Default);
    for (size_t i = 0; i < oldValues.size(); ++i) {
      auto& known = old->Parameters()[i];
      // Both name and kind must match: a float "Speed" doesn't hand its number to a bool "Speed".
      if (known.Hash == parameter.Hash && known.Kind == parameter.Kind) value = oldValues[i];
    }
  }
}

void Animator::SetController(Ref<AnimatorController> controller) {
  if (_controller == controller) return;
  _controller = controller;
  if (IsActive()) Begin();
}

void Animator::OnEnable() {
  Begin();
  Run();
}

/// Everything as it starts, but for the numbers.
void Animator::Begin() {
  Prepare();
  if (!_controller) return;
  auto& parameters = _controller->Parameters();
  for (size_t i = 0; i < parameters.size(); ++i) {
    // Relies on the order of `ParameterKind`, where flags and triggers come after the numbers.
    if (parameters[i].Kind >= Kind::Bool) _values[i].Value = parameters[i].Default;
  }
  if (!_rig) _rig.emplace(GetNode());
  _rig->Refresh();
  _rig->Forget();
  _bindings.clear();
  for (auto& clip : _controller->Clips()) _bindings.push_back(_rig->Bind(clip));
  _layers.clear();
  for (size_t i = 0; i < _controller->Layers().size(); ++i) _layers.emplace_back(*_controller, int32_t(i));
  // Poses at once, so that the node doesn't show its old pose until the next animation phase.
  Pose();
}

bool Animator::Animate() {
  // Returning false takes the animator off the list; `OnEnable` lists it again.
  if (!IsActive()) return false;
  float seconds = Time::Delta(_clock) * _speed;
  for (auto& layer : _layers) {
    // A new state shows itself even where it equals the last one: code may have hidden what it brings. During a fade,
    // flags are still those of the old one, and not to be written again.
    if (layer.Advance(seconds, _values, GetNode())) _rig->Forget(!layer.IsFading());
  }
  // Only now, so that one trigger can change several layers.
  for (auto& value : _values) {
    if (std::exchange(value.IsUsed, false)) value.Value = 0;
  }
  Pose();
  return IsActive();
}

void Animator::Pose() {
  if (!_rig) return;
  _shares.clear();
  for (auto& layer : _layers) layer.AddShares(_values, _bindings, _shares);
  _rig->Pose(_shares);
}

// ---- Parameters

AnimatorValue* Animator::Find(NameHash name) {
  // Makes values available before the first activation, and after a prefab has set the controller
  // field.
  Prepare();
  if (!_controller) return nullptr;
  auto& parameters = _controller->Parameters();
  for (size_t i = 0; i < parameters.size(); ++i) {
    if (parameters[i].Hash == name) return &_values[i];
  }
  return nullptr;
}

double Animator::Value(NameHash name) {
  auto* value = Find(name);
  return value ? value->Value : 0;
}

void Animator::SetTrigger(NameHash name) {
  CatchUp();
  if (IsActive()) SetBool(name, true);
}
void Animator::ResetTrigger(NameHash name) { SetBool(name, false); }

void Animator::SetBool(NameHash name, bool value) {
  CatchUp();
  if (auto* found = Find(name)) found->Value = value;
}
void Animator::SetInt(NameHash name, int32_t value) {
  if (auto* found = Find(name)) found->Value = value;
}
void Animator::SetFloat(NameHash name, float value) {
  // Replaces the velocity with 0 too, so that a damped approach later starts from rest.
  if (auto* found = Find(name)) *found = {value};
}
void Animator::SetFloat(NameHash name, float value, float seconds, float delta) {
  auto* found = Find(name);
  // The velocity is carried from call to call in the parameter itself.
  if (found) found->Value = SmoothDamp(float(found->Value), value, found->Velocity, seconds, delta);
}

// ---- States

const AnimatorLayer* Animator::Layer(int32_t layer) const {
  return layer >= 0 && layer < int32_t(_layers.size()) ? &_layers[layer] : nullptr;
}

Animator::StateInfo Animator::InfoOf(const AnimatorLayer& layer, const AnimatorLayer::Playing* playing) const {
  if (!playing) return {};
  auto& state = *playing->State;
  return {state.Hash, state.PathHash, float(playing->Time), layer.Length(state, _values)};
}

Animator::StateInfo Animator::CurrentState(int32_t layer) const {
  auto* found = Layer(layer);
  return found ? InfoOf(*found, &found->Current()) : StateInfo();
}

Animator::StateInfo Animator::NextState(int32_t layer) const {
  auto* found = Layer(layer);
  return found ? InfoOf(*found, found->Next()) : StateInfo();
}

Task<> Animator::StateEnd(int32_t layer, float limit) {
  CatchUp();
  auto* found = Layer(layer);
  // Numbers of states start at 1, so 0 matches none.
  return Played(layer, found ? found->Current().Number : 0, false, limit);
}

Task<> Animator::NextStateEnd(int32_t layer, float limit) {
  CatchUp();
  auto* found = Layer(layer);
  // During a fade the latest state is the one it leads to, so the wait is for the state after
  // that.
  return Played(layer, found ? found->Latest().Number : 0, true, limit);
}

/// Waits for the state of this number or, if asked, first for the one that comes after it.
Task<> Animator::Played(int32_t layer, int64_t number, bool isNext, float limit) {
  // Time is scaled like the animation itself: at speed 0 neither the state nor the limit comes
  // nearer.
  for (float elapsed = 0; elapsed <= limit; elapsed += Time::Delta(_clock) * _speed) {
    auto* found = IsActive() ? Layer(layer) : nullptr;
    if (!found) co_return;
    if (isNext && found->Latest().Number != number) {
      number = found->Latest().Number;
      isNext = false;
    }
    auto* playing = found->Find(number);
    // A state that is being faded out is still found, so it counts as left only when it is covered
    // entirely, unless it reaches its end first.
    if (!isNext && (!playing || playing->Time >= 1)) co_return;
    co_await NextFrame();
  }
}
