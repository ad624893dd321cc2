/*
 * Carries a fighter through its lives. `InitializeAsync` builds the lasting parts once, wipes the
 * traces of the previous life on later calls, and then makes a new motor, intake, status, shooter
 * and time effect manager. From then on `Update` and `FixedUpdate` drive the motor, while the
 * methods for control, movement and looks mostly pass their work to these parts. State that must
 * not outlive a life sits in `_life`, and subscriptions that must not outlive it sit in
 * `_disposeForInitialize`. The parts are null before the first set-up, so most methods rely on it
 * having run.
 */
#include "battle/character/GoCharacterBase.h"

#include "base/scene/SimplePool.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterComponents.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacter.h"
#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/components/TrailRenderer.h"
#include "engine/scene/Layers.h"
#include "engine/trees/Blackboard.h"
#include "engine/trees/TreeRunner.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_TimeEffect.h"

namespace {
constexpr Color FrozenColor{0, 0.3f, 0.8f, 1};
}  // namespace

GoCharacterBase::GoCharacterBase() = default;
GoCharacterBase::~GoCharacterBase() = default;

// Runs in the first life only, before the motor, status and intake exist, so nothing in here may
// use them directly. Where there is no "CharacterRoot" child, the figure's own node stands in for
// it; `TakeOwnHeight` and `ForgetLastLife` test for that case.
void GoCharacterBase::FirstSetting() {
  Node& root = GetNode();
  _characterComponents = root.GetAllBelow<CharacterComponentBase>(true);
  _characterRigidBody = Get<Body>();
  _collider = Get<::Collider>();
  _shadow = root.Child("shadow");
  _characterRoot = root.Child("CharacterRoot");
  if (!_characterRoot) _characterRoot = &root;
  _characterModeling = _characterRoot->Children().empty() ? _characterRoot : Handle(_characterRoot->Children().front());
  _attachEffectRoot = Node::Create("AttachRoot", *_characterRoot);
  _trailFx = root.GetBelow<TrailRenderer>(true);
  FindAnimation();
  ListenToHits();
  _look.emplace(_characterRoot);
  InitializeFieldObject(&root, _characterRoot, 0);
}

// An `Animator` on the figure's own node comes first, else the modeling node is animated. These
// subscriptions are made once for all lives. The lambdas look up `_motor` when the event fires, so
// they reach the motor of the current life and not one that has been replaced.
void GoCharacterBase::FindAnimation() {
  Node& animated = Get<Animator>() ? GetNode() : *_characterModeling;
  _characterAnimation = animated.Ensure<CharacterAnimation>();
  _characterAnimation->Initialize(&animated);
  _characterAnimation->OnMoveStartEvent().Subscribe(
      this, [this](float rate, bool hurts) { _motor->StartLunge(rate, hurts); });
  _characterAnimation->OnMoveEndEvent().Subscribe(this, [this] { _motor->EndLunge(); });

  if (auto group = Get<CharacterAnimationGroupComponent>()) _extensionAnimations = group->Animations;
  for (auto& animation : _extensionAnimations) animation->Initialize(&animation->GetNode());
}

// Both handlers lead to the same method. Where a "HitBoxForMissile" child exists, the main handler
// must ignore the missile layer, or one missile could be reported by both. Without that child the
// main handler keeps taking missiles itself.
void GoCharacterBase::ListenToHits() {
  auto take = [this](ICollisionAttacker& attacker) { OnCollisionDamageEvent(attacker); };
  if (!_collisionEventHandler) _collisionEventHandler = GetNode().Add<::CollisionEventHandler>().get();
  _collisionEventHandler->OnCollisionDamageEvent().Subscribe(this, take);

  auto hitBox = GetNode().Child("HitBoxForMissile");
  if (!hitBox) return;
  _hitboxForMissile = hitBox->Ensure<::CollisionEventHandler>();
  _hitboxForMissile->OnCollisionDamageEvent().Subscribe(this, take);
  _collisionEventHandler->SetIgnoreLayer(Layers::Index("Missile"));
}

