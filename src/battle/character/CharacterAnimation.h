#pragma once
#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/animation/AnimationReceiver.h"
#include "engine/animation/Animator.h"

enum class E_WeaponType : int32_t;

/// Drives the animator on its node by the names that all characters' controllers share, and tells the events of the
/// clips as streams: shots, summons and lunges come when the motion says so. Parameters that a controller lacks are
/// ignored, and without an animator nothing happens. Every wait ends by itself, after 5 seconds at the latest.
class CharacterAnimation : public Component, public AnimationReceiver {
public:
  /// The clips that an overriding controller may replace; the base controller's are named like the members.
  enum class E_AnimationName {
    DefaultAttack01,
    DefaultAttack02,
    DefaultAttack03,
    DefaultAttack04,
    DefaultAttackNormal_1,
    DefaultAttackNormal_2,
    DefaultAttackNormal_3,
    DefaultDamage,
    DefaultRun,
    DefaultStun,
    Spell,
    Buff,
    DashAttack
  };

  void Initialize(Handle<Node> parent);
  /// Takes "Animator/" + animation + suffix, else the one without the suffix; where neither exists it keeps its own.
  Task<> ChangeAnimator(std::string animation, std::string modelSuffix);
  /// Waits for a death end at once, until the next `Initialize`.
  void ReleaseAnimation() { _release = true; }
  const Handle<Animator>& GetAnimator() const { return _animator; }
  const Handle<Node>& Parent() const { return _parent; }
  void SetParent(Handle<Node> parent) { _parent = std::move(parent); }

  // Walking.
  void Idle();
  void Run(float rate) { SetLocomotionSpeed(rate); }
  /// Eases towards the rate: call it each frame.
  void SetLocomotionSpeed(float rate);
  /// Later rates are multiplied and raised by these.
  void SetLocomotionCustom(float multiply, float add);
  void ClearLocomotionSpeed() { SetFloat("LocomotionSpeed", _locomotionAdd); }
  bool IsRun() const { return _locomotionSpeed > 0; }
  void SetMoveSpeed(float speed) { SetFloat("MoveSpeed", speed); }
  float GetMoveSpeed() const { return GetFloat("MoveSpeed"); }

  // States.
  void UI();
  void Dash(bool on);
  void AttackNormal(bool on) { SetBool("AttackNormal", on); }
  bool IsAttackNormal() const { return GetFloat("AttackNormal") != 0; }
  void SkillLoop(int32_t type, bool enable);
  void Damage(float speed, bool canCancel);
  /// Without a clip for it, its start and its end both play the flinch.
  void Stun(bool stun);
  void SetWeaponAnimation(E_WeaponType weapon);
  void SetPhase(int32_t index);
  /// With `clearAdd` the next clearing takes it back, where it is still unused.
  void SetTrigger(NameHash name, bool clearAdd);
  /// Ends dash, normal attack and skill loop, and clears the triggers.
  void ClearAnimationValues();
  void ClearTriggers();

  // Speeds.
  void SetFloat(NameHash name, float value);
  void SetAttackSpeed(float rate, int32_t index) { SetFloat("AttackSpeed" + std::to_string(index), rate); }
  float GetAttackSpeed() const { return GetFloat("AttackSpeed"); }
  void SetDashAttackSpeed(float speed) { SetFloat("DashAttackSpeed", speed); }
  void SetSummonSpeed(float speed) { SetFloat("SummonSpeed", speed); }
  /// Of everything; while it is frozen, from the thaw on.
  void SetAnimationSpeed(float speed);
  void Freeze(bool on);
  void SetUpdateMode(Clock clock);

  // Plays. Each ends when the state that it leads to has played once or was left.
  Task<> AttackAsync(int32_t attack);
  Task<> AttackAsync(NameHash trigger) { return SetTriggerAsync(trigger); }
  void Attack(NameHash trigger);
  Task<> SetTriggerAsync(NameHash trigger);
  Task<> JumpAsync(NameHash trigger) { return SetTriggerAsync(trigger); }
  Task<> SpecialAnimationAsync(int32_t index) { return SetTriggerAsync("Special" + std::to_string(index)); }
  Task<> DashAttackAsync();
  /// Until it is on its way back to walking.
  Task<> SummonAsync();
  /// For `exceptionTime` seconds at the most.
  Task<> DieAsync(float exceptionTime);
  Task<> ReviveAsync();
  /// Until it is in or on its way to one of these states, or `cancel` says so.
  Task<> AwaitState(std::vector<NameHash> states, std::function<bool()> cancel = nullptr);

