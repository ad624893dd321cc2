#pragma once
#include <optional>

#include "battle/character/ICollisionAttacker.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileHits.h"
#include "battle/missile/MissileModifiers.h"
#include "battle/missile/MissileMotion.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "engine/animation/AnimationEvent.h"
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"
#include "master/attack/MissileMaster.h"
#include "master/define/CharacterEnums.h"

enum class E_MissileLogicType : int32_t;
class AnimationClipPlayerBase;
class Collider;
class CollisionEventHandler;
class GoCharacterBase;
class MissileManager;
class MissileShooter;
class WarningAttackGuideBase;

/// A projectile, an area strike or a beam. The pool hands it out hidden, a shooter places and shoots it, and it flies
/// in its team's time until its life, its hits or the ground end it. One object serves many flights: whoever keeps a
/// handle beyond the present call listens to `OnDestroyEvent`.
class GoMissileBase : public Component, public ICollisionAttacker, public AnimationReceiver {
  Maybe<GoCollisionAttacker> _collisionAttacker;  // a second hit box, whose hits count as the missile's
  FIELDS(_collisionAttacker)
  CLIP_METHODS(OnAnimationCreateEffect, OnAnimationDestroy, OnAnimationCreateSE, OnAnimationPlaySE, OnAnimationShake,
               OnAnimationColliderReset, OnAnimationChangeDamageRate)

public:
  GoMissileBase();
  ~GoMissileBase() override;

  // ---- For pool and shooter
  /// The missile changes the damage as it likes.
  void Initiailze(Handle<MissileManager> manager, E_Team myTeam, Ref<DataMissile> data,
                  Ref<DamageParameter> damageParameter, std::optional<Vec3> targetPos, int32_t inheritCount);
  void SetTarget(Handle<Node> target) { _targetTrasform = std::move(target); }
  void SetShootBone(Handle<Node> bone) { _shootBone = std::move(bone); }
  /// That one hears of its hits and fires its children.
  void SetMissileShooter(Ref<::MissileShooter> shooter) { _shooter = std::move(shooter); }
  /// Its place in its volley, from 0 to 1.
  void SetShotIndexProgress(float progress) { _shotIndexProgress = progress; }
  void SetShootSeVolume(float volume) { _shootSeVolume = volume; }
  /// Warns, and starts the flight after the row's delay.
  void Shoot();
  /// An immediate end leaves out the effect and the volley. A second end does nothing.
  void ForceDestroy(bool immediate) { DestroyProcess(immediate); }

  /// Its places in the factory and in the manager, who keep them.
  int32_t Shelf = -1, FieldIndex = -1;

  // ---- What it is
  virtual bool FliesAs(E_MissileLogicType type) const = 0;
  const Ref<DataMissile>& Data() const { return _data; }
  E_Team MyTeam() const { return _myTeam; }
  void SetMyTeam(E_Team team) { _myTeam = team; }
  /// 0 where no other missile fired it.
  int32_t InheritCount() const { return _inheritCount; }
  /// Differs from that of every other flight.
  int32_t FlightId() const { return _flightId; }
  /// From its hand-out to its end.
  bool IsOnField() const { return !_flagDestroyed; }
  const Handle<Node>& Target() const { return _targetTrasform; }
  const Handle<Node>& ShootBone() const { return _shootBone; }
  Vec3 StartPositionByShoot() const { return _startPositionByShoot; }
  void SetStartPositionByShoot(Vec3 position) { _startPositionByShoot = position; }
  const Handle<::CollisionEventHandler>& CollisionEventHandler() const { return _collisionEventHandler; }
  /// Who has fired it, and answers for what it does.
  const Ref<::MissileShooter>& MissileShooter() const { return _shooter; }
  const Handle<MissileManager>& Manager() const { return _manager; }
  List<Ref<DataMissileSkill>> MissileSkills() const { return _modifiers.Records(); }
  /// Null while there are none.
  const List<Ref<ConditionPropertyUp>>& ConditionProperties() const { return _modifiers.Conditions(); }
  int32_t ObstacleCollisionCount() const { return _hits.ObstacleCollisionCount(); }
  bool IsOutOfWorldBounds() const;

