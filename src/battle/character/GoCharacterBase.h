#pragma once
#include <optional>

#include "battle/character/BattleFieldObject.h"
#include "battle/character/CharacterLook.h"
#include "battle/character/CharacterMotor.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/DamageIntake.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/character/status/DamageTypeSet.h"
#include "battle/character/status/IDamageTarget.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "engine/core/Color.h"
#include "engine/core/Subject.h"
#include "engine/ui/widgets/Effect.h"

enum class E_CharacterPosition : int32_t;
enum class E_DotDamageType : int32_t;
enum class E_Team : int32_t;
class Blackboard;
class Body;
class CharacterAnimation;
class CharacterComponentBase;
class Collider;
class DataCharacter;
class DataDamageReduce;
class DataMissileScript;
class DataTimeEffect;
class GoChainCharacter;
class HpGaugeBar;
class MissileManager;
class MissileShooter;
class TimeEffectManager;
class TrailRenderer;
class TreeRunner;
struct CharacterAnimationGroupComponent;
struct GaugeOwner;

/// Whoever fights on the field: hero, monster, pet or supporter. A figure may live many lives: each begins with
/// `InitializeAsync`, which leaves nothing of the one before, and nothing else may be called before the first.
class GoCharacterBase : public BattleFieldObject, public ICollisionAttacker, public IDamageTarget {
  Maybe<Node> _headTransformForUI;
  Maybe<::CollisionEventHandler> _collisionEventHandler;
  FIELDS(_headTransformForUI, _collisionEventHandler)

public:
  GoCharacterBase();
  ~GoCharacterBase() override;

  // ---- Life
  /// Its team is known by now.
  virtual Task<> InitializeAsync(Ref<DataCharacter> dataCharacter, Handle<MissileManager> missileManager);
  /// Differs for each life: whoever waits for a pooled figure sees by it that another has taken its place.
  int32_t LifeNumber() const { return _lifeNumber; }
  /// What ends with the next set-up; for monsters and pets when their death is over, too.
  Subscriptions& LifeSubscriptions() { return _disposeForInitialize; }
  /// Ends its routines and its knock-back.
  void Clear();
  virtual void ReleaseForSceneMove() {}
  /// The battle's play time at its set-up.
  float CreateTime() const { return _createTime; }

  // ---- Parts
  const Ref<DataCharacter>& Data() const { return _data; }
  const Ref<CharacterStatus>& Status() const final { return _characterStatus; }
  /// What protects it from hits.
  DamageIntake& Intake() const { return *_intake; }
  const Ref<TimeEffectManager>& TimeEffect() const { return _timeEffectManager; }
  const Ref<::MissileShooter>& MissileShooter() const { return _missileShooter; }
  /// Another one that fires in its name.
  Ref<::MissileShooter> CreateMissileShooter();
  const Handle<CharacterAnimation>& Animation() const { return _characterAnimation; }
  Handle<::CollisionEventHandler> CollisionEventHandler() const { return _collisionEventHandler; }
  const Handle<::Collider>& Collider() const { return _collider; }
  const Handle<Body>& Rigidbody() const { return _characterRigidBody; }
  /// Null where nobody watches.
  const Handle<HpGaugeBar>& HpBar() const { return _hpBar; }
  const std::vector<Handle<CharacterComponentBase>>& CharacterComponenets() const { return _characterComponents; }
  const Handle<Node>& CharacterRoot() const { return _characterRoot; }
  /// Of a flyer's figure over its collider, which stands on the ground.
  static constexpr float FlyingHeight = 1.5f;
  const Handle<Node>& CharacterModeling() const { return _characterModeling; }
  /// Effects of the battle's pool that hang here follow it, and go back at its next set-up.
  const Handle<Node>& AttachEffectRoot() const { return _attachEffectRoot; }