// The old subscriptions go first, so that nothing from the last life reaches the new one. There is
// no wait between the steps, so no frame sees a figure that is half set up.
Task<> GoCharacterBase::InitializeAsync(Ref<DataCharacter> dataCharacter, Handle<MissileManager> missileManager) {
  _disposeForInitialize.Dispose();
  _missileManager = missileManager;
  _data = dataCharacter;
  // The count is read before it is raised: the first call sees 0 and leaves `LifeNumber()` at 1,
  // the second sees 1 and takes the other branch. `ForgetLastLife` still works on the old motor
  // and time effect manager, so it must come before they are replaced below.
  if (_lifeNumber++ == 0) {
    FirstSetting();
  } else {
    ForgetLastLife();
  }
  _characterAnimation->SetAnimationSpeed(BattleTime::GetTimeScale(MyTeam()));
  _motor = New<CharacterMotor>(*this);
  _intake = New<DamageIntake>(*this);
  _characterStatus = CreateStatusManager(dataCharacter);
  _missileShooter = CreateMissileShooter();
  _timeEffectManager = New<TimeEffectManager>(this);

  TakeMoveType();
  CollisionActivate();
  GetNode().SetLocalScale(_data->Scale());
  // Applied by hand for the value that the status starts with; the subscription passes on later
  // changes.
  ApplyAttackSpeed(_characterStatus->AtkSpeed());
  _disposeForInitialize.Add(
      _characterStatus->OnUpdateAttackSpeed().Subscribe([this](int32_t speed) { ApplyAttackSpeed(speed); }));
  _hpBar = CreateHpBar(_data);
  _disposeForInitialize.Add(_characterStatus->OnDie().Subscribe([this] { DieAsync().Forget(); }));
  FeedHpBar();

  for (auto& component : _characterComponents) component->Initialize(this);
  _disposeForInitialize.Add(
      _characterAnimation->OnAcitveComponentAttacker().Subscribe([this](bool on) { SwitchHitObjects(on); }));
  _recoveryPeriod = RecoveryHpTime();
  _createTime = BattleManager::Instance()->PlayTime();
  // `Update` does nothing until this is set, so it comes after the parts that `Update` uses.
  _life.IsRunning = true;
  UpdateRotation();
  co_return;
}

// Undoes what a pooled figure may still carry: effects, hit point bar, freeze, colour,
// transparency and hiding. Resetting `_life` also clears `IsRunning`, so `Update` rests until the
// set-up is complete.
void GoCharacterBase::ForgetLastLife() {
  if (_treeOwner) _treeOwner->SetTree(nullptr);
  _timeEffectManager->Stop();
  Clear();
  GoCharacterBase::ReleaseHpBar();
  // Walks over a copy, because returning an effect may take it out of the list of children.
  for (auto& effect : std::vector(_attachEffectRoot->Children()))
    BattleManager::Instance()->EffectPool()->Return(effect);

  _life = {};
  _target = nullptr;
  _lastDamageTypes = {};
  _damageCount = 0;
  _invincibilityBySystem = false;
  _collisionEventHandler->StopTimers();

  _characterAnimation->Freeze(false);
  _characterAnimation->SetLocomotionCustom(1, 0);
  _characterAnimation->Initialize(_characterAnimation->Parent());
  _look->ResetBaseColor();
  _look->SetIced(false);
  if (_look->IsTransparent()) _look->SetAlpha(1);
  // A root that is the figure's own node is left alone, since its active flag says whether the
  // whole figure is on the field.
  if (_characterRoot != &GetNode()) _characterRoot->SetActive(true);
  if (_shadow) {
    _shadow->SetActive(true);
    _shadow->SetLocalPosition(Vec3(0));
  }
}

/// Rows of several move types may share a figure.
void GoCharacterBase::TakeMoveType() {
  bool isPlayers = MyTeam() == E_Team::Player;
  // `Fixed` counts for enemies only. A player's character of that type keeps its own layer and may
  // move like a walker.
  bool isFixed = _data->MoveType() == E_MoveType::Fixed && !isPlayers,
       isFlying = _data->MoveType() == E_MoveType::Flying;
  // Remembered once, before the layer is first overwritten. A figure that flies in one life and
  // walks in the next gets its original layer back from here.
  if (!_ownLayer) _ownLayer = GetNode().Layer();
  GetNode().SetLayer(isFixed    ? Layers::Index("EnemyFixed")
                     : isFlying ? Layers::Index(isPlayers ? "PlayerFlying" : "EnemyFlying")
                                : *_ownLayer);
  // Comes before the test for a body, so that a figure without one still gets its height.
  TakeOwnHeight();
  if (!_characterRigidBody) return;
  _characterRigidBody->IsKinematic = false;
  _characterRigidBody->Freedom = isFixed ? Vec3(0) : Vec3(1, 0, 1);
}

