/*
 * Leads a character along a path found on the grid, to a fixed place or after a moving target.
 * Setting a target starts a search; its answer reaches `TakePath`, which smooths the points and
 * lays them under the interpolator. From then on `Update` moves a guide point along the path each
 * frame, and `Position` and `Direction` tell the mover where that is. The helper doesn't move the
 * character itself. Only one search is open at a time, as a new one ends the one before.
 */
#include "battle/skill/active/AStarPathMoveHelper.h"

#include "base/motion/SimpleSmoothPathModifier.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleTime.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/define/StageEnums.h"

namespace {
// Distances in world units, and the height at which the gap between two bodies is measured.
constexpr float TargetMovedOn = 1, OffThePath = 1, BodyGapHeight = 0.5f;
}

AStarPathMoveHelper::AStarPathMoveHelper(Handle<GoCharacterBase> parent, float stopByDistance, bool recalculate,
                                         E_PathGraphType graph)
    : StopByDistance(stopByDistance), _parent(std::move(parent)), _isRecalculate(recalculate), _graphType(graph) {}

AStarPathMoveHelper::~AStarPathMoveHelper() { StopSearch(); }

// Null keeps the present target. The old timer ends first, so two never run side by side.
void AStarPathMoveHelper::SetTarget(Handle<GoCharacterBase> character) {
  if (!character) return;
  _target = character;
  _disposeRecalculate.Dispose();
  _currentTargetPos = character->GetNode().Position();
  Search(_currentTargetPos);
  if (!_isRecalculate) return;
  _disposeRecalculate = Interval(RecalculatePathTime).Subscribe(_parent.get(), [this](int64_t) { FollowTarget(); });
}

void AStarPathMoveHelper::FollowTarget() {
  if (!_target || !_parent->GetNode().IsActive()) return;
  Vec3 position = _target->GetNode().Position();
  // Measured from the place last searched for, not from the last tick, so slow steps add up: at
  // 0.4 a tick, the third makes 1.2 and starts a new search.
  if (Distance(position, _currentTargetPos) < TargetMovedOn) return;
  _currentTargetPos = position;
  Search(position);
}

// Forgets the target too, or `Update` would still end the move on touching it.
void AStarPathMoveHelper::SetTargetPosition(Vec3 targetpos) {
  Search(targetpos);
  _disposeRecalculate.Dispose();
  _target = nullptr;
}

void AStarPathMoveHelper::Clear() {
  _disposeRecalculate.Dispose();
  _isSearchComplete = false;
  StopSearch();
}

void AStarPathMoveHelper::Search(Vec3 to) {
  StopSearch();
  // Until the new answer comes, `Update` reports false and the old path isn't advanced.
  _isSearchComplete = _forceCompleteByError = false;
  auto grid = PathGrid::Active();
  // Without a grid, an empty path ends the move at once instead of leaving it waiting.
  if (!grid) return TakePath({});
  Vec3 from = _parent->GetNode().Position();
  _request = grid->FindPathAsync({from.x, 0, from.z}, {to.x, 0, to.z}, ToText(_graphType));
  _search = _parent->StartRoutine(AwaitSearch(this, *_request));
}

// Holds its own copy of the request, since `TakePath` resets the helper's while this routine is
// still running.
Routine AStarPathMoveHelper::AwaitSearch(Handle<AStarPathMoveHelper> self, PathRequest request) {
  List<Vec3> points = nullptr;
  try {
    points = co_await request;
  } catch (const Cancelled&) {
    points = {};  // the grid has gone, and every way with it
  }
  self->TakePath(points);
}

// The routine stops before its request is cancelled; the other way round, it could take the
// cancellation for an empty path and end the move.
void AStarPathMoveHelper::StopSearch() {
  if (auto search = std::exchange(_search, {})) search->Stop();
  if (auto request = std::exchange(_request, std::nullopt)) request->Cancel();
}

// Fewer than two points make no way to walk, which counts as arrived. Otherwise the guide starts
// at the point closest to the character, who may have moved during the search.
void AStarPathMoveHelper::TakePath(List<Vec3> points) {
  _request.reset();
  _isSearchComplete = true;
  _resultPath = points;
  _forceCompleteByError = points.size() < 2;
  if (_forceCompleteByError) return;
  _interpolator.SetPath(SimpleSmoothPathModifier{.maxSegmentLength = 0.5f}.SmoothSimple(points.Items()));
  _interpolator.MoveToClosest(_parent->GetNode().Position());
}

// True once the move is over: at the path's end, without a path, or on touching the target. At a
// frame time of 0.02, speed 5 and rate 1, the guide advances by 0.1.
bool AStarPathMoveHelper::Update(float speedRate) {
  if (!_isSearchComplete) return false;
  if (IsComplete()) return true;

  GoCharacterBase& parent = *_parent;
  // The guide waits during a knockback.
  if (!parent.IsKnockBack()) {
    float step = BattleTime::GetDeltaTime(parent.MyTeam()) * parent.Status()->MoveSpeed() * speedRate;
    _interpolator.SetDistance(_interpolator.Distance() + step);
  }
  Vec3 position = parent.GetNode().Position();
  // A character pushed more than 1 away from the guide goes on from the nearest part of the path,
  // rather than back to where it left.
  if (Distance(position, _interpolator.Position()) > OffThePath) _interpolator.MoveToClosest(position);
  return _target && TouchesTarget();
}

// Measures from surface to surface, not between centres, so large bodies stop earlier. The own
// point is set to a fixed height before the target's closest point is sought.
bool AStarPathMoveHelper::TouchesTarget() const {
  Vec3 own = _parent->Collider()->ClosestPoint(_target->GetNode().Position());
  own.y = BodyGapHeight;
  return Distance(_target->Collider()->ClosestPoint(own), own) < StopByDistance;
}

bool AStarPathMoveHelper::IsComplete() const {
  return _forceCompleteByError || (_isSearchComplete && _interpolator.Remaining() < StopByDistance);
}

// Until the path is ready, this is the character's own place, so a mover that follows it stays
// put.
Vec3 AStarPathMoveHelper::Position() const {
  return IsReady() ? _interpolator.Position() : _parent->GetNode().Position();
}

// Likewise keeps the present facing until there is a path to follow.
Vec3 AStarPathMoveHelper::Direction() const {
  return IsReady() ? _interpolator.Tangent() : _parent->GetNode().Forward();
}