  // ---- Its life, in seconds of its team's time
  float CurrentLifeTime() const { return _curLifeTime; }
  float RemainLifeTime() const { return Row().LifeTime - _curLifeTime; }
  void SetCurrentLifeTime(float seconds) {
    _curLifeTime = seconds;
    _isLifeOver = false;
  }
  void ResetLifeTime() { SetCurrentLifeTime(0); }

  // ---- For its skills. Bonuses are thousandths; those of scale count when they are given before the flight starts.
  void AddSpeed(int32_t rate) { _addSpeedRateByMissileSkill += rate; }
  void AddScale(int32_t rate) { _addScaleByMissileSkill += rate; }
  void AddScaleAccelation(int32_t rate) { _addScaleAccelByMissileSkill += rate; }
  void AddMaxPentraitCount(int32_t count) { _hits.AddMaxPentraitCount(count); }
  void AddMaxObstacleCount(int32_t count) { _hits.AddMaxObstacleCount(count); }
  void AddConditionPropertyUp(Ref<ConditionPropertyUp> condition) { _modifiers.AddCondition(std::move(condition)); }
  /// Switches its collider off for these seconds of game time.
  void ColliderTimer(float seconds);
  /// Carries the effect at its origin until the flight ends; each name once.
  Task<> AttachEffectAsync(std::string name);
  /// Shows an effect for a second: at the collider's nearest point, or at the hit box without one.
  void ShowEffect(const std::string& name, const Collider* collider) const;
  void ShowEffect(const std::string& name, Vec3 position) const;
  void StopParticle();

  // ---- Events. The first three last as long as the object, the others for one flight.
  Observable<Handle<GoMissileBase>>& OnDestroyEvent() { return _subjectDestroyEvent; }
  /// Each touch of a target. There is no collider where the second hit box hit, and there may be no character.
  Observable<Handle<Collider>, Handle<GoCharacterBase>>& OnAttackEvent() { return _subjectDamageEvent; }
  Observable<Collider&>& OnCollisionObstacleEvent() { return _subjectObstacleEvent; }
  Observable<Handle<GoMissileBase>>& OnShootEvent() { return _subjectShootEvent; }
  Observable<Handle<GoCharacterBase>, int64_t>& OnHitConfirmEvent() { return _subjectHitConfirm; }
  Observable<Handle<GoCharacterBase>>& OnKillEnemy() { return _subjectKillEnemy; }
  /// Tells of a hit without asking whether it kills.
  void SendHitConfirmEvent(GoCharacterBase& character, int64_t damage);

  // ---- As its victims see it
  bool IsTargetTag(std::string_view tag) const override;
  Ref<DamageParameter> DamageParam() const override { return _damageParamenter; }
  Node& AttackerNode() const override { return GetNode(); }
  int32_t KnockBackPower() const override { return _data->Knockback(); }
  std::string_view KeyForDamageTimeCheck() const override;
  /// Below 0, to stay apart from the ids of other attackers.
  int32_t HashCode() const override { return -_flightId; }
  float IgnoreHitTimeByHashCode() const override { return 0.1f; }
  bool IsCheckEvasion() const override { return true; }
  bool DeliversItself() const override { return true; }
  void OnHitConfirm(GoCharacterBase& character, int64_t damage) override;

protected:
  /// Units for each hundredth in which rows tell speeds.
  static constexpr float SpeedFactor = 0.01f;
  /// How long the effects of its start and its end stay.
  static constexpr float EffectSeconds = 2;

  const MissileMaster& Row() const { return *_data->Master(); }
  /// The speed after this frame's acceleration.
  float Accelerated(float speed, float delta) const;
  float SpeedBonus() const { return 1 + float(_addSpeedRateByMissileSkill) * 0.001f; }
  /// Where this one's place in its volley lies in the row's range of distances.
  float DistanceByVolleyPlace() const;
  /// Whom it comes from, as long as that is on the field.
  const Node* Parent();
  void DestroyProcess(bool immediate);
  /// Where it is now, once it has touched whoever is there.
  void EndAfterContacts() { _isLifeOver = true; }

