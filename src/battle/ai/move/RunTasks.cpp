/*
 * Moves characters by three tasks that differ in how they find their direction: a charge along the
 * facing that can bounce, a retreat from the target, and a flight to a corner of the field. The
 * charge keeps a direction of its own and starts once its animation lets it. The other two search
 * a way in a routine that runs beside the updates, and stand by until _isSearchComplete says that
 * the way can be used. They begin a new search when the old way is used up, and end where none is
 * found.
 */
#include "battle/ai/AiTypes.h"
#include "battle/ai/move/FieldWays.h"
#include "battle/ai/move/NcMoveBase.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageBackgroundManager.h"
#include "engine/core/Routine.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/path/PathInterpolator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ContactListener.h"

/// A charge straight ahead, in which an enemy or a pet hurts what it touches.
class NcRunForward : public NcMoveBase {
public:
  float SpeedRate = 3, SpeedRateMin = 1, SpeedRateMax = 5, SpeedRateAccel = 0;
  float RunDistance = 3000;     ///< Hundredths of a unit.
  bool IsStopByDamage = false;  ///< A hit makes it fail.
  bool IgnoreKnockback = true, EnableBodyDamage = true;
  float BodyDamageRate = 1;
  int32_t BodyKnockbackPower = 100;
  bool EnableStopTime = true;
  float CheckStopTime = 3;
  bool IsReflectDirection = false;  ///< It bounces off obstacles, and loses some speed each time.
  FIELDS(SpeedRate, SpeedRateMin, SpeedRateMax, SpeedRateAccel, RunDistance, IsStopByDamage, IgnoreKnockback,
         EnableBodyDamage, BodyDamageRate, BodyKnockbackPower, EnableStopTime, CheckStopTime, IsReflectDirection)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    if (auto enemy = Enemy()) enemy->SetSuperArmor(true);
    if (Enemy() || dynamic_cast<GoCharacterPet*>(&Agent())) {
      Agent().SetBodyDamage(EnableBodyDamage, BodyDamageRate, BodyKnockbackPower);
    }
    // SpeedRate is taken as it is; the limits apply from the first change on. A rate of 6 without
    // acceleration stays 6 until a bounce makes it 5.4, which is cut to 5.
    _currentSpeedRate = SpeedRate;
    Agent().SetKnockbackLock(IgnoreKnockback);
    if (IsReflectDirection) Agent().ColliderTimer(0.05f);  // it bounces off what it touches already, too
    _curStopTime = 0;
    if (IsStopByDamage) {
      Keep(Agent().CollisionEventHandler()->OnCollisionDamageEvent().Subscribe([this](auto&&) { EndAction(false); }));
    }
    MeasureRun();

    _targetDirection = FieldWays::OnGround(Facing());
    // Without a dash motion the run starts in the next update; with one it waits for OnDash, and
    // CheckStopTime doesn't count meanwhile.
    _canMove = !Animation().IsExistDash();
    Hold([this](bool on) { Animation().Dash(on); });
    Keep(Animation().OnDash().Subscribe([this] { _canMove = true; }));
  }

  // Adds up the ground really covered from frame to frame, so the legs after a bounce count and
  // pushing against a wall adds nothing. A RunDistance of 3000 ends the charge past 30 units.
  void MeasureRun() {
    Keep(EveryFrame().Subscribe([this, run = 0.0f, last = Position()]() mutable {
      if (!AboutEqual(SpeedRateAccel, 0)) ChangeSpeed(TeamDelta() * SpeedRateAccel);
      run += Distance(std::exchange(last, Position()), Position());
      if (run * 100 > RunDistance) EndAction();
    }));
  }

  void OnUpdate() override {
    if (!_canMove) return;
    Move(_targetDirection, _currentSpeedRate);
    if (!EnableStopTime) return;
    _curStopTime += TeamDelta();
    if (_curStopTime > CheckStopTime) EndAction();
  }

  void OnCollisionObstacle(const Collision& contact) override {
    // Only a contact that the charge runs into turns it. Where the direction already leads away
    // from the surface, as after a bounce in a corner, reflecting again would send it back in.
    if (!IsReflectDirection || glm::dot(_targetDirection, contact.Normal) >= 0) return;
    _targetDirection = FieldWays::OnGround(glm::reflect(_targetDirection, contact.Normal));
    Agent().LookAtDirect(Position() + _targetDirection * 100.0f);
    // The loss is a tenth of the starting rate, not of the current one: 3 becomes 2.7, then 2.4,
    // and never less than SpeedRateMin.
    ChangeSpeed(-0.1f * SpeedRate);
    Agent().ColliderTimer(0.05f);
  }

  void ChangeSpeed(float change) {
    _currentSpeedRate = std::min(std::max(_currentSpeedRate + change, SpeedRateMin), SpeedRateMax);
  }

  // Takes back what OnExecute gave the character, which would otherwise keep its armor, its
  // knockback lock and its harmful touch after the charge.
  void OnStop() override {
    NcMoveBase::OnStop();
    Agent().SetKnockbackLock(false);
    if (EnableBodyDamage) Agent().SetBodyDamage(false, 1, 100);
    if (auto enemy = Enemy()) enemy->SetSuperArmor(false);
  }

  Vec3 _targetDirection{0};
  float _curStopTime = 0, _currentSpeedRate = 0;
  bool _canMove = false;  // a dash motion says when
};

