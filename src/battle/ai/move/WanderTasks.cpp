/*
 * Lets characters roam, either straight on with bounces or along searched ways to far spots. Both
 * share a pace that switches between two rates, at each bounce or each new leg, and is eased
 * toward the new rate while walking. The straight walk needs only a direction and a time. The
 * other searches each leg in a routine beside the updates, which do nothing until the way is
 * there.
 */
#include "battle/ai/AiTypes.h"
#include "battle/ai/move/FieldWays.h"
#include "battle/ai/move/NcMoveBase.h"
#include "battle/character/status/CharacterStatus.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeRegistry.h"
#include "engine/path/PathInterpolator.h"
#include "engine/physics/ContactListener.h"
#include "master/define/CharacterEnums.h"
#include "master/define/StageEnums.h"

/// Roams at two paces in turn, and eases from one to the other.
class NcWander : public NcMoveBase {
public:
  float SpeedRateMin = 1, SpeedRateMax = 1;
  FIELDS(SpeedRateMin, SpeedRateMax)

protected:
  float NextPace() const { return _flagSpeedMax ? SpeedRateMax : SpeedRateMin; }

  // Takes the pace whose turn it is and leaves the other for the next call. The turn isn't reset
  // between runs.
  void SwitchPace() {
    _targetSpeedRate = NextPace();
    _flagSpeedMax = !_flagSpeedMax;
  }

  void Walk(Vec3 direction) {
    // Closes a share of the gap each frame: from 1 toward 3 with a delta of 0.02, the rate becomes
    // 1.04.
    _speedRate = Lerp(_speedRate, _targetSpeedRate, TeamDelta());
    Move(direction, _speedRate);
  }

  float _speedRate = 1, _targetSpeedRate = 1;

private:
  bool _flagSpeedMax = true;
};

/// Straight on in any direction for a while, bouncing off what it meets.
class NcWalkAround : public NcWander {
public:
  float TargetTimeMin = 1, TargetTimeMax = 1;
  bool IsDirection4 = false;  ///< Only left or right.
  FIELDS(TargetTimeMin, TargetTimeMax, IsDirection4)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    Random& random = Random::Shared();
    const float x = random.Range(-1.0f, 1.0f), z = random.Range(-1.0f, 1.0f);
    _targetDirection = {x, 0, IsDirection4 ? 0 : z};
    _current = 0;
    _targetTime = random.Range(TargetTimeMin, TargetTimeMax);
    SwitchPace();
    // The walk starts at full pace; only the switches at bounces are eased.
    _speedRate = _targetSpeedRate;
  }

  void OnUpdate() override {
    _current += TeamDelta();
    _current > _targetTime ? EndAction() : Walk(_targetDirection);
  }

  void OnCollisionObstacle(const Collision& contact) override {
    SwitchPace();
    _targetDirection = glm::reflect(_targetDirection, contact.Normal);
  }

  Vec3 _targetDirection{0};
  float _current = 0, _targetTime = 1;
};

/// From one far spot to the next, with a rest before each leg, until it has walked enough or a foe comes for it.
class NcWalkAroundPath : public NcWander {
public:
  int32_t SearchArea = 5000;
  float RestTime = 0, LifeTime = 2;
  E_PathGraphType PathType = E_PathGraphType::Default;
  bool StopByTargetDistance = true;
  float StopDistance = 3;
  FIELDS(SearchArea, RestTime, LifeTime, PathType, StopByTargetDistance, StopDistance)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    _curTime = 0;
    // Only looks at the next pace; SwitchPace in SearchLeg then makes the same one the goal, so
    // the first leg needs no easing.
    _speedRate = NextPace();
    _target = Choose(E_TargetForAI::TargetTeam);
    _target ? PlayBeside(SearchLeg()) : EndAction();
  }

  Routine SearchLeg() {
    _isSearchComplete = false;
    auto spot = FieldWays::PickFarSpot(Position() + Up * 0.2f, SearchArea, Position());
    if (!spot) co_return EndAction();
    auto way = co_await FieldWays::FindAsync(Position(), *spot, PathType);
    SwitchPace();
    if (way.size() < 2) co_return EndAction();
    FieldWays::Follow(_interpolator, way, Position());
    _isSearchComplete = true;
  }

  void OnUpdate() override {
    if (!_isSearchComplete) return;
    if (StopByTargetDistance && IsHunted()) return EndAction();

    _interpolator.SetDistance(_interpolator.Distance() + TeamDelta() * Agent().Status()->MoveSpeed() * _speedRate);
    // The walker moves on even while the character rests or is held up, so it is brought back once
    // it is over a unit away.
    if (Distance(_interpolator.Position(), Position()) > 1) _interpolator.MoveToClosest(Position());
    if (_curRestTime < RestTime) {
      _curRestTime += TeamDelta();
    } else {
      // Only walking uses up LifeTime; rests and searches don't.
      _curTime += TeamDelta();
      Walk(_interpolator.Tangent());
    }

    // A leg ends a unit early. This comes before the check of LifeTime, so a walk whose time runs
    // out here ends only after the next search.
    if (_interpolator.Remaining() < 1) {
      _curRestTime = 0;
      Agent().Stop();
      PlayBeside(SearchLeg());
    } else if (_curTime > LifeTime) {
      EndAction();
    }
  }

  // Being near isn't enough: the foe must also have this character as its target.
  bool IsHunted() const {
    return _target && _target->Target() == &Agent() &&
           Distance(_target->GetNode().Position(), Position()) < StopDistance;
  }

  PathInterpolator _interpolator;
  Handle<GoCharacterBase> _target;
  float _curTime = 0, _curRestTime = 0;
  bool _isSearchComplete = false;
};

void AddWanderTasks(TypeRegistry& types) { types.Add<NcWalkAround, NcWalkAroundPath>(); }
