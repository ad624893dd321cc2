#pragma once
#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/path/PathGrid.h"
#include "engine/path/PathInterpolator.h"

enum class E_PathGraphType : int32_t;
class GoCharacterBase;

/// Finds a character's way to a point or to another character and tells, frame by frame, where to go. Its owner does
/// the moving:
///
///   auto path = New<AStarPathMoveHelper>(character, 0.2f, false, E_PathGraphType::Default);
///   path->SetTargetPosition(point);
///   …each frame: if (!path->Update(1)) character->Move(path->Direction(), 1, true, true);
///
/// Searches and timers end when it is dropped.
class AStarPathMoveHelper : public Object {
public:
  /// With `recalculate` it searches again whenever a target character has moved on by a unit.
  AStarPathMoveHelper(Handle<GoCharacterBase> parent, float stopByDistance, bool recalculate, E_PathGraphType graph);
  ~AStarPathMoveHelper() override;

  float StopByDistance;
  float RecalculatePathTime = 0.1f;  ///< Seconds; counts from the next `SetTarget`.

  /// Null changes nothing.
  void SetTarget(Handle<GoCharacterBase> character);
  void SetTargetPosition(Vec3 targetpos);
  /// Goes on by this frame's step. True when the character has arrived or there is no way.
  bool Update(float speedRate);
  void Clear();

  /// It has a way to follow.
  bool IsReady() const { return _isSearchComplete && !_forceCompleteByError; }
  bool IsComplete() const;
  bool IsError() const { return _forceCompleteByError; }
  // Those of the character itself while it isn't ready.
  Vec3 Position() const;
  Vec3 Direction() const;
  /// The corners that the last search found, before smoothing.
  const List<Vec3>& Path() const { return _resultPath; }

private:
  void Search(Vec3 to);
  static Routine AwaitSearch(Handle<AStarPathMoveHelper> self, PathRequest request);
  void StopSearch();
  void TakePath(List<Vec3> points);
  void FollowTarget();
  bool TouchesTarget() const;

  Handle<GoCharacterBase> _parent, _target;
  bool _isRecalculate;
  E_PathGraphType _graphType;
  bool _isSearchComplete = false, _forceCompleteByError = false;
  List<Vec3> _resultPath;
  PathInterpolator _interpolator;
  Vec3 _currentTargetPos{0};
  Handle<Routine::State> _search;
  std::optional<PathRequest> _request;
  Subscription _disposeRecalculate;
};
