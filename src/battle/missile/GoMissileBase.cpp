/*
 * Carries one pooled missile through a flight. `Initiailze` resets the hidden object and gives it
 * a new flight id, `Shoot` marks the ground and starts `ShootInternal` at once or after a delay,
 * and `Update` then drives collider, life, volleys and movement until `DestroyProcess` clears the
 * object and tells the manager. Touches and confirmed hits come in through the subscriptions of
 * `CheckComponent` and go on to skills, listeners and shooter. Since the object is used again, a
 * coroutine keeps the flight id from before its wait and goes on only if `IsStill` accepts it.
 */
#include "battle/missile/GoMissileBase.h"

#include <algorithm>

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "engine/animation/AnimationClipPlayerBase.h"
#include "engine/core/Numbers.h"
#include "engine/core/Vector.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
/// Frames rarely add up to a time exactly.
constexpr float Tolerance = 0.001f;

// Runs from 1 to INT32_MAX and then starts at 1 again: INT32_MAX % INT32_MAX is 0, plus 1 is 1.
// Taking the remainder before adding keeps the sum from overflowing, and 0 is never given out, so
// that `HashCode`, its negative, stays below 0.
int32_t NextFlightId() {
  static int32_t last = 0;
  return last = last % INT32_MAX + 1;
}
}  // namespace

GoMissileBase::GoMissileBase() = default;
GoMissileBase::~GoMissileBase() = default;

// ---- Set-up

void GoMissileBase::Awake() {
  CheckComponent();
  OnAwake();
  _collisionEventHandler->DeActivate();
}

void GoMissileBase::CheckComponent() {
  // Both `Awake` and `Initiailze` come here, whichever is first. The handler doubles as the mark
  // that the subscriptions exist; a second pass would add them again and count each touch twice.
  if (_collisionEventHandler) return;
  _animation = Get<AnimationClipPlayerBase>();
  _collisionEventHandler = GetNode().Ensure<::CollisionEventHandler>();
  _collisionEventHandler->OnEnterTrigger().Subscribe(this, [this](Collider& collider) {
    if (_isFlying && !collider.IsDestroyed()) CommonCollisionProcess(collider);
  });
  if (!_collisionAttacker) return;
  _collisionAttacker->OnHitConfirmEvent().Subscribe(this, [this](Handle<GoCharacterBase> character, int64_t damage) {
    if (!_isFlying) return;
    // What hears of this hit may end the flight, and `Clear` then drops skills and shooter. So the
    // attack event follows only while the missile still flies.
    OnHitConfirm(*character, damage);
    if (_isFlying) SendAttackEvent(nullptr, character.get());
  });
}

// Needed before each `Shoot`. It sets the volume and the place in the volley back to 1, so a
// shooter has to give its own values afterwards.
void GoMissileBase::Initiailze(Handle<MissileManager> manager, E_Team myTeam, Ref<DataMissile> data,
                               Ref<DamageParameter> damageParameter, std::optional<Vec3> targetPos,
                               int32_t inheritCount) {
  CheckComponent();
  GetNode().SetActive(false);
  _manager = std::move(manager);
  _myTeam = myTeam;
  _data = std::move(data);
  _damageParamenter = std::move(damageParameter);
  _targetPos = targetPos;
  _inheritCount = inheritCount;
  _parent = _damageParamenter->Executor;
  // A wait left over from the former flight holds the old id, fails in `IsStill` and can't act on
  // this one.
  _flightId = NextFlightId();
  _flagDestroyed = false;
  _elapsedTime = _curLifeTime = 0;
  _shootSeVolume = _shotIndexProgress = 1;

  // These three serve one flight only; left open, listeners of the former flight would hear of
  // this one.
  _subjectKillEnemy.Close();
  _subjectHitConfirm.Close();
  _subjectShootEvent.Close();
  if (Row().IsMeleeMissile == 1) _damageParamenter->MarkAsMeleeMissile();
  if (_animation) _animation->Stop();
  PrepareExtraHitBox();
  _hits.Begin();
  _modifiers.Begin();
}