float GoCharacterBase::OwnHeight() const { return _data->MoveType() == E_MoveType::Flying ? FlyingHeight : 0; }

// Running tweens are killed first, or they would go on writing the position that is set here. If
// the root is the figure's own node, setting its local position would move the whole figure, so
// nothing is done.
void GoCharacterBase::TakeOwnHeight() {
  if (_characterRoot == &GetNode()) return;
  Tween::KillAll(_characterRoot.get());
  _characterRoot->SetLocalPosition(Up * OwnHeight());
}

Ref<CharacterStatus> GoCharacterBase::CreateStatusManager(Ref<DataCharacter> dataCharacter) {
  auto status = New<CharacterStatus>();
  status->Init(std::move(dataCharacter), this);
  return status;
}

// Uses the `_missileManager` of the current life, so it must not be called before
// `InitializeAsync` has stored one.
Ref<MissileShooter> GoCharacterBase::CreateMissileShooter() {
  auto shooter = New<::MissileShooter>(_missileManager, MyTeam(), &GetNode());
  shooter->SetParentCharacter(this);
  return shooter;
}

// Two clocks run here: `ElapsedTime` follows the battle time of the character's team, while
// recovery counts the engine's own frame time.
void GoCharacterBase::Update() {
  if (!_life.IsRunning) return;
  _life.ElapsedTime += BattleTime::GetDeltaTime(MyTeam());
  if (!_motor->IsWalking()) _characterAnimation->SetLocomotionSpeed(0);
  UpdateFlash();
  _motor->Update();
  // The exchange empties the handle, so the effect goes back to the pool once and later frames
  // find nothing to return.
  if (_life.ForceTargetEffect && !IsForceTargeted())
    BattleManager::Instance()->EffectPool()->Return(std::exchange(_life.ForceTargetEffect, {}));
  if ((_life.SinceRecovery += Time::Delta()) >= _recoveryPeriod) Recover();
}

// Physics steps may come before the first set-up, when there is no motor yet.
void GoCharacterBase::FixedUpdate() {
  if (_motor) _motor->FixedStep();
}

// A figure may be destroyed without ever having been set up, hence the test for the manager. The
// bar is released by the qualified name, which bypasses overrides in derived classes.
void GoCharacterBase::OnDestroy() {
  _disposeForInitialize.Dispose();
  if (_timeEffectManager) _timeEffectManager->Stop();
  GoCharacterBase::ReleaseHpBar();
}

// Needs the motor, so it must not be called before the first set-up. A running `Dash` ends here
// too, since it is a routine.
void GoCharacterBase::Clear() {
  StopRoutines();
  EndFlash();
  ForceStopKnockback();
}

// Hiding switches off the root below the figure, which the figure's own active flag doesn't show,
// so the flag in `_life` is asked as well.
bool GoCharacterBase::IsActive() const { return GetNode().IsSelfActive() && !_life.HideByAnimation; }

bool GoCharacterBase::IsCantControlState() const {
  return _timeEffectManager->IsCantControlState() || _life.IsEventControlLock || _life.FreezeByCustom;
}

bool GoCharacterBase::CanDecide() const { return !IsDie() && !IsCantControlState() && !_motor->IsThrown(); }

bool GoCharacterBase::IsInvincibility() const {
  return _invincibilityBySystem || _timeEffectManager->IsInvincibility();
}
bool GoCharacterBase::IsFreeze() const { return _life.FreezeByCustom || _timeEffectManager->IsFreeze(); }
bool GoCharacterBase::IsStun() const { return _timeEffectManager->IsStun(); }
bool GoCharacterBase::IsCCState() const { return _timeEffectManager->IsCCState(); }
bool GoCharacterBase::IsExistDotDamage(E_DotDamageType type) const {
  return _timeEffectManager->IsExistDotDamage(type);
}
void GoCharacterBase::ApplyTimeEffect(const Ref<DataTimeEffect>& data) { _timeEffectManager->Apply(data); }

// The flag changes first, so that `IsCantControlState` already gives the new answer while the
// motion is stopped or the logic paused or resumed.
void GoCharacterBase::SetFreeze(bool enable) {
  _life.FreezeByCustom = enable;
  _characterAnimation->Freeze(enable);
  _look->SetIced(enable);
  if (enable) {
    SetBaseColor(FrozenColor);
    Stop();
    BreakMotion();
    PauseLogic();
  } else {
    ResetBaseColor();
    ResumeLogic();
  }
}

