#include "battle/ai/AiTypes.h"
#include "battle/ai/move/NcMoveBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/AStarPathMoveHelper.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/character/DataCharacter.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"

/// Walks along a way that is searched at the start. Without a way it ends as if it had arrived. Its time limits count
/// the frames' seconds, however slow its side is.
class NcPathMove : public NcMoveBase {
protected:
  AStarPathMoveHelper& StartPath(float stopDistance, bool recalculate, E_PathGraphType graph) {
    _secondsMoved = 0;
    _pathMover = New<AStarPathMoveHelper>(Self(), stopDistance, recalculate, graph);
    return *_pathMover;
  }

  /// Whether it took a step; it doesn't while the search runs, or where the task has ended.
  bool Step(float speedRate, bool endsOnArrival = true) {
    if (!_pathMover->IsReady()) {
      if (_pathMover->IsError()) EndAction();
      return false;
    }
    if (_pathMover->Update(speedRate) && endsOnArrival) {
      EndAction();
      return false;
    }
    Move(_pathMover->Direction(), speedRate);
    return IsRunning();
  }

  bool CountsPast(float seconds) { return (_secondsMoved += Time::Delta()) > seconds; }

  void OnStop() override {
    if (_pathMover) _pathMover->Clear();
    NcMoveBase::OnStop();
  }

private:
  Ref<AStarPathMoveHelper> _pathMover;
  float _secondsMoved = 0;
};

class NcMoveByCoordinate : public NcPathMove {
public:
  Vec2 Coordinate{0.5f, 0.5f};  ///< Shares of the field, from its near left corner.
  float SpeedRate = 1, StopByDistance = 0.2f;
  bool IsStopByTime = false;
  float StopTime = 5;
  E_PathGraphType _pathType = E_PathGraphType::Default;
  FIELDS(Coordinate, SpeedRate, StopByDistance, IsStopByTime, StopTime, _pathType)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    const bool walks = Agent().Data()->MoveType() != E_MoveType::Flying;
    StartPath(StopByDistance, false, _pathType)
        .SetTargetPosition(BattleManager::Instance()->Util()->NormalizePositionToWorldPosition(Coordinate, walks));
  }

  void OnUpdate() override {
    if (Step(SpeedRate) && IsStopByTime && CountsPast(StopTime)) EndAction();
  }
};

/// Leads the fight back to the middle of the field. Fails where its character stands there, and where all foes stand
/// farther out: who keeps to the edge is fought there.
class NcMoveBackToMiddle : public NcPathMove {
public:
  float SpeedRate = 1, StopTime = 2;
  float RestTime = 2;  ///< Between two times.
  FIELDS(SpeedRate, StopTime, RestTime)

private:
  void OnExecute() override {
    auto& battle = *BattleManager::Instance();
    auto& ground = *battle.Stage()->BackgroundManager();
    auto foes = battle.Util()->GetTargetTeamManager(Agent().MyTeam());
    auto foe = ground.GetFoeFartherIn(Position(), *foes);
    if (Time::Now() < _restsUntil || !foe) return EndAction(false);
    NcMoveBase::OnExecute();
    Agent().SetTarget(foe);  // a dash on the way goes there too
    StartPath(1, false, E_PathGraphType::Default)
        .SetTargetPosition(battle.Util()->GetNearestPosition(ground.WorldBound().Center()));
  }

  void OnUpdate() override {
    if (Step(SpeedRate) && CountsPast(StopTime)) EndAction();
    if (!IsRunning()) _restsUntil = Time::Now() + RestTime;  // what a dash breaks off begins anew behind it
  }

  double _restsUntil = 0;
};

/// To where the closest foe stands at the start, right up to it.
class NcMoveToClosestEnemy : public NcPathMove {
public:
  float MoveSpeed = 1, TargetTime = 2;
  FIELDS(MoveSpeed, TargetTime)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    auto foe = ClosestFoe();
    if (!foe || foe->IsDie()) return EndAction();
    StartPath(0.2f, false, E_PathGraphType::Default).SetTarget(foe);
  }

  void OnUpdate() override {
    if (Step(MoveSpeed) && CountsPast(TargetTime)) EndAction();
  }
};