/// Some steps straight away from the target. The distance is counted at the character's own speed, whatever the rate.
class NcRunBackward : public NcMoveBase {
public:
  float SpeedRate = 1, RunDistance = 3;
  FIELDS(SpeedRate, RunDistance)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    _currentDistance = 0;
    // Looks twice a second whether the way is nearly used up, and then searches on from where the
    // character stands. The flag keeps a second search from starting while one is under way.
    Keep(Interval(0.5f).Subscribe(this, [this](int64_t) {
      if (_isSearchComplete && _interpolator.Remaining() < 0.5f) PlayBeside(Search());
    }));
    PlayBeside(Search());
  }

  // Aims 5 units straight away from where the target is now, or at the wall if one comes sooner.
  // The target is looked up anew for each search, so a later leg follows its moves.
  Routine Search() {
    constexpr float reach = 5;
    _isSearchComplete = false;
    auto target = FindTarget();
    if (!target) co_return EndAction();
    const Vec3 away = Normalize(FieldWays::OnGround(Position() - target->GetNode().Position()));
    const Vec3 goal =
        FieldWays::WallAlong(Position(), away, reach).value_or(FieldWays::OnGround(Position()) + away * reach);
    auto way = co_await FieldWays::FindAsync(Position(), BattleManager::Instance()->Util()->GetNearestPosition(goal));
    if (way.size() < 2) co_return EndAction();
    FieldWays::Follow(_interpolator, way, Position());
    _isSearchComplete = true;
  }

  void OnUpdate() override {
    if (!_isSearchComplete) return;
    const float step = Time::Delta() * Agent().Status()->MoveSpeed();
    _currentDistance += step;
    // The walker advances by the same step as the count, without SpeedRate, and only its tangent
    // steers the character.
    _interpolator.SetDistance(_interpolator.Distance() + step);
    Move(_interpolator.Tangent(), SpeedRate);
    if (_currentDistance >= RunDistance) EndAction();
  }

  PathInterpolator _interpolator;
  float _currentDistance = 0;
  bool _isSearchComplete = false;
};

/// Flees to the corner of the field that lies most directly away from the target, until that is far enough behind.
class NcRunawayFromTarget : public NcMoveBase {
public:
  float SpeedRate = 1;
  float SearchCornerDistanceOver = 3;  ///< Nearer corners are no refuge.
  float StopByDistance = 0.1f;
  bool IsStopByTime = false;  ///< Then it runs on from corner to corner.
  float StopTime = 5;
  FIELDS(SpeedRate, SearchCornerDistanceOver, StopByDistance, IsStopByTime, StopTime)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    // Held for the whole run: it goes on fleeing from this one even if the character's target
    // changes.
    _target = Agent().Target();
    _curStopTime = 0;
    PlayBeside(Search());
  }

  Routine Search() {
    _isSearchComplete = false;
    auto corner = _target ? Refuge() : std::nullopt;
    if (!corner) co_return EndAction();
    _resultPath =
        co_await FieldWays::FindAsync(Position(), BattleManager::Instance()->Util()->GetNearestPosition(*corner));
    _moveIndex = 0;
    _isSearchComplete = true;
    // An empty way must end the task here, since OnUpdate would take it for a finished one and,
    // with IsStopByTime, search again.
    if (_resultPath.empty()) EndAction();
  }

  // Compares the corners as seen from the hunter and takes the one with the smallest angle to the
  // line through the character. With the hunter at 0, 0 and the character at 2, 0, a corner at 10,
  // 5 (27 degrees) beats one at 10, -8 (39 degrees). Nothing comes back where all corners are too
  // near.
  std::optional<Vec3> Refuge() const {
    const Vec3 hunter = _target->GetNode().Position(), away = FieldWays::OnGround(Position() - hunter);
    std::optional<Vec3> best;
    float bestAngle = 0;
    for (Vec3 corner : StageBackgroundManager::Current()->WorldCorner()) {
      const float angle = FieldWays::AngleBetween(away, corner - hunter);
      if (Distance(corner, Position()) <= SearchCornerDistanceOver || (best && angle >= bestAngle)) continue;
      best = corner;
      bestAngle = angle;
    }
    return best;
  }

  void OnUpdate() override {
    if (!_isSearchComplete) return;
    if (_moveIndex >= _resultPath.size()) return IsStopByTime ? PlayBeside(Search()) : EndAction();

    const Vec3 waypoint = _resultPath[_moveIndex];
    Move(Normalize(waypoint - Position()), SpeedRate);
    // A long step would pass the point again and again.
    const float step = std::max(Time::Delta(), Time::FixedStep()) * Agent().Status()->MoveSpeed() * SpeedRate;
    // At a speed of 6 and a step of 0.05 seconds, a point counts as reached from 0.3 units away
    // instead of 0.1.
    if (Distance(waypoint, Position()) <= std::max(0.1f, step)) ++_moveIndex;

    if (_target && Distance(_target->GetNode().Position(), Position()) > StopByDistance) return EndAction();
    if (!IsStopByTime) return;
    // Time spent searching isn't counted, because OnUpdate returns before this.
    _curStopTime += Time::Delta();
    if (_curStopTime > StopTime) EndAction();
  }

  Handle<GoCharacterBase> _target;
  List<Vec3> _resultPath;
  size_t _moveIndex = 0;
  float _curStopTime = 0;
  bool _isSearchComplete = false;
};

void AddRunTasks(TypeRegistry& types) { types.Add<NcRunForward, NcRunBackward, NcRunawayFromTarget>(); }