  // ---- State
  virtual void SetMyTeam(E_Team team) = 0;
  int64_t CurrentHp() const { return _characterStatus->Hp(); }
  bool IsDie() const { return _characterStatus->IsDie(); }
  virtual bool WouldDieOf(int64_t damage) const { return _characterStatus->WouldDieOf(damage); }
  /// On the field and not hidden by its mind.
  virtual bool IsActive() const;
  /// Whom one aims at: neither the fallen, nor those who are still to appear.
  bool IsInTheFight() const { return !IsDie() && IsActive(); }
  /// It is in its senses, and isn't thrown through the air.
  bool CanDecide() const;
  /// It doesn't walk, turn, jump or attack.
  bool IsCantControlState() const;
  bool IsInvincibility() const;
  void SetInvincibilityMode(bool on) { _invincibilityBySystem = on; }
  void SetEventControlLock(bool enable) { _life.IsEventControlLock = enable; }
  bool IgnoreCC() const { return _life.IgnoreCC; }
  void SetIgnoreCC(bool enable) { _life.IgnoreCC = enable; }
  bool IgnoreMoveSpeedDown() const { return _life.IgnoreMoveSpeedDown; }
  void SetIgnoreMoveSpeedDown(bool enable) { _life.IgnoreMoveSpeedDown = enable; }
  void ApplyTimeEffect(const Ref<DataTimeEffect>& data);
  bool IsFreeze() const final;
  bool IsStun() const final;
  bool IsCCState() const final;
  bool IsExistDotDamage(E_DotDamageType type) const final;
  void SetFreeze(bool enable);
  void Stun(bool stun);
  bool IsChained() const { return _life.IsChained; }
  const Handle<GoChainCharacter>& CurrentChain() const { return _life.CurrentChain; }
  void SetChain(bool enable, const Handle<GoChainCharacter>& chain);

  // ---- Place
  Vec3 Position() const final { return GetNode().Position(); }
  /// Zero once it has gone.
  Vec3 GetPosition(E_CharacterPosition pos) const;
  Handle<Node> HeadTransformForUI() const;