void GoMissileBase::PrepareExtraHitBox() {
  if (!_collisionAttacker) return;
  _collisionAttacker->Initialize(_damageParamenter, KnockBackPower(),
                                 [this](std::string_view tag) { return IsTargetTag(tag); });
}

// ---- The shot

void GoMissileBase::Shoot() {
  if (_flagDestroyed) return;
  // Comes before the warning, because `WarningPosition` may depend on the place that is chosen
  // here.
  OnShootStart();
  if (auto marked = Row().WarningTime > 0 ? WarningPosition() : std::nullopt) ShowWarningAsync(*marked).Forget();
  // A delay that rounds to 0 ms counts as none: 0.0004 s gives 0.4, then 0, and the missile starts
  // within this call.
  int32_t delayMs = Row().StartDelayTime > 0 ? RoundEven(Row().StartDelayTime * 1000) : 0;
  if (delayMs > 0) return ShootAsync(delayMs).Forget();
  ShootInternal();
}

Task<> GoMissileBase::ShootAsync(int32_t delayMs) {
  // Kept before the wait, during which the missile may end and be handed out again.
  const int32_t flight = _flightId;
  co_await DelayMs(delayMs);
  if (IsStill(flight)) ShootInternal();
}

void GoMissileBase::ShootInternal() {
  Node& node = GetNode();
  const MissileMaster& row = Row();
  _startPositionByShoot = node.Position();
  // Set before skills and listeners are told, since one of them may end the missile.
  // `DestroyProcess` clears the flag, and the check after the events then stops the start before
  // collider and motion are switched on for an object that has gone back.
  _isFlying = true;
  node.SetActive(true);
  _modifiers.Tell([this](MissileSkillBase& skill) { skill.OnShootEvent(*this); });
  _subjectShootEvent.Send(this);
  if (!_isFlying) return;

  const Node* parent = Parent();
  if (parent && row.LinkParentDirection == 1) node.SetForward(parent->Forward());
  if (row.ColliderStartDelay > 0) {
    ColliderTimer(row.ColliderStartDelay);
  } else {
    _collisionEventHandler->Activate();
  }
  ShowStart();
  // The scale bonuses are read here, so `OnShootEvent` is a skill's last chance to add one.
  _motion.Begin(node, row, parent, _addScaleByMissileSkill, _addScaleAccelByMissileSkill);

  _lifeTime = row.LifeTime;
  _colliderResetTime = row.ColliderResetTime;
  // `_curLifeTime` is left out on purpose of the order: `Initiailze` has set it to 0, and a value
  // that a skill gave it in `OnShootEvent` stays.
  _elapsedTime = _sinceColliderReset = 0;
  _isLifeOver = false;
  _firesVolleys = !row.MoveMissileScript.empty();
  _volleys = 0;
}

// ---- The flight

void GoMissileBase::Update() {
  if (!_isFlying) return;
  const int32_t flight = _flightId;
  const float delta = BattleTime::GetDeltaTime(_myTeam);
  _damageParamenter->ElapsedTimeForMissile = _elapsedTime += delta;
  if (_colliderResetTime > 0) ResetColliderInTurn(delta);
  if (const Node* parent = _motion.Follows() ? Parent() : nullptr) _motion.Follow(GetNode(), Row(), *parent);

  // It has one more frame after its time: whom its last step has reached is hurt.
  if (_isLifeOver) return DestroyProcess(false);
  // A `_lifeTime` of 0 sets no limit. With 1 s and frames of 0.25 s the sum is 1.0 in the fourth
  // frame, which isn't above the limit; the fifth marks the end and still flies, and the sixth
  // destroys.
  if (_lifeTime > 0 && (_curLifeTime += delta) > _lifeTime) EndAfterContacts();
  if (_motion.Grows() && !_motion.Grow(GetNode(), Row(), delta)) EndAfterContacts();
  if (_motion.Spins()) OnRotation(_motion.Spin(Row(), delta), delta);
  if (_firesVolleys) FireVolleysInTurn();
  // A rotation or volley of this frame may have ended the flight, so it is checked once more
  // before moving.
  if (IsStill(flight)) Fly(delta);
}