void GoCharacterBase::Stun(bool stun) {
  if (stun) {
    Stop();
    BreakMotion();
    StopLogic();
    _motor->LoseFlight();
  } else {
    // Another stun may still be running; then the logic and the stunned animation stay as they
    // are. A caller that ends the last stun must therefore do so when the time effect manager no
    // longer reports it.
    if (IsStun()) return;
    ResumeLogic();
  }
  _characterAnimation->Stun(stun);
}

// When switching off, the `chain` argument is ignored and the handle is cleared.
void GoCharacterBase::SetChain(bool enable, const Handle<GoChainCharacter>& chain) {
  _life.IsChained = enable;
  _life.CurrentChain = enable ? chain : Handle<GoChainCharacter>();
}

Handle<Node> GoCharacterBase::HeadTransformForUI() const {
  return _headTransformForUI ? Handle<Node>(_headTransformForUI) : _look->HeadPoint(HeadTrmCustomHeight());
}

// The centre lies straight above the feet at half the head's height, even if the head leans to one
// side. With feet at y = 1 and the head at y = 4 it is at y = 2.5.
Vec3 GoCharacterBase::GetPosition(E_CharacterPosition pos) const {
  if (IsDestroyed()) return Vec3(0);
  Vec3 feet = Position();
  if (pos == E_CharacterPosition::Bottom) return feet;
  Vec3 head = HeadTransformForUI()->Position();
  return pos == E_CharacterPosition::Top ? head : feet + Up * ((head.y - feet.y) / 2);
}

void GoCharacterBase::Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  _motor->Move(direction, power, lookDirection, isMoveAnimation);
}

void GoCharacterBase::SetMoveAnimationSpeed(float speedRate, float power) {
  _characterAnimation->SetMoveSpeed(power);
  _characterAnimation->Run(speedRate);
}

void GoCharacterBase::Idle() {
  _characterAnimation->Idle();
  for (auto& animation : _extensionAnimations) {
    if (animation->GetNode().IsActive()) animation->Idle();
  }
  // Clears the character's own velocity only; those of wind and gravity are separate and stay.
  _motor->Velocity = Vec3(0);
}

void GoCharacterBase::SetTrail(bool activate) {
  if (_trailFx) _trailFx->GetNode().SetActive(activate);
}

Task<> GoCharacterBase::Dash(Vec3 targetPos, float speed) {
  Completion<> end;
  StartRoutine(_motor->CoDash(targetPos, speed, end));
  return end.Wait();
}

Task<> GoCharacterBase::JumpAsync(Vec3 targetPos, float time, bool isLookTarget, float gravity, std::string trigger) {
  return _motor->JumpAsync(targetPos, time, isLookTarget, gravity, std::move(trigger));
}

void GoCharacterBase::Throw(Vec3 targetPos, float time) {
  constexpr float gravity = -20;
  PauseLogic();
  JumpAsync(targetPos, time, true, gravity, "Jump").Forget();
  _motor->LoseFlight();
  // If no jump has begun there is no landing to wait for, so the logic paused above is resumed at
  // once.
  if (!IsJump()) ResumeLogic();
}

// Where the motor refuses the knock-back, the task ends at once, without the idle time.
Task<> GoCharacterBase::Knockback(Vec3 direction, float power, float time, float idleTime) {
  if (!_motor->StartKnockback(direction, power, time)) co_return;
  co_await _motor->KnockbackEnd();
  // At a time scale near zero the game clock hardly moves: half a second at 0.01 would last 50
  // real seconds. The real clock is used then, and the choice is made once, when the wait begins.
  if (idleTime > 0) co_await Delay(idleTime, Time::Scale() <= 0.01f ? Clock::Real : Clock::Game);
}

void GoCharacterBase::LookAtUpdate(const Handle<Node>& target, float rotationSpeed) {
  if (target) _motor->TurnTo(target->Position(), rotationSpeed);
}

// The rate is a factor on the character's own turning speed: 0.5 with the default of 20 gives 10
// radians a second.
void GoCharacterBase::LookAtUpdateByDirection(Vec3 direction, float rotationSpeedRate) {
  _motor->TurnAlong(direction, LookAtRotationSpeed() * rotationSpeedRate);
}