  // ---- Moving
  /// It goes on like this until the next call or a stop. `power` is a share of its speed.
  virtual void Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation);
  virtual void SetMoveAnimationSpeed(float speedRate, float power);
  virtual void Stop() { _motor->Stop(); }
  void Idle();
  /// Its own, whatever its state and its speed: for dashes and leaps.
  void SetVelocity(Vec3 velocity) { _motor->Velocity = velocity; }
  /// By its own will.
  bool IsMoving() const { return _motor->IsMoving(); }
  void SetWindVelocity(Vec3 velocity) { _motor->WindVelocity = velocity; }
  void SetGravityVelocity(Vec3 velocity) { _motor->GravityVelocity = velocity; }
  void SetTrail(bool activate);
  virtual Task<> Dash(Vec3 targetPos, float speed);
  Task<> JumpAsync(Vec3 targetPos, float time, bool isLookTarget, float gravity, std::string trigger);
  bool IsJump() const { return _motor->IsJump(); }
  /// By another's force: until it lands it neither decides nor acts.
  void Throw(Vec3 targetPos, float time);
  /// The caller waits `idleTime` seconds more, in which it may move again. Cancelled where it is cut short.
  Task<> Knockback(Vec3 direction, float power, float time, float idleTime);
  void ForceStopKnockback() { _motor->ForceStopKnockback(); }
  bool IsKnockBack() const { return _motor->IsKnockBack(); }
  bool IsKnockBackLock() const { return _motor->IsKnockBackLock; }
  void SetKnockbackLock(bool isLock) { _motor->IsKnockBackLock = isLock; }

  // ---- Turning. Speeds are radians a second, and each call turns it by one frame's worth.
  virtual float LookAtRotationSpeed() const { return 20; }
  void LookAtUpdate(Vec3 point) { _motor->TurnTo(point, LookAtRotationSpeed()); }
  void LookAtUpdate(Vec3 point, float rotationSpeed) { _motor->TurnTo(point, rotationSpeed); }
  void LookAtUpdate(const Handle<Node>& target) { LookAtUpdate(target, LookAtRotationSpeed()); }
  void LookAtUpdate(const Handle<Node>& target, float rotationSpeed);
  void LookAtUpdateByDirection(Vec3 direction, float rotationSpeedRate);
  void LookAtDirect(Vec3 point) { _motor->Face(point); }
  void SetLockDirection(bool enable) { _motor->IsDirectionLocked = enable; }
  Vec3 LastLookTargetPosition() const { return _life.LastLookTargetPosition; }

  // ---- Mind
  virtual Task<> StartLogicAsync() { co_return; }
  virtual void PauseLogic() {}
  virtual void ResumeLogic() {}
  virtual void StopLogic();
  /// Its tree begins anew; in the middle of a leap, after the landing.
  virtual void ResetLogic();
  /// Tells its tree; null does nothing.
  virtual void SetAiTarget(Handle<GoCharacterBase> character);
  const Handle<GoCharacterBase>& CurrentTargetForAI() const { return _life.CurrentTargetForAI; }
  void SetCurrentTargetForAI(Handle<GoCharacterBase> target) { _life.CurrentTargetForAI = std::move(target); }
  /// It was hit a moment ago.
  bool IsDamagedForAI() const { return _life.IsDamagedForAI; }
  void SetIsDamagedForAI(bool isDamaged) { _life.IsDamagedForAI = isDamaged; }
  /// Where the last hit came from.
  Vec3 EnemyTargetPositionForAI() const { return _life.EnemyTargetPositionForAI; }
  void SetHideSettingByAI(bool enable);

  // ---- Target
  /// One that is forced on it comes before its own.
  const Handle<GoCharacterBase>& Target() const { return IsForceTargeted() ? _life.ForceTarget : _target; }
  void SetTarget(Handle<GoCharacterBase> target) { _target = std::move(target); }
  /// The nearest foe in sight, bosses first; else the nearest of all. It doesn't become the target.
  Handle<GoCharacterBase> FindTarget();
  void ForceTargetByAI(const Handle<GoCharacterBase>& target, float targetTime);
  bool IsForceTargeted() const;
  const Handle<GoCharacterBase>& ForceTarget() const { return _life.ForceTarget; }
  virtual bool IsExistTarget() const = 0;
  virtual float AttackRange() const { return 1; }
  virtual bool IsAttackRange(Handle<GoCharacterBase> target, float addDistance) const { return false; }

  // ---- Attacks
  virtual bool CanAttack() const = 0;
  /// Plays the motion, whose events fire.
  virtual Task<> AttackAsync(int32_t attackIndex, Handle<GoCharacterBase> target);
  void AttackWithoutMotion(int32_t skillIndex, E_CharacterPosition pos, const Handle<GoCharacterBase>& target);
  virtual void SetAttackSkill(int32_t index, float attackRate) {}
  virtual void ClearAttackSkill() {}
  virtual Ref<DataMissileScript> GetSkill(int32_t index) const = 0;
  virtual void ShootMissile(Ref<DataMissileScript> skill, Vec3 pos, Handle<Node> shootBone) = 0;
  virtual Ref<DamageParameter> GetDamageParam(float attackRate) = 0;
  /// In percent.
  virtual void ApplyAttackSpeed(int32_t speed);
  virtual void Reinforce(float attack, float hp) {}
  /// Of the hit objects that its motions switch on.
  void SetAttackRateForAnimation(float rate) { _life.AttackRateForAnimationEvent = rate; }
  // What the next shot of a motion does instead of shooting.
  void ReserveHealByShootEvent(Handle<GoCharacterBase> target, float rate) { _life.Heal = {target, rate}; }
  void ClearReserveHealByShootEvent() { _life.Heal.reset(); }
  void ReserveTimeEffectByShootEvent(Handle<GoCharacterBase> target, std::string timeEffect);
  void ClearReserveTimeEffectByShootEvent() { _life.Effect.reset(); }

  // ---- Its body as an attacker
  /// `damage` is a factor on its attack.
  void SetBodyDamage(bool enable, float damage, int32_t knockBackPower);
  /// `IsTargetTag`, for those who hit in its name and may outlive it.
  std::function<bool(std::string_view)> TargetTagTest() {
    return [self = Handle(this)](std::string_view tag) { return self && self->IsTargetTag(tag); };
  }
  Ref<DamageParameter> DamageParam() const override;
  int32_t KnockBackPower() const override { return 0; }
  Node& AttackerNode() const final { return GetNode(); }
  std::string_view KeyForDamageTimeCheck() const final { return {}; }
  int32_t HashCode() const final { return InstanceId(); }
  float IgnoreHitTimeByHashCode() const final { return 0.1f; }
  bool IsCheckEvasion() const final { return false; }
  void OnHitConfirm(GoCharacterBase& character, int64_t damage) final {}

  // ---- Hits
  void CollisionActivate();
  void CollisionDeActivate();
  /// Its collider is off for these seconds.
  void ColliderTimer(float time);
  void OnCollisionDamageEvent(ICollisionAttacker& attacker);
  /// Passes all gates but invincibility, and gives what was dealt.
  int64_t DamageByManual(const Ref<DamageParameter>& damageParameter);
  /// Whatever protects it.
  void ForceDamage(int64_t damage, const DamageTypeSet& damageTypes, bool isCritical, bool isSkillDamage,
                   Ref<DataCharacter> dealer = nullptr);
  const DamageTypeSet& LastDamageTypes() const { return _lastDamageTypes; }
  float GetDamageReduce(const DamageTypeSet& damageTypes) const override;

  // ---- Heals
  void Heal(int64_t heal, bool isShowText);
  /// A share of its maximum. Nothing while the battle ends or moves on.
  void HealByRate(float rate);

  // ---- Look
  void SetRimLight(bool on) { _look->SetRimLight(on); }
  void SetBaseColor(Color color) { _look->SetBaseColor(color); }
  virtual void ResetBaseColor() { _look->ResetBaseColor(); }
  void SetAlpha(float alpha) { _look->SetAlpha(alpha); }
  void ChangeLayer(std::string_view name) { GetNode().SetLayer(name, true); }
  /// "Effect/NAME" from the battle's pool, inactive; empty where there is none.
  static Task<Handle<Node>> CreateEffect(std::string assetname);
  /// Shown at that point of its body.
  Task<Handle<Node>> CreateEffect(std::string assetname, E_CharacterPosition pos);
  /// At the middle of its body, for two seconds or its own length.
  void PlayEffect(const std::string& name, float scale = 1) const;
  void SetVisibleHpBar(bool visible);
  void HideHpBar();
  /// For this life.
  void ForceHideHpBar();
  void ShowHpBar();
  virtual void ReleaseHpBar();

  // ---- Streams. A hit tells of its attacker, then of itself before and after the hit points change.
  Observable<ICollisionAttacker&>& OnCollisionDamage() { return _subjectCollisionDamage; }
  Observable<const DamageInfo&>& OnDamage() { return _subjectDamage; }
  Observable<const DamageInfo&>& OnDamageAfter() { return _subjectDamageAfter; }
  Observable<>& OnEvasion() { return _subjectEvasion; }
  /// Its death begins, and is over. Listeners stay for all its lives, unless they are among `LifeSubscriptions`.
  Observable<Handle<GoCharacterBase>>& OnDieBefore() { return _subjectDieBefore; }
  Observable<Handle<GoCharacterBase>>& OnDie() { return _subjectDie; }
  /// The ground below it, and how far the jump has come.
  Observable<Vec3, float>& OnJumpPosition() { return _subjectJumpPosition; }
  Observable<bool>& OnVisibleCharacter() { return _subjectOnVisibleCharacter; }

