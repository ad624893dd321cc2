/*
 * Draws where an attack will go and answers whether a point lies within it. The line and the trail
 * look at their shooter in every frame and cast a new path when its forward direction has changed,
 * while the circle can be made to follow a node. Covers measures against what was last drawn or
 * run, so it has no way of its own to keep in step. Hiding sends the completion signal, on which
 * the manager destroys the node.
 */
#include "battle/view/WarningAttackGuides.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/MeshRenderer.h"

namespace {
/// On the ground.
float DistanceToWay(Vec3 point, Vec3 from, Vec3 to) {
  const Vec3 flat(1, 0, 1), way = (to - from) * flat, offset = (point - from) * flat;
  const float length = glm::dot(way, way);
  // Here `length` is the squared length, which makes the quotient a share of the way. From (0,0,0)
  // to (4,0,0), the point (7,5,4) gives 28 / 16, clamped to 1, so it is measured from the far end:
  // 5. A way of no length counts as a point.
  const float share = length > 0 ? glm::clamp(glm::dot(offset, way) / length, 0.0f, 1.0f) : 0;
  return glm::length(offset - way * share);
}
}  // namespace

Task<> WarningAttackGuideBase::HideAsync() {
  // Nothing may touch the guide after this, as the manager's listener destroys its node.
  _subjectComplete.Send();
  co_return;
}

std::vector<Vec3> WarningAttackGuideBase::GetPathByRaycast(Vec3 pos, Vec3 direction, uint32_t layermask,
                                                           int32_t reflectCount, std::string_view stopCastByTag,
                                                           int32_t maxDistance) {
  constexpr float height = 0.5f;
  // The limit holds for each cast and not for the whole path: 250 lets every leg run 2.5 units.
  const float length = maxDistance != 0 ? float(maxDistance) * 0.01f : float(INT32_MAX);
  std::vector<Vec3> path{{pos.x, height, pos.z}};
  // Two bounces mean three casts and at most four points. The start is always there, so the path
  // is never empty, but it may be the only point.
  for (int32_t cast = 0; cast <= reflectCount; ++cast) {
    auto hit = Physics::Raycast(path.back(), direction, length, layermask);
    if (!hit) {
      if (maxDistance >= 1) path.push_back(path.back() + Normalize(direction) * length);
      break;
    }
    path.emplace_back(hit->Point.x, height, hit->Point.z);
    if (!stopCastByTag.empty() && hit->Collider->GetNode().HasTag(stopCastByTag)) break;
    direction = glm::reflect(direction, hit->Normal);
  }
  return path;
}

void WarningAttackGuideGround::Follow(Handle<Node> whom) {
  EveryFrame().Subscribe(this, [=, this] {
    // The height is dropped, so the mark stays on the ground when its node leaves it. Once the
    // node is gone the mark rests where it was.
    if (whom) GetNode().SetPosition(whom->Position() * Vec3(1, 0, 1));
  });
}

bool WarningAttackGuideGround::Covers(Vec3 point, float margin) const {
  auto disc = GetNode().GetBelow<MeshRenderer>();
  // Half the drawn width is the radius, so the scale given at the spawn is already in it.
  return disc && DistanceXZ(GetNode().Position(), point) < disc->WorldBounds().Extents().x + margin;
}

void WarningAttackGuideLine::Initialize(Handle<Node> shootTrm, float size, uint32_t layerMask, int32_t reflectCount,
                                        float customAngle, float limitDistance) {
  _lineRenderer->StartWidth = _lineRenderer->EndWidth = size;
  // `drawn` starts as zero, which no forward direction equals, so the first frame draws.
  _aiming = EveryFrame().Subscribe(this, [=, this, turn = Euler({0, customAngle, 0}), drawn = Vec3(0)]() mutable {
    if (!shootTrm || shootTrm->Forward() == drawn) return;
    drawn = shootTrm->Forward();
    auto path = GetPathByRaycast(shootTrm->Position(), Rotate(turn, drawn), layerMask, reflectCount, "", 0);
    // Two points are a single straight leg. With a limit of 4 on a leg of 10, the end moves to 0.4
    // of the way.
    if (path.size() == 2 && limitDistance != 0) {
      float length = glm::distance(path[0], path[1]);
      if (limitDistance <= length) path[1] = glm::mix(path[0], path[1], limitDistance / length);
    }
    _lineRenderer->SetPoints(path);
  });
}

bool WarningAttackGuideLine::Covers(Vec3 point, float margin) const {
  auto& points = _lineRenderer->Points();
  for (size_t i = 1; i < points.size(); ++i) {
    if (DistanceToWay(point, points[i - 1], points[i]) < _lineRenderer->StartWidth / 2 + margin) return true;
  }
  return false;
}

void WarningAttackGuideTrail::Initialize(Handle<Node> shootTrm, float moveTime, float size, uint32_t layermask,
                                         int32_t maxDistance) {
  _trailRenderer->StartWidth = _trailRenderer->EndWidth = size;
  _trailRenderer->Clear();
  _aiming = EveryFrame().Subscribe(this, [=, this, end = Time::Now(Clock::Game) + moveTime, used = Vec3(0)]() mutable {
    // Only the aiming ends here. A turn just before the end still starts a run of the full
    // moveTime.
    if (!shootTrm || Time::Now(Clock::Game) >= end) return _aiming.Dispose();
    if (shootTrm->Forward() == used) return;
    used = shootTrm->Forward();
    auto path = GetPathByRaycast(shootTrm->Position(), used, layermask, 0, "", maxDistance);
    Run(path.front(), path.back(), moveTime);
  });
}

bool WarningAttackGuideTrail::Covers(Vec3 point, float margin) const {
  return DistanceToWay(point, _from, _to) < _trailRenderer->StartWidth / 2 + margin;
}

// Keeps both ends for Covers. The trail is cleared after the jump to the start, or the jump would
// be drawn too, and the old tween has to go, or two would move the node at once.
void WarningAttackGuideTrail::Run(Vec3 from, Vec3 to, float moveTime) {
  _from = from;
  _to = to;
  GetNode().SetPosition(from);
  _trailRenderer->Clear();
  if (_tweener) _tweener->Kill();
  _tweener = Tween(this, moveTime, [=, this](float share) { GetNode().SetPosition(glm::mix(from, to, share)); });
}

Task<> WarningAttackGuideTrail::HideAsync() {
  // Aiming and movement stop before the base class signals the end, since the node may not outlive
  // that signal.
  _aiming.Dispose();
  if (_tweener) _tweener->Kill();
  _trailRenderer->Clear();
  return WarningAttackGuideBase::HideAsync();
}