/// Whoever is still inside is hit again. What a frame brings too late is taken off the next wait, so that the number of
/// hits doesn't depend on the frames; none comes with the end.
void GoMissileBase::ResetColliderInTurn(float delta) {
  // While the collider is switched off for a time, the wait for the next reset stands still; a
  // reset now would switch it on too early.
  if (_collisionEventHandler->IsOnOffTimer()) return;
  _sinceColliderReset += delta;
  if (_sinceColliderReset < _colliderResetTime - Tolerance) return;
  // With a reset time of 0.5 and frames of 0.2 the sum reaches 0.6, resets and keeps 0.1, so the
  // next reset comes at 1.0 instead of 1.2. The lower bound catches a sum that `Tolerance` let
  // through slightly early.
  _sinceColliderReset = std::max(_sinceColliderReset - _colliderResetTime, 0.0f);
  // `Update` adds this frame to `_curLifeTime` only later, hence the `delta` here.
  if (_lifeTime > 0 && _curLifeTime + delta > _lifeTime - Tolerance) return;
  _collisionEventHandler->DeActivate();
  _collisionEventHandler->Activate();
}

void GoMissileBase::FireVolleysInTurn() {
  const MissileMaster& row = Row();
  // A limit of 0 means that volleys go on for the whole flight.
  if (row.MoveMissileLimitCount != 0 && _volleys >= row.MoveMissileLimitCount) return;
  const float first = row.MoveMissileStartDelay > 0 ? row.MoveMissileStartDelay : row.MoveMissileRepeatTime;
  // Reckoned from the start of the flight, so lateness doesn't add up. A delay of 0.5 and a repeat
  // time of 0.2 give volleys at 0.5, 0.7 and 0.9; without a delay they come at 0.2, 0.4 and 0.6.
  // At most one goes in a frame, and a long frame is made up for in the next ones.
  if (_elapsedTime < first + float(_volleys) * row.MoveMissileRepeatTime - Tolerance) return;
  ++_volleys;
  MoveMissile();
}

void GoMissileBase::FireChildren(const std::string& scriptId) {
  if (scriptId.empty()) return;
  Node& node = GetNode();
  // Children get their own copy without the skills, and count one generation more. This needs
  // `_shooter`, so a volley has to be fired before `Clear`.
  auto damage = _damageParamenter->Copy(&node);
  damage->MissileSkills = nullptr;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::DisableBugfixChildMissile) != 0) {
    damage->SetMonsterDamageBonus(nullptr);
  }
  _shooter
      ->ShootAsync(node.Position(), node.Forward() * Vec3(1, 0, 1), _manager->Script(scriptId), damage,
                   _inheritCount + 1, std::nullopt, _targetTrasform, &node)
      .Forget();
}

void GoMissileBase::OnRotation(float degreesASecond, float delta) {
  // The turn is multiplied from the left, so that it goes about `Up` itself and not about the axis
  // of a tilted missile. Normalizing keeps rounding errors from growing over many frames.
  GetNode().SetRotation(glm::normalize(AngleAxis(degreesASecond * delta, Up) * GetNode().Rotation()));
}

// The limits apply only once the acceleration does. A speed of 500 with an acceleration of -200
// and a delta of 0.5 becomes 400, and a lower limit of 450 lifts it to 450. The lower limit is
// asked first and wins if the two cross.
float GoMissileBase::Accelerated(float speed, float delta) const {
  const MissileMaster& row = Row();
  if (row.SpeedAccel == 0 || _elapsedTime <= row.SpeedAccelStartDelay) return speed;
  speed += delta * float(row.SpeedAccel);
  return speed < float(row.LimitSpeedMin) ? float(row.LimitSpeedMin) : std::min(speed, float(row.LimitSpeedMax));
}

// From 200 to 600, a place of 0.25 gives 400 * 0.25 + 200 = 300. Places outside 0 to 1 count as
// the nearer end.
float GoMissileBase::DistanceByVolleyPlace() const {
  const MissileMaster& row = Row();
  return float(row.DistanceMax - row.DistanceMin) * std::clamp(_shotIndexProgress, 0.0f, 1.0f) + float(row.DistanceMin);
}