/// Makes somebody its target and follows them around what is in the way.
class NcRunToTargetByPath : public NcPathMove {
public:
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  float SpeedRate = 1, StopByDistance = 0.5f;
  float RecalculatePathTime = 0.3f;  ///< With 0 it keeps its first way.
  float StopTime = 5;
  E_PathGraphType PathType = E_PathGraphType::Default;
  E_MoveStopTypeForAI StopType = E_MoveStopTypeForAI::DistanceOrTime;
  FIELDS(TargetTeam, SpeedRate, StopByDistance, RecalculatePathTime, StopTime, PathType, StopType)

private:
  void OnExecute() override {
    _target = Choose(TargetTeam);
    if (!_target || _target->IsDie()) return EndAction();
    Agent().SetTarget(_target);
    if (GapBetween(Agent(), *_target) < StopByDistance) return EndAction();

    NcMoveBase::OnExecute();
    const bool recalculates = RecalculatePathTime > 0;
    AStarPathMoveHelper& path = StartPath(StopByDistance, recalculates, PathType);
    path.RecalculatePathTime = recalculates ? std::max(RecalculatePathTime, 0.1f) : 0;
    path.SetTarget(_target);
    if (!Agent().Data()->IsVehicle()) Agent().LookAtDirect(_target->GetNode().Position());
  }

  void OnUpdate() override {
    if (!Step(SpeedRate, StopType != E_MoveStopTypeForAI::Time) || StopType == E_MoveStopTypeForAI::Distance) return;
    if (CountsPast(StopTime) || (StopType == E_MoveStopTypeForAI::AttackRange && IsInAttackRange())) EndAction();
  }

  bool IsInAttackRange() const {
    return Agent().IsAttackRange(_target, GlobalConfigMaster::GetFloat(E_GlobalConfig::NcPathAttackRangeAdd));
  }

  Handle<GoCharacterBase> _target;
};

/// In a straight line at somebody, whatever is in the way.
class NcMoveToTargetDirecton : public NcMoveBase {
public:
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  E_MoveStopTypeForAI StopType = E_MoveStopTypeForAI::DistanceOrTime;
  float MoveSpeed = 1;
  float TargetTime = 2;  ///< 0 for no limit.
  bool IsDirection4Only = false;
  float StopByDistance = 1;
  float RecalculatePathTime = 0;  ///< With 0 it keeps its first aim.
  FIELDS(TargetTeam, StopType, MoveSpeed, TargetTime, IsDirection4Only, StopByDistance, RecalculatePathTime)

private:
  void OnExecute() override {
    NcMoveBase::OnExecute();
    _curTime = _currentRecalculateTime = 0;
    _target = Choose(TargetTeam);
    if (!_target || _target->IsDie()) return EndAction();
    _currentDirection = GetDiretion();
  }

  void OnUpdate() override {
    if (!_target || _target->IsDie()) return EndAction();
    Move(_currentDirection, MoveSpeed);
    if (RecalculatePathTime > 0) RenewAim();
    if (TargetTime > 0 && StopType != E_MoveStopTypeForAI::Distance) {
      _curTime += Time::Delta();
      if (_curTime > TargetTime) return EndAction();
    }
    if (StopType != E_MoveStopTypeForAI::Time && GapBetween(Agent(), *_target) <= StopByDistance) EndAction();
  }

  void RenewAim() {
    _currentRecalculateTime += TeamDelta();
    if (_currentRecalculateTime <= RecalculatePathTime) return;
    _currentDirection = GetDiretion();
    _currentRecalculateTime = 0;
  }

  Vec3 GetDiretion() const {
    Vec3 way = _target->GetNode().Position() - Position();
    if (IsDirection4Only) (std::abs(way.x) > std::abs(way.z) ? way.z : way.x) = 0;
    return Normalize(way);
  }

  Handle<GoCharacterBase> _target;
  Vec3 _currentDirection{0};
  float _curTime = 0, _currentRecalculateTime = 0;
};

void AddGoalMoveTasks(TypeRegistry& types) {
  types
      .Add<NcMoveByCoordinate, NcMoveBackToMiddle, NcMoveToClosestEnemy, NcRunToTargetByPath, NcMoveToTargetDirecton>();
}
