#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/path/PathInterpolator.h"
#include "engine/physics/Body.h"

/// Walks a fighter along the ways of the path grid, turns it, and lets its clips know how fast it is.
class FighterMotion : public Component, public AnimationReceiver {
public:
  /// May be called each frame with a goal that moves: ways are searched now and then.
  void GoTo(Vec3 goal);
  void Stop();
  /// Turns on the spot; a way that it walks comes first.
  void Face(Vec3 point);
  /// Throws it back; it slides to a halt.
  void Push(Vec3 velocity) { _push += velocity; }

  // Called by the clips.
  void OnMoveStart(float speed) { _lunge = speed; }
  void OnMoveEnd() { _lunge = 0; }
  void FootL() {}
  void FootR() {}
  void OnJumpStartEvent() {}
  void OnSummonEvent() {}
  CLIP_METHODS(OnMoveStart, OnMoveEnd, FootL, FootR, OnJumpStartEvent, OnSummonEvent)

protected:
  void FixedUpdate() override;
  void OnDisable() override;

private:
  Task<> FindWayAsync();
  Vec3 WalkingDirection();
  void ShowSpeed(float speed);

  float _speed = 4;        // units a second
  float _runSpeed = 4;     // at which the legs run as fast as they can
  float _turnSpeed = 600;  // degrees a second
  std::string _graph = "Default";
  FIELDS(_speed, _runSpeed, _turnSpeed, _graph)

private:
  PathInterpolator _way;
  Vec3 _goal{0}, _look{0}, _push{0};
  bool _walks = false, _hasWay = false, _searches = false;
  double _searchAgain = 0;
  float _lunge = 0, _shownSpeed = 0;
};