/// A parent that has gone back to its pool comes out again as somebody else.
const Node* GoMissileBase::Parent() {
  if (_parent && !_parent->IsActive()) _parent = nullptr;
  return _parent.get();
}

bool GoMissileBase::IsOutOfWorldBounds() const {
  const Bounds* bounds = _manager ? _manager->WorldBounds() : nullptr;
  return bounds && !bounds->Contains(GetNode().Position());
}

void GoMissileBase::ColliderTimer(float seconds) { _collisionEventHandler->ColliderOnOffTimer(seconds); }

// ---- Hits

bool GoMissileBase::IsTargetTag(std::string_view tag) const { return BattleUtil::IsTargetTag(_myTeam, tag); }

std::string_view GoMissileBase::KeyForDamageTimeCheck() const {
  return Row().CheckOverlapDamageBySameMissile == 1 ? std::string_view(Row().MissileId) : std::string_view();
}

void GoMissileBase::SendAttackEvent(Collider* collider, GoCharacterBase* character) {
  _modifiers.Tell([&](MissileSkillBase& skill) { skill.OnAttackEvent(collider, character); });
  _subjectDamageEvent.Send(collider, character);
  // Asked after the events, since one of them may have ended the flight and so dropped the
  // shooter.
  if (character && _shooter) _shooter->TellTouch(*character, *this);
}

void GoMissileBase::SendObstacleEvent(Collider& collider) {
  _modifiers.Tell([&](MissileSkillBase& skill) { skill.OnCollisionObstacleEvent(collider); });
  _subjectObstacleEvent.Send(collider);
}

void GoMissileBase::SendHitConfirmEvent(GoCharacterBase& character, int64_t damage) {
  _modifiers.Tell([&](MissileSkillBase& skill) { skill.OnHitConfirmEvent(character, damage); });
  _subjectHitConfirm.Send(&character, damage);
  if (_shooter) _shooter->CountHit(character, damage);
}

// A kill is told in addition to the hit and after it, so a killing hit is also in the shooter's
// count.
void GoMissileBase::OnHitConfirm(GoCharacterBase& character, int64_t damage) {
  SendHitConfirmEvent(character, damage);
  if (!character.WouldDieOf(damage)) return;
  _subjectKillEnemy.Send(&character);
  if (_shooter) _shooter->TellKill(character);
}

// ---- The end

/// The pool gets it last: a listener may fire again, and must not be handed an object that is still being cleared.
void GoMissileBase::DestroyProcess(bool immediate) {
  // Effects, skills and listeners below may ask for the end again; the flag is set first, so that
  // such a call returns here.
  if (std::exchange(_flagDestroyed, true)) return;
  _isFlying = false;
  if (!immediate) {
    Guard([this] {
      ShowDestroyEffect();
      DestroyMissile();
    });
  }
  HideWarning();
  _collisionEventHandler->StopTimers();
  _collisionEventHandler->DeActivate();
  // Skills and listeners hear of the end while data, target and shooter are still in place, as
  // `Clear` comes after them.
  _modifiers.Tell([this](MissileSkillBase& skill) { skill.OnDestroyEvent(*this); });
  _subjectDestroyEvent.Send(this);
  Clear();
  if (_manager) _manager->OnDestroyMissileEvent(*this);
}

void GoMissileBase::DestroyMissile() { FireChildren(Row().DestroyMissileScript); }

// Bonuses are taken back here and not in `Initiailze`, so none reaches the next flight. `_manager`
// has to stay, because `DestroyProcess` calls it right afterwards.
void GoMissileBase::Clear() {
  StopRoutines();
  if (_animation) _animation->Pause();
  _curLifeTime = 0;
  _addSpeedRateByMissileSkill = _addScaleByMissileSkill = _addScaleAccelByMissileSkill = 0;
  _hits.End();
  ReturnAttachedEffects();
  _modifiers.End();
  _shooter = nullptr;
  _targetTrasform = _shootBone = _parent = nullptr;
}
