// The part of a step that moves bodies and pushes solid colliders apart.
#include <cmath>
#include <glm/geometric.hpp>
#include <stdexcept>

#include "engine/physics/ContactWorld.h"

namespace {
constexpr float skin = 0.01f;       // colliders that rest against each other stay this near
constexpr float margin = 0.1f;      // how much further pushes may carry a body within a step
constexpr float longestWay = 0.2f;  // a faster body moves in pieces, so that it can't pass a wall
constexpr int mostPieces = 100;
constexpr int rounds = 4;  // of pushing; a crowd that needs more goes on in the next step

int PiecesOf(Vec3 way) {
  float length = glm::length(way);
  return length <= longestWay ? 1 : static_cast<int>(std::min(float(mostPieces), std::ceil(length / longestWay)));
}
}  // namespace

void ContactWorld::BeginStep() {
  for (BodyId id = 0; id < static_cast<BodyId>(_bodies.size()); ++id) {
    BodySlot& slot = _bodies[id];
    slot.Moved = slot.Yielding = Vec3(0);
    slot.IsPushable = slot.Data && CanBePushed(id);
    if (!slot.IsPushable) continue;
    slot.Yielding = slot.Data->Freedom / std::max(slot.Data->Mass, 1e-6f);
    if (!slot.Data->UsesGravity) slot.Yielding.y = 0;
  }
}

void ContactWorld::Shift(BodyId id, Vec3 way) {
  _bodies[id].Moved += way;
  for (ColliderId collider : _bodies[id].Colliders) _colliders[collider].Form.Center += way;
}

void ContactWorld::MoveBodies(float seconds) {
  if (_isReporting) throw std::logic_error("a contact handler must not step its world");
  BeginStep();
  for (BodyId id = 0; id < static_cast<BodyId>(_bodies.size()); ++id) {
    if (!_bodies[id].IsPushable) continue;
    ContactBody& body = *_bodies[id].Data;
    Vec3 fall{0, body.UsesGravity ? -Gravity * seconds : 0, 0};
    Vec3 way = (body.Velocity + fall * 0.5f) * body.Freedom * seconds;  // exactly on the parabola of a throw
    body.Velocity = (body.Velocity + fall) * body.Freedom;
    if (way != Vec3(0)) Advance(id, way);
    body.Moved = _bodies[id].Moved;  // as far as it walks; `Retrace` asks before pushes are added
  }

  _pushes.clear();
  for (ColliderId id = 0; id < static_cast<ColliderId>(_kinds.size()); ++id) {
    if (_kinds[id] != Kind::Solid) continue;
    const BodyId body = _colliders[id].Body;
    if (body != noBody && _bodies[body].IsPushable) FindPushes(id, false, _pushes);
  }
  for (int round = 0; round < rounds; ++round) {
    for (Push& push : _pushes) PushApart(push);
  }
  for (Push& push : _pushes) {  // whatever the crowd does, nobody ends up in a wall
    if (push.YieldingB == Vec3(0)) PushApart(push);
  }
  for (BodyId id = 0; id < static_cast<BodyId>(_bodies.size()); ++id) {
    const BodySlot& slot = _bodies[id];
    if (!slot.Data) continue;
    if (slot.Moved != Vec3(0)) {
      Retrace(id);
      for (ColliderId collider : slot.Colliders) Place(collider);
    }
    slot.Data->Moved = slot.Moved;
  }

  _solidPairs.Begin();
  for (Push& push : _pushes) {
    const Collider &a = _colliders[push.A], &b = _colliders[push.B];
    if (!push.Touches) {
      Gap gap = GapBetween(a.Form, b.Form, false);
      push.Touches = gap.Distance <= skin;
      push.Normal = gap.Normal;
    }
    if (!push.Touches) continue;
    Brake(push);
    _solidPairs.Add({push.A, push.B, a.Stamp, b.Stamp, push.Normal});
  }
}