protected:
  /// Once for a figure.
  virtual void FirstSetting();
  virtual Ref<CharacterStatus> CreateStatusManager(Ref<DataCharacter> dataCharacter);
  virtual Handle<HpGaugeBar> CreateHpBar(Ref<DataCharacter> dataCharacter) = 0;
  /// A hit has passed all gates.
  virtual void OnDamageProcess(ICollisionAttacker& attacker, const DamageParameter& attack, const DamageResult& result);
  virtual Task<> DieAnimationAsync();
  /// Then its subscriptions outlast its death.
  virtual bool CanRevive() const { return false; }
  /// Up again with this share of its hit points, even out of its fall.
  void Rise(float hpRate);
  virtual float RecoveryHpTime() const;
  virtual void ApplyRecveryHp();
  virtual bool CheckOutBound() const { return true; }
  virtual float HeadTrmCustomHeight() const { return 0; }
  /// Of its figure over the ground while it lives.
  virtual float OwnHeight() const;
  void TakeOwnHeight();
  virtual std::string_view DustEffect() const { return {}; }

  void Update() override;
  void FixedUpdate() final;
  void OnDestroy() override;

  // Each tells whether there was something to do in place of a shot.
  bool ExecuteReserveHeal();
  bool ExecuteReserveTimeEffect();
  /// White for a moment.
  void Flash();
  void UpdateFlash();
  void EndFlash();
  /// Seconds between two flashes, in which a character under fire shows its colours.
  virtual float FlashPause() const { return 0.5f; }
  GaugeOwner AsGaugeOwner() const;
  /// Those that mirror the main one.
  const std::vector<Handle<CharacterAnimation>>& ExtensionAnimations() const { return _extensionAnimations; }
  /// Shots start between 0.1 and 1 above the ground.
  static Vec3 AtShootHeight(Vec3 position);

  Ref<CharacterMotor> _motor;
  mutable std::optional<CharacterLook> _look;
  Handle<TreeRunner> _treeOwner;
  Handle<Blackboard> _blackBoard;
  Handle<GoCharacterBase> _target;
  Handle<Node> _shadow;
  Subscriptions _disposeForInitialize;
  Vec3 _shootDirection{0};
  DamageTypeSet _lastDamageTypes;
  int32_t _damageCount = 0;