  // Clips and bones. Names of clips match in either case; the length of one that is missing is 1.
  Ref<AnimationClip> GetAnimation(std::string_view name, bool isContain) const;
  float GetAnimationLength(std::string_view name) const;
  float GetAnimationLength(E_AnimationName name) const;
  bool IsExistStun() const { return bool(_clips[size_t(E_AnimationName::DefaultStun)]); }
  // These two are known after `ChangeAnimator`.
  bool IsExistDash() const { return _isExistDash; }
  bool IsExistJumpEvent() const { return _isExistJumpEvent; }
  /// Null for the empty name, its own node for an unknown one.
  Handle<Node> GetBone(std::string_view name);
  Vec3 GetDefaultShootPosition() const { return GetNode().Position() + Up; }

  /// The event's number and bone.
  Observable<int32_t, Handle<Node>>& OnShootEvent() { return _subjectShootEvent; }
  /// A hero's `Hit` or `Shoot`, and its bone.
  Observable<const AnimationEvent&, Handle<Node>>& OnEvent() { return _subjectEvent; }
  /// The rate of the move speed along the facing, and whether the body hurts meanwhile.
  Observable<float, bool>& OnMoveStartEvent() { return _subjectOnMoveStart; }
  Observable<>& OnMoveEndEvent() { return _subjectOnMoveEnd; }
  Observable<bool>& OnAcitveComponentAttacker() { return _subjectActiveComponentAttacker; }
  Observable<>& OnEventSkillLoopStart() { return _subjectskillLoopStart; }
  Observable<>& OnDash() { return _subjectDashStart; }
  Observable<>& OnSummonStart() { return _subjectSummonStart; }
  Observable<>& OnSummon() { return _subjectSummon; }
  Observable<>& OnJumpStart() { return _subjectJumpStart; }

  CLIP_METHODS(OnAttackEvent, Hit, Shoot, OnMoveStart, OnMoveEnd, OnActiveCollision, OnSkillLoopStart, OnDashStart,
               OnSummonEvent, OnJumpStartEvent, FootL, FootR)

private:
  void OnAttackEvent(const AnimationEvent& event) { _subjectShootEvent.Send(event.Int, GetBone(event.Text)); }
  void Hit(const AnimationEvent& event) { _subjectEvent.Send(event, GetBone(event.Text)); }
  void Shoot(const AnimationEvent& event) { Hit(event); }
  void OnMoveStart(const AnimationEvent& event) { _subjectOnMoveStart.Send(event.Float, event.Int == 1); }
  void OnMoveEnd() { _subjectOnMoveEnd.Send(); }
  void OnActiveCollision(int32_t on) { _subjectActiveComponentAttacker.Send(on == 1); }
  void OnSkillLoopStart() { _subjectskillLoopStart.Send(); }
  void OnDashStart() { _subjectDashStart.Send(); }
  void OnSummonEvent() { _subjectSummon.Send(); }
  void OnJumpStartEvent() { _subjectJumpStart.Send(); }
  void FootL() {}
  void FootR() {}

  void InitClip();
  bool IsPlaying() const { return _animator && _animator->IsActive(); }
  bool HasParameter(NameHash name) const;
  float GetFloat(NameHash name) const { return _animator ? _animator->GetFloat(name) : 0; }
  void SetBool(NameHash name, bool value);
  void SetInt(NameHash name, int32_t value);

  Handle<Animator> _animator;
  Handle<Node> _parent;
  float _locomotionSpeed = 0, _locomotionMultiply = 1, _locomotionAdd = 0, _animationSpeed = 1;
  bool _isFreeze = false, _release = false, _isExistDash = false, _isExistJumpEvent = false;
  int32_t _controllerRequests = 0;
  std::vector<NameHash> _triggersForClear;
  std::array<Ref<AnimationClip>, size_t(E_AnimationName::DashAttack) + 1> _clips;
  std::map<std::string, Handle<Node>, std::less<>> _cachedBones;

  Subject<int32_t, Handle<Node>> _subjectShootEvent;
  Subject<const AnimationEvent&, Handle<Node>> _subjectEvent;
  Subject<float, bool> _subjectOnMoveStart;
  Subject<bool> _subjectActiveComponentAttacker;
  Subject<> _subjectOnMoveEnd, _subjectskillLoopStart, _subjectDashStart, _subjectJumpStart;
  Subject<> _subjectSummon, _subjectSummonStart;
};

/// On a character's root: further models, such as a rider, that attack, walk and rest with the main one.
struct CharacterAnimationGroupComponent : Component {
  std::vector<Handle<CharacterAnimation>> Animations;
  FIELDS(Animations)
};
