/*
 * Turns calls such as attack, flinch, phase change or death into parameters and triggers of one
 * animator, and lets callers wait for the motion that follows. `Initialize` must find the animator
 * first; until then the setters do nothing. `ChangeAnimator` swaps the controller and then reads
 * from its clips what the dash, jump and stun calls rely on. A new motion clears the leftovers of
 * the last one before it sets its own trigger, with `_triggersForClear` remembering which triggers
 * may be taken back.
 */
#include "battle/character/CharacterAnimation.h"

#include <algorithm>
#include <cctype>

#include "base/App.h"
#include "base/motion/WaitForAnimatorTransition.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/EquipEnums.h"

namespace {
/// In the order of `E_AnimationName`.
constexpr std::array clipSlotNames{"DefaultAttack01",
                                   "DefaultAttack02",
                                   "DefaultAttack03",
                                   "DefaultAttack04",
                                   "DefaultAttackNormal_1",
                                   "DefaultAttackNormal_2",
                                   "DefaultAttackNormal_3",
                                   "DefaultDamage",
                                   "DefaultRun",
                                   "DefaultStun",
                                   "Spell",
                                   "Buff",
                                   "DashAttack"};

// Takes unsigned chars because `std::tolower` is undefined for negative values, which a plain char
// above 127 can be.
bool IsSameLetter(unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); }

/// A node's children come before anything below them.
Handle<Node> FindBone(const Node& node, std::string_view name) {
  if (auto bone = node.Child(name)) return bone;
  for (auto& child : node.Children()) {
    if (auto bone = FindBone(*child, name)) return bone;
  }
  return nullptr;
}
}  // namespace

void CharacterAnimation::Initialize(Handle<Node> parent) {
  _parent = std::move(parent);
  _release = false;
  if (!_animator) _animator = Get<Animator>();
  // `InitClip` uses the animator unchecked, so nothing below may run without one.
  if (!_animator) return;
  SetBool("IsDead", false);
  _animationSpeed = 1;
  InitClip();
}

Task<> CharacterAnimation::ChangeAnimator(std::string animation, std::string modelSuffix) {
  // Loads can overlap, and only the latest request may set its controller. If call 1 is still
  // loading when call 2 starts, the counter stands at 2, and call 1 gives up after its load,
  // whichever finishes first.
  int32_t request = ++_controllerRequests;
  std::string path = "Animator/" + animation;
  auto controller = co_await App::Loader()->LoadAsync<AnimatorController>(path + modelSuffix);
  if (!controller && !modelSuffix.empty()) controller = co_await App::Loader()->LoadAsync<AnimatorController>(path);
  if (request != _controllerRequests || !_animator) co_return;
  if (!controller) co_return LogWarning(Format("There is no controller {0}", path));

  _animator->SetController(controller);
  // These read the clips of the controller just set, so they have to follow `SetController`. The
  // dash clip must be named exactly "dash" in either case, while for the jump the first clip that
  // contains "jump" decides.
  _isExistDash = bool(GetAnimation("dash", false));
  auto jump = GetAnimation("jump", true);
  _isExistJumpEvent = jump && std::ranges::count(jump->Events(), "OnJumpStartEvent", &AnimationEvent::Function) > 0;
  InitClip();
}

void CharacterAnimation::InitClip() {
  // Emptied first, so that no clip of the former controller lingers. A slot is filled only where
  // the controller overrides the clip of that name; the others stay null, which gives them the
  // length 1 and makes `IsExistStun` false for the stun.
  _clips = {};
  auto controller = _animator->Controller();
  if (!controller) return;
  for (size_t slot = 0; slot < _clips.size(); ++slot) {
    auto found = std::ranges::find_if(controller->Overrides(), [&](const AnimatorController::Override& pair) {
      return pair.Base && pair.Base->Name() == clipSlotNames.at(slot);
    });
    if (found != controller->Overrides().end()) _clips[slot] = found->Replacement;
  }
}

// ---- Parameters

bool CharacterAnimation::HasParameter(NameHash name) const {
  auto controller = _animator ? _animator->Controller() : nullptr;
  return controller && std::ranges::any_of(controller->Parameters(), [&](auto& known) { return known.Hash == name; });
}

void CharacterAnimation::SetFloat(NameHash name, float value) {
  if (_animator) _animator->SetFloat(name, value);
}

void CharacterAnimation::SetBool(NameHash name, bool value) {
  if (_animator) _animator->SetBool(name, value);
}