void ContactWorld::Advance(BodyId id, Vec3 way) {
  const int pieces = PiecesOf(way);
  for (int piece = 0; piece < pieces; ++piece) {
    Shift(id, way / float(pieces));
    for (ColliderId collider : _bodies[id].Colliders) Place(collider);
    if (pieces > 1) LeaveWalls(id);
  }
}

/// Pushes know only the walls within the margin. A body that they carried further goes that way again, in pieces.
void ContactWorld::Retrace(BodyId id) {
  const Vec3& moved = _bodies[id].Moved;
  const Vec3 goal = moved, pushed = goal - _bodies[id].Data->Moved;
  if (glm::length(pushed) <= margin) return;
  Shift(id, -pushed);
  for (int left = PiecesOf(pushed); left > 0; --left) {
    Shift(id, MoveTowards(moved, goal, longestWay) - moved);
    LeaveWalls(id);
  }
}

void ContactWorld::LeaveWalls(BodyId id) {
  _wallPushes.clear();
  for (ColliderId collider : _bodies[id].Colliders) {
    if (_kinds[collider] == Kind::Solid) FindPushes(collider, true, _wallPushes);
  }
  for (Push& push : _wallPushes) PushApart(push);
}

void ContactWorld::FindPushes(ColliderId id, bool isWallsOnly, std::vector<Push>& pushes) {
  const Collider& self = _colliders[id];
  Vec3 yielding = _bodies[self.Body].Yielding, reach = self.Extents + margin;
  Vec2 center{self.Form.Center.x, self.Form.Center.z}, extents{reach.x, reach.z};
  _solids.Each(center, extents, _meets[self.Layer], [&](ColliderId otherId) {
    const Collider& other = _colliders[otherId];
    if (other.Body == self.Body) return;
    const BodySlot* body = other.Body != noBody ? &_bodies[other.Body] : nullptr;
    if (body && body->IsPushable && (isWallsOnly || otherId < id)) return;
    if (std::abs(self.Form.Center.y - other.Form.Center.y) >= reach.y + other.Extents.y) return;
    pushes.push_back({id, otherId, yielding, body ? body->Yielding : Vec3(0)});
  });
}

void ContactWorld::PushApart(Push& push) {
  const Shape &a = _colliders[push.A].Form, &b = _colliders[push.B].Form;
  Vec3 yielding = push.YieldingA + push.YieldingB;
  Gap gap = GapBetween(a, b, yielding.y == 0);
  if (gap.Distance >= 0) return;
  if (!push.Touches) push.Normal = Normalize(gap.Normal);
  push.Touches = push.Normal != Vec3(0);

  // A normal that leads up in part counts for what it has over the ground.
  Vec3 square = gap.Normal * gap.Normal;
  float resistance = glm::dot(square, yielding);
  if (resistance <= 0) return;
  Vec3 way = gap.Normal * (-gap.Distance * (square.x + square.y + square.z) / resistance);
  if (push.YieldingA != Vec3(0)) Shift(_colliders[push.A].Body, way * push.YieldingA);
  if (push.YieldingB != Vec3(0)) Shift(_colliders[push.B].Body, -way * push.YieldingB);
}

void ContactWorld::Brake(const Push& push) {
  BodyId bodyB = _colliders[push.B].Body;
  Vec3& a = _bodies[_colliders[push.A].Body].Data->Velocity;
  Vec3 b = CanBePushed(bodyB) ? _bodies[bodyB].Data->Velocity : Vec3(0);
  float closing = -glm::dot(a - b, push.Normal);
  if (closing <= 0) return;
  Vec3 square = push.Normal * push.Normal;
  float yieldingA = glm::dot(square, push.YieldingA), yieldingB = glm::dot(square, push.YieldingB);
  if (yieldingA + yieldingB <= 0) return;
  float shareA = yieldingA / (yieldingA + yieldingB);
  a += push.Normal * std::clamp(-glm::dot(a, push.Normal), 0.0f, closing * shareA);
  if (yieldingB <= 0) return;
  _bodies[bodyB].Data->Velocity -= push.Normal * std::clamp(glm::dot(b, push.Normal), 0.0f, closing * (1 - shareA));
}
