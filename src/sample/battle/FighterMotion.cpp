/*
 * Moves the body by a velocity put together in each physics step from walking, the lunge that
 * clips set and the push of blows. GoTo only notes the wish to walk and now and then starts a
 * search; the way arrives later, and until then the fighter follows the old one, if there is one.
 * Turning is limited in speed and follows the walk before a point given to Face.
 */
#include "sample/battle/FighterMotion.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/path/PathGrid.h"
#include "sample/battle/Fighter.h"

void FighterMotion::GoTo(Vec3 goal) {
  constexpr float near = 0.5f;
  // Set before the early return, so that walking goes on along the way already found.
  _walks = true;
  // One search at a time, at least 0.3 seconds between two starts, and none while the goal is
  // within half a unit of the one searched for.
  if (_searches || Time::Now() < _searchAgain || (_hasWay && DistanceXZ(goal, _goal) < near)) return;
  _goal = goal;
  FindWayAsync().Forget();
}

Task<> FighterMotion::FindWayAsync() {
  constexpr double pause = 0.3;
  _searches = true;
  _searchAgain = Time::Now() + pause;
  List<Vec3> way = co_await PathGrid::Active()->FindPathAsync(GetNode().Position(), _goal, _graph);
  _searches = false;
  _way.SetPath(way.Items());
  // A single point or none leads nowhere.
  _hasWay = way.Count() > 1;
}

void FighterMotion::Stop() { _walks = _hasWay = false; }

void FighterMotion::Face(Vec3 point) {
  _look = point - GetNode().Position();
  _look.y = 0;
}

void FighterMotion::FixedUpdate() {
  const float seconds = Time::Delta();
  // Both flags are needed: a search that ends after Stop sets _hasWay again, and only _walks then
  // keeps the fighter standing.
  const Vec3 direction = _walks && _hasWay ? WalkingDirection() : Vec3(0);
  if (direction != Vec3(0)) _look = direction;

  Node& node = GetNode();
  const Vec3 forward = node.Forward();
  if (_look != Vec3(0)) node.SetForward(RotateTowards(forward, Normalize(_look), glm::radians(_turnSpeed) * seconds));

  constexpr float friction = 9;
  // The exponential makes the decay independent of the step's length: a push of 7 is down to about
  // 2.8 after a tenth of a second.
  _push *= std::exp(-friction * seconds);
  Get<Body>()->Velocity = direction * _speed + forward * _lunge + _push;
  ShowSpeed(direction == Vec3(0) ? 0 : _speed / _runSpeed);
}

Vec3 FighterMotion::WalkingDirection() {
  constexpr float ahead = 0.6f;
  const Vec3 place = GetNode().Position();
  _way.MoveToClosest(place);
  // Aims at a point 0.6 further along the way, which rounds the corners.
  _way.SetDistance(_way.Distance() + ahead);
  Vec3 toWay = _way.Position() - place;
  toWay.y = 0;
  return _way.Remaining() == 0 && DistanceXZ(_way.Position(), place) < 0.1f ? Vec3(0) : Normalize(toWay);
}

/// Legs neither start nor stop at once.
void FighterMotion::ShowSpeed(float speed) {
  constexpr float change = 6;
  if (speed == _shownSpeed) return;
  // From standing to a share of 1 takes a sixth of a second.
  _shownSpeed = MoveTowards(_shownSpeed, speed, change * Time::Delta());
  static constexpr NameHash parameter("LocomotionSpeed");
  Get<Fighter>()->Figure().SetFloat(parameter, _shownSpeed);
}

void FighterMotion::OnDisable() {
  // Nothing of the walk, lunge or push may carry over into the next life.
  Stop();
  _lunge = 0;
  _push = _look = Vec3(0);
  if (auto body = Get<Body>()) body->Velocity = Vec3(0);
}