void CharacterAnimation::SetInt(NameHash name, int32_t value) {
  if (_animator) _animator->SetInt(name, value);
}

void CharacterAnimation::SetTrigger(NameHash name, bool clearAdd) {
  // An inactive animator gets no trigger, and none is noted for clearing either.
  if (!IsPlaying()) return;
  _animator->SetTrigger(name);
  // Each name is kept once, however often it is triggered before the next clearing.
  if (clearAdd && std::ranges::count(_triggersForClear, name.Value, &NameHash::Value) == 0)
    _triggersForClear.push_back(name);
}

void CharacterAnimation::ClearAnimationValues() {
  if (!IsPlaying()) return;
  Dash(false);
  AttackNormal(false);
  SetBool("SkillLoop", false);
  ClearTriggers();
}

void CharacterAnimation::ClearTriggers() {
  if (!_animator) return;
  for (NameHash trigger : _triggersForClear) _animator->ResetTrigger(trigger);
  _triggersForClear.clear();
}

// ---- Walking and states

void CharacterAnimation::Idle() {
  ClearLocomotionSpeed();
  ClearAnimationValues();
}

void CharacterAnimation::SetLocomotionSpeed(float rate) {
  constexpr NameHash locomotionSpeed = "LocomotionSpeed";
  // The raw rate is kept for `IsRun`, so an added offset alone doesn't count as running. The
  // animator gets the adjusted one: with a multiplier of 2 and 0.5 added, rate 1 becomes 2.5,
  // approached with a damping of 0.2 seconds.
  _locomotionSpeed = rate;
  if (_animator) _animator->SetFloat(locomotionSpeed, _locomotionMultiply * rate + _locomotionAdd, 0.2f, Time::Delta());
}

void CharacterAnimation::SetLocomotionCustom(float multiply, float add) {
  _locomotionMultiply = multiply;
  _locomotionAdd = add;
}

void CharacterAnimation::UI() {
  // Not noted for clearing, so the clearing right after leaves this trigger set.
  SetTrigger("UI", false);
  ClearAnimationValues();
}

void CharacterAnimation::Dash(bool on) {
  // Stays without effect until `ChangeAnimator` has found a dash clip.
  if (_isExistDash) SetBool("Dash", on);
}

void CharacterAnimation::SkillLoop(int32_t type, bool enable) {
  if (enable) SetTrigger("SkillLoopTrigger", false);
  SetBool("SkillLoop", enable);
  SetInt("SkillLoopType", type);
}

void CharacterAnimation::Damage(float speed, bool canCancel) {
  // Clearing comes before the new trigger; the other way round, a cancellable "Damage" would be
  // taken back at once.
  ClearAnimationValues();
  ClearLocomotionSpeed();
  SetFloat("DamageSpeed", speed);
  SetTrigger("Damage", canCancel);
}

void CharacterAnimation::Stun(bool stun) { IsExistStun() ? SetBool("Stun", stun) : Damage(1, true); }

void CharacterAnimation::SetWeaponAnimation(E_WeaponType weapon) {
  if (!_animator || _animator->GetInt("Weapon") == int32_t(weapon)) return;
  SetInt("Weapon", weapon == E_WeaponType::Bow ? 0 : int32_t(weapon));
  SetTrigger("ChangeWeapon", false);
}

void CharacterAnimation::SetPhase(int32_t index) {
  if (!_animator || _animator->GetInt("Phase") == index) return;
  // The clearing happens even for a controller without phases; only the number and the trigger
  // need the parameter.
  ClearAnimationValues();
  if (!HasParameter("Phase")) return;
  SetInt("Phase", index);
  SetTrigger("ChangePhase", false);
}

// ---- Speed

void CharacterAnimation::SetAnimationSpeed(float speed) {
  _animationSpeed = speed;
  // Sends the new speed through the freeze state. Set to 1.5 while frozen, the animator still gets
  // 0, and `Freeze(false)` later gives it 1.5.
  Freeze(_isFreeze);
}

void CharacterAnimation::Freeze(bool on) {
  _isFreeze = on;
  if (_animator) _animator->SetSpeed(on ? 0 : _animationSpeed);
}

void CharacterAnimation::SetUpdateMode(Clock clock) {
  if (_animator) _animator->SetClock(clock);
}

// ---- Plays

Task<> CharacterAnimation::AttackAsync(int32_t attack) {
  // This is no coroutine: the trigger is set during the call itself, and the returned task only
  // waits. `SetTriggerAsync`, `DashAttackAsync` and `ReviveAsync` work the same way.
  SetTrigger("Attack", false);
  SetInt("AttackType", attack);
  return WaitForAnimatorTransition(_animator);
}