  virtual void OnAwake() {}
  /// It has been placed: the moment to choose where it will strike.
  virtual void OnShootStart() {}
  /// Where the ground is marked beforehand, for the kinds that do so.
  virtual std::optional<Vec3> WarningPosition() const { return std::nullopt; }
  virtual void ShootInternal();
  /// Once a frame, with the seconds that have passed for its team.
  virtual void Fly(float delta) {}
  virtual void OnRotation(float degreesASecond, float delta);
  virtual void CommonCollisionProcess(Collider& collider) { _hits.Touch(collider); }
  /// Whether hits and obstacles use it up.
  virtual bool IsCheckDestroyCondition() const { return true; }
  virtual Vec3 GetHitBoxPosition() const { return GetNode().Position(); }
  virtual void ShowDestroyEffect();
  /// Fires the volley of its end.
  virtual void DestroyMissile();
  virtual void Clear();

  std::optional<Vec3> _targetPos;  // the place at which its shooter aimed, if any
  Handle<Node> _targetTrasform;
  float _elapsedTime = 0;

private:
  friend class MissileHits;

  struct AttachedEffect {
    std::string Name;
    Handle<Node> Effect;
  };

  void Awake() final;
  void Update() final;
  void CheckComponent();
  void PrepareExtraHitBox();
  Task<> ShootAsync(int32_t delayMs);
  Task<> ShowWarningAsync(Vec3 position);
  float WarningSize() const;
  void HideWarning();
  void ShowStart();
  void ReturnAttachedEffects();
  void ResetColliderInTurn(float delta);
  void FireVolleysInTurn();
  void MoveMissile() { FireChildren(Row().MoveMissileScript); }
  void FireChildren(const std::string& scriptId);
  void SendAttackEvent(Collider* collider, GoCharacterBase* character);
  void SendObstacleEvent(Collider& collider);
  bool IsStill(int32_t flightId) const { return !_flagDestroyed && _flightId == flightId && !IsDestroyed(); }

  void OnAnimationCreateEffect();
  void OnAnimationDestroy();
  void OnAnimationCreateSE() { OnAnimationPlaySE(Row().CreateSE); }
  void OnAnimationPlaySE(const std::string& se);
  void OnAnimationShake(const AnimationEvent& event);
  void OnAnimationColliderReset(float time) { ColliderTimer(time); }
  void OnAnimationChangeDamageRate(float rate) { _damageParamenter->AttackRate *= rate; }

  // What each frame reads stands first.
  Ref<DataMissile> _data;
  Handle<MissileManager> _manager;
  E_Team _myTeam = E_Team::Player;
  int32_t _flightId = 0;
  float _lifeTime = 0, _curLifeTime = 0, _colliderResetTime = 0, _sinceColliderReset = 0;
  int32_t _addSpeedRateByMissileSkill = 0, _addScaleByMissileSkill = 0, _addScaleAccelByMissileSkill = 0;
  bool _flagDestroyed = true, _isFlying = false, _isLifeOver = false;
  bool _firesVolleys = false;
  MissileMotion _motion;
  int32_t _volleys = 0;  // that it has fired on its way

  MissileHits _hits{*this};
  MissileModifiers _modifiers{*this};
  Ref<DamageParameter> _damageParamenter;
  Ref<::MissileShooter> _shooter;
  Handle<::CollisionEventHandler> _collisionEventHandler;
  Handle<AnimationClipPlayerBase> _animation;
  Handle<Node> _parent, _shootBone;
  Handle<WarningAttackGuideBase> _warning;
  std::vector<AttachedEffect> _attachEffects;
  Vec3 _startPositionByShoot{0};
  int32_t _inheritCount = 0;
  float _shootSeVolume = 1, _shotIndexProgress = 1;

  Subject<Handle<GoMissileBase>> _subjectDestroyEvent, _subjectShootEvent;
  Subject<Handle<Collider>, Handle<GoCharacterBase>> _subjectDamageEvent;
  Subject<Collider&> _subjectObstacleEvent;
  Subject<Handle<GoCharacterBase>, int64_t> _subjectHitConfirm;
  Subject<Handle<GoCharacterBase>> _subjectKillEnemy;
};
