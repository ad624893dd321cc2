// Rays, lines and spheres that ask a contact world what is where.
#include <glm/geometric.hpp>

#include "engine/physics/ContactWorld.h"

namespace {
constexpr float piece = 4;  // a ray looks along itself in pieces and ends where it has hit
constexpr int mostCastPieces = 16;
}  // namespace

// Visits what lies near the line between two points, seen from above. The height isn't looked at,
// so the visitor has to test the shape itself. A grid without colliders in the asked layers is
// skipped.
template <class Visit>
void ContactWorld::EachNear(Vec3 from, Vec3 to, uint32_t mask, Visit&& visit) const {
  Vec3 center = (from + to) * 0.5f, extents = glm::abs(to - from) * 0.5f;
  if (mask & _solidLayers) _solids.Each({center.x, center.z}, {extents.x, extents.z}, mask, visit);
  if (mask & _triggerLayers) _triggers.Each({center.x, center.z}, {extents.x, extents.z}, mask, visit);
}

std::optional<CastHit> ContactWorld::CastRay(Vec3 origin, Vec3 direction, float length, uint32_t mask) const {
  direction = Normalize(direction);
  // Written this way round, the test also turns away a length that is no number.
  if (direction == Vec3(0) || !(length > 0)) return {};

  CastHit best;
  best.Distance = length;
  auto look = [&](ColliderId id) {
    RayHit hit;
    // The best distance so far is the limit for the next shape, so farther hits drop out early.
    if (!::CastRay(_colliders[id].Form, origin, direction, best.Distance, hit)) return;
    // At equal distance the lower id wins, so the result doesn't depend on the order in the grid.
    if (best.Collider != noCollider && hit.Distance == best.Distance && id >= best.Collider) return;
    best = {id, hit.Distance, origin + direction * hit.Distance, hit.Normal};
  };
  float start = 0;
  // A ray of length 10 looks at 0 to 4, 4 to 8 and 8 to 10. With a hit at 5 it ends after the
  // second piece, because the next start, 8, lies behind the hit.
  for (int i = 0; i < mostCastPieces && start < best.Distance; ++i, start += piece) {
    EachNear(origin + direction * start, origin + direction * std::min(start + piece, best.Distance), mask, look);
  }
  // After 16 pieces, 64 units, without a nearer hit, one pass over all colliders replaces further
  // pieces.
  if (start < best.Distance) {
    for (ColliderId id = 0; id < static_cast<ColliderId>(_colliders.size()); ++id) {
      if (_kinds[id] != Kind::Off && (mask >> _colliders[id].Layer & 1)) look(id);
    }
  }
  if (best.Collider == noCollider) return {};
  return best;
}

std::optional<CastHit> ContactWorld::CastLine(Vec3 from, Vec3 to, uint32_t mask) const {
  return CastRay(from, to - from, Distance(from, to), mask);
}

void ContactWorld::OverlapSphere(Vec3 center, float radius, uint32_t mask, std::vector<ColliderId>& found) const {
  Shape sphere = Shape::Sphere(center, radius);
  std::vector<std::pair<float, ColliderId>> order;
  EachNear(center - radius, center + radius, mask, [&](ColliderId id) {
    const Shape& shape = _colliders[id].Form;
    if (Overlaps(sphere, shape)) order.emplace_back(Distance(shape.ClosestPoint(center), center), id);
  });
  // Nearest first, by the distance to the closest point of the shape; the id decides between
  // equals.
  std::sort(order.begin(), order.end());
  found.clear();
  for (auto [distance, id] : order) found.push_back(id);
}

bool ContactWorld::TouchesSphere(Vec3 center, float radius, uint32_t mask) const {
  Shape sphere = Shape::Sphere(center, radius);
  bool touches = false;
  EachNear(center - radius, center + radius, mask,
           [&](ColliderId id) { touches = touches || Overlaps(sphere, _colliders[id].Form); });
  return touches;
}