void CharacterAnimation::Attack(NameHash trigger) {
  ClearAnimationValues();
  SetTrigger(trigger, true);
}

Task<> CharacterAnimation::SetTriggerAsync(NameHash trigger) {
  Attack(trigger);
  return WaitForAnimatorTransition(_animator);
}

Task<> CharacterAnimation::DashAttackAsync() {
  SetTrigger("DashAttack", false);
  return WaitForAnimatorTransition(_animator);
}

Task<> CharacterAnimation::SummonAsync() {
  Attack("Summon");
  _subjectSummonStart.Send();
  co_await WaitForAnimatorTransition(_animator);
  // Waited for only after the transition, since an animator that hasn't left "Locomotion" yet
  // would end this wait at once.
  co_await AwaitState({"Locomotion"});
}

Task<> CharacterAnimation::DieAsync(float exceptionTime) {
  ClearAnimationValues();
  // Once released, the values are still cleared, but no death is played.
  if (_release || !_animator) co_return;
  SetTrigger("Dead", false);
  SetBool("IsDead", true);
  for (float elapsed = 0;;) {
    co_await NextFrame();
    elapsed += Time::Delta();
    // Checked anew after each frame, as the release or the loss of the animator can happen during
    // the wait. The limit itself still counts as within: with `exceptionTime` 2 and frames of 0.5
    // seconds, the fifth frame ends it.
    if (_release || elapsed > exceptionTime || !_animator) co_return;
    auto state = _animator->CurrentState();
    if (state.Name == NameHash("Dead") && state.NormalizedTime >= 1) co_return;
  }
}

Task<> CharacterAnimation::ReviveAsync() {
  ClearAnimationValues();
  SetBool("IsDead", false);
  SetTrigger("Revive", false);
  return WaitForAnimatorTransition(_animator);
}

Task<> CharacterAnimation::AwaitState(std::vector<NameHash> states, std::function<bool()> cancel) {
  // The condition carries its own copies of the animator's handle, the states and the elapsed
  // time, and doesn't touch this component.
  return Until(
      [animator = _animator, states = std::move(states), cancel = std::move(cancel), elapsed = 0.0f]() mutable {
        if (cancel && cancel()) return true;
        // While the game's time stands still its delta would add nothing, so real time counts then
        // and the 5 seconds still run out.
        elapsed += Time::Delta(Time::Scale() > 0 ? Clock::Game : Clock::Real);
        if (elapsed > 5 || !animator) return true;
        // The next state counts too, so the wait ends when the transition begins, not when it is
        // complete.
        NameHash next = animator->NextState().Name, current = animator->CurrentState().Name;
        return std::ranges::any_of(states, [&](NameHash state) { return state == next || state == current; });
      });
}

// ---- Clips and bones

Ref<AnimationClip> CharacterAnimation::GetAnimation(std::string_view name, bool isContain) const {
  auto controller = _animator ? _animator->Controller() : nullptr;
  if (!controller) return nullptr;
  for (auto& clip : controller->Clips()) {
    if (!clip) continue;
    // The empty name needs its own test: a search for nothing returns an empty range, which looks
    // the same as no match. With `isContain` it therefore takes the first clip there is; otherwise
    // "jump" finds "Hero_Jump_Start".
    bool matches = isContain ? name.empty() || !std::ranges::search(clip->Name(), name, IsSameLetter).empty()
                             : std::ranges::equal(clip->Name(), name, IsSameLetter);
    if (matches) return clip;
  }
  return nullptr;
}

float CharacterAnimation::GetAnimationLength(std::string_view name) const {
  // A part of the name is enough, and among several matches the controller's order decides.
  auto clip = GetAnimation(name, true);
  return clip ? clip->Length() : 1;
}

float CharacterAnimation::GetAnimationLength(E_AnimationName name) const {
  auto& clip = _clips.at(size_t(name));
  return clip ? clip->Length() : 1;
}

Handle<Node> CharacterAnimation::GetBone(std::string_view name) {
  if (name.empty()) return nullptr;
  // A bone of a weapon goes with it, and is searched anew.
  if (auto known = _cachedBones.find(name); known != _cachedBones.end() && known->second) return known->second;
  Handle<Node> bone = FindBone(GetNode(), name);
  // The own node is stored for unknown names as well, so repeated events don't walk the whole tree
  // again.
  return _cachedBones[std::string(name)] = bone ? bone : &GetNode();
}