private:
  friend class CharacterMotor;
  friend class DamageIntake;

  template <class What>
  struct Reservation {
    Handle<GoCharacterBase> Target;
    What Value;
  };
  /// What each life begins without.
  struct LifeState {
    float ElapsedTime = 0, SinceRecovery = 0, UntilNextFlash = 0, ForceTargetTime = 0, AttackRateForAnimationEvent = 1;
    int32_t RiseCount = 0;
    bool IsRunning = false, IsDying = false;
    bool IsEventControlLock = false, IgnoreCC = false, IgnoreMoveSpeedDown = false, IsChained = false;
    bool HideByAnimation = false, FreezeByCustom = false, ForceHideHpbar = false, IsDamagedForAI = false;
    Vec3 LastLookTargetPosition{0}, EnemyTargetPositionForAI{0};
    Handle<GoCharacterBase> CurrentTargetForAI, ForceTarget;
    Handle<GoChainCharacter> CurrentChain;
    Handle<Node> ForceTargetEffect;
    std::optional<Reservation<float>> Heal;
    std::optional<Reservation<std::string>> Effect;
  };

  bool CanOverlapAttack(const Node& executor) const final;
  std::optional<Vec3> ControlHeroPosition() const final;
  void OnConditionJudged(const ConditionPropertyUp& condition, bool holds) final;

  void FindAnimation();
  void ListenToHits();
  void TakeMoveType();
  void ForgetLastLife();
  void FeedHpBar();
  void SwitchHitObjects(bool on);
  /// A motion that is cut short no longer carries its body, and neither body nor weapon goes on hurting.
  void BreakMotion();
  void Recover();
  Task<> DieAsync();
  Task<> HideHpBarByDie();
  Task<> ShowForceTargetEffect();

  Ref<DataCharacter> _data;
  Ref<CharacterStatus> _characterStatus;
  Ref<TimeEffectManager> _timeEffectManager;
  Ref<::MissileShooter> _missileShooter;
  Ref<DamageIntake> _intake;
  Handle<MissileManager> _missileManager;
  Handle<CharacterAnimation> _characterAnimation;
  std::vector<Handle<CharacterAnimation>> _extensionAnimations;
  std::vector<Handle<CharacterComponentBase>> _characterComponents;
  Handle<::CollisionEventHandler> _hitboxForMissile;
  Handle<::Collider> _collider;
  Handle<Body> _characterRigidBody;
  Handle<Node> _characterRoot, _characterModeling, _attachEffectRoot;
  Handle<TrailRenderer> _trailFx;
  Handle<HpGaugeBar> _hpBar;
  LifeState _life;
  std::optional<int32_t> _ownLayer;  // that of its figure
  int32_t _lifeNumber = 0;
  float _createTime = 0, _recoveryPeriod = 0;
  bool _invincibilityBySystem = false;

  Subject<Handle<GoCharacterBase>> _subjectDie, _subjectDieBefore;
  Subject<Vec3, float> _subjectJumpPosition;
  Subject<const DamageInfo&> _subjectDamage, _subjectDamageAfter;
  Subject<ICollisionAttacker&> _subjectCollisionDamage;
  Subject<> _subjectEvasion;
  Subject<bool> _subjectOnVisibleCharacter;
};