void GoCharacterBase::StopLogic() {
  _characterAnimation->SetLocomotionCustom(1, 0);
  _motor->IsBodyDamage = false;
}

void GoCharacterBase::ResetLogic() {
  // Read before `StopLogic`, which derived classes override and which may change the state of the
  // tree.
  const bool isRunning = _treeOwner && _treeOwner->IsRunning(), isPaused = isRunning && _treeOwner->IsPaused();
  StopLogic();
  if (!isRunning) return;
  _motor->LoseFlight();
  if (_motor->IsThrown()) return;
  _treeOwner->StartTree();
  // Starting anew must not wake a mind that was paused, so the pause is put back.
  if (isPaused) _treeOwner->PauseTree();
}

// Both keys get the same node, and trees find it by these exact names. A null target leaves the
// earlier entries in place.
void GoCharacterBase::SetAiTarget(Handle<GoCharacterBase> character) {
  if (!character) return;
  if (!_blackBoard) _blackBoard = GetNode().Ensure<Blackboard>();
  Handle<Node> node = &character->GetNode();
  _blackBoard->Set("target", node);
  _blackBoard->Set("testlark", node);
}

// Listeners are told before the flag changes, so one that asks `IsActive` during the call still
// gets the old answer.
void GoCharacterBase::SetHideSettingByAI(bool enable) {
  _subjectOnVisibleCharacter.Send(!enable);
  _life.HideByAnimation = enable;
  _characterRoot->SetActive(!enable);
  if (_shadow) _shadow->SetActive(!enable);
  SetVisibleHpBar(!enable);
}

Task<Handle<Node>> GoCharacterBase::CreateEffect(std::string assetname) {
  auto battle = BattleManager::Instance();
  auto prefab = co_await battle->PrefabCache()->GetOrLoadAsync("Effect/" + assetname);
  co_return prefab ? battle->EffectPool()->Rent(&prefab->Template()) : nullptr;
}

Task<Handle<Node>> GoCharacterBase::CreateEffect(std::string assetname, E_CharacterPosition pos) {
  auto effect = assetname.empty() ? nullptr : co_await CreateEffect(assetname);
  if (!effect) co_return nullptr;
  // Placed before it is switched on, so that a pooled effect doesn't show at its last place. The
  // position is read after loading, so it is where the character stands by then.
  effect->SetPosition(GetPosition(pos));
  effect->SetActive(true);
  co_return effect;
}

void GoCharacterBase::PlayEffect(const std::string& name, float scale) const {
  auto& battle = BattleManager::Instance();
  if (name.empty() || !battle) return;
  battle->Util()->CreateEffectAsync(name, GetPosition(E_CharacterPosition::Center), 2, nullptr, scale).Forget();
}

GaugeOwner GoCharacterBase::AsGaugeOwner() const {
  return {_data, HeadTransformForUI(), _characterStatus->GetHpInfo().Rate};
}

void GoCharacterBase::FeedHpBar() {
  if (!_hpBar) return;
  auto show = [this](CharacterStatus::HpParam hp) {
    // Tested again on each change, because the bar may be released while this subscription still
    // lasts.
    if (_hpBar) _hpBar->UpdateGauge(hp.Rate, hp.Hp);
  };
  show(_characterStatus->GetHpInfo());
  _disposeForInitialize.Add(_characterStatus->OnUpdateHp().Subscribe(show));
}

void GoCharacterBase::SetVisibleHpBar(bool visible) {
  // `ForceHideHpBar` wins over later calls: `ShowHpBar` passes true, but the bar stays off until
  // the next set-up resets `_life`.
  if (_hpBar) _hpBar->GetNode().SetActive(visible && !_life.ForceHideHpbar);
}

void GoCharacterBase::HideHpBar() { SetVisibleHpBar(false); }
void GoCharacterBase::ShowHpBar() { SetVisibleHpBar(true); }

void GoCharacterBase::ForceHideHpBar() {
  _life.ForceHideHpbar = true;
  HideHpBar();
}

// Emptying the handle makes a second call harmless. The battle or its overlay may already be gone
// when a scene is torn down; then there is nowhere to return the bar to and nothing happens.
void GoCharacterBase::ReleaseHpBar() {
  auto& battle = BattleManager::Instance();
  if (_hpBar && battle && battle->Overlay()) battle->Overlay()->ReturnHpBar(std::exchange(_hpBar, {}));
}
