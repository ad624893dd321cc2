/*
 * Keeps colliders and bodies in slots named by ids and tells a handler which colliders touch.
 * Switched-on colliders lie in a grid for solids or one for triggers, and counts by layer decide
 * which group searches which. In a step, `MoveBodies` gathers the solid pairs first; `Report` then
 * finds the trigger pairs, compares both kinds with the last look and delivers the changes. Stamps
 * tie a pair to the time its colliders were switched on, so handlers may switch colliders while
 * contacts are being told.
 */
#include "engine/physics/ContactWorld.h"

#include <bit>
#include <stdexcept>
#include <utility>

void ContactWorld::SetMeeting(int layer, int other, bool meets) {
  auto set = [&](int of, int with) { _meets[of] = (_meets[of] & ~(1u << with)) | uint32_t(meets) << with; };
  set(layer, other);
  set(other, layer);
}

ColliderId ContactWorld::Add(const Shape& shape, int layer, bool isTrigger, BodyId body) {
  ColliderId id;
  if (_free.empty()) {
    id = static_cast<ColliderId>(_colliders.size());
    _colliders.emplace_back();
    _kinds.emplace_back();
  } else {
    id = _free.back();
    _free.pop_back();
  }
  Collider& collider = _colliders[id];
  collider.Form = shape;
  collider.Extents = shape.Extents();
  collider.Layer = static_cast<uint8_t>(layer);
  collider.IsTrigger = isTrigger;
  collider.IsUsed = true;
  SetBody(id, body);
  // Comes last, because it counts and places the collider by the layer, kind and shape set above.
  SetEnabled(id, true);
  return id;
}

void ContactWorld::Remove(ColliderId id) {
  if (!_colliders[id].IsUsed) return;
  // Must come before `IsUsed` is cleared, or `SetEnabled` would return at once and leave the
  // collider in its grid.
  SetEnabled(id, false);
  SetBody(id, noBody);
  _colliders[id].IsUsed = false;
  // The id isn't free yet: the other side still has to hear an exit that names it.
  _leaving.push_back(id);
}

void ContactWorld::Move(ColliderId id, Vec3 center) {
  _colliders[id].Form.Center = center;
  Place(id);
}

void ContactWorld::SetShape(ColliderId id, const Shape& shape) {
  _colliders[id].Form = shape;
  _colliders[id].Extents = shape.Extents();
  Place(id);
}

void ContactWorld::SetLayer(ColliderId id, int layer) {
  Collider& collider = _colliders[id];
  // The count has to leave the old layer before the layer changes, and enters the new one after.
  if (collider.IsOn) Count(collider, -1);
  collider.Layer = static_cast<uint8_t>(layer);
  if (!collider.IsOn) return;
  Count(collider, 1);
  Place(id);
}

void ContactWorld::SetTrigger(ColliderId id, bool isTrigger) {
  bool isOn = _colliders[id].IsOn;
  if (_colliders[id].IsTrigger == isTrigger) return;
  // The kind decides the grid and the group, so it changes while the collider is off. Switching on
  // again gives a new stamp, and its contacts begin anew.
  SetEnabled(id, false);
  _colliders[id].IsTrigger = isTrigger;
  SetEnabled(id, isOn);
}

void ContactWorld::SetBody(ColliderId id, BodyId body) {
  BodyId last = std::exchange(_colliders[id].Body, body);
  if (last == body) return;
  if (last != noBody) std::erase(_bodies[last].Colliders, id);
  if (body != noBody) _bodies[body].Colliders.push_back(id);
}

void ContactWorld::SetEnabled(ColliderId id, bool enabled) {
  Collider& collider = _colliders[id];
  if (collider.IsOn == enabled || !collider.IsUsed) return;
  collider.IsOn = enabled;
  // Off and on again within one step makes two new stamps, so a pair from before no longer matches
  // and enters again.
  collider.Stamp = ++_stamp;
  _kinds[id] = !enabled ? Kind::Off : collider.IsTrigger ? Kind::Trigger : Kind::Solid;
  Count(collider, enabled ? 1 : -1);
  if (enabled) {
    Place(id);
  } else {
    GridOf(collider).Take(id);
  }
}

BodyId ContactWorld::AddBody(ContactBody& body) {
  BodyId id;
  if (_freeBodies.empty()) {
    id = static_cast<BodyId>(_bodies.size());
    _bodies.emplace_back();
  } else {
    id = _freeBodies.back();
    _freeBodies.pop_back();
  }
  _bodies[id].Data = &body;
  return id;
}

// The colliders stay in the world without a body; a second call does nothing.
void ContactWorld::RemoveBody(BodyId id) {
  if (!_bodies[id].Data) return;
  while (!_bodies[id].Colliders.empty()) SetBody(_bodies[id].Colliders.back(), noBody);
  _bodies[id].Data = nullptr;
  _freeBodies.push_back(id);
}

void ContactWorld::Count(const Collider& collider, int change) {
  // The layer masks hold a bit for each group that isn't empty, which lets searches skip the rest.
  Group& group = _groups[collider.IsTrigger][collider.Layer];
  group.Count += change;
  uint32_t bit = 1u << collider.Layer;
  (collider.IsTrigger ? _triggerLayers : _solidLayers) &= ~bit;
  if (group.Count > 0) (collider.IsTrigger ? _triggerLayers : _solidLayers) |= bit;
}

void ContactWorld::Place(ColliderId id) {
  const Collider& collider = _colliders[id];
  // One that is off keeps its new shape and is placed when it is switched on.
  if (!collider.IsOn) return;
  const Vec3 &center = collider.Form.Center, &extents = collider.Extents;
  GridOf(collider).Put(id, {{center.x, center.z}, {extents.x, extents.z}, 1u << collider.Layer});
}

void ContactWorld::Report(const Handler& handler) {
  if (_isReporting) throw std::logic_error("a contact handler must not step its world");
  size_t leaving = _leaving.size();  // these exits are the last to name them
  FindTouches();
  _solidPairs.Compare();
  Deliver(_solidPairs, handler, true);
  Deliver(_touches, handler, true);
  // Ids that a handler removed during this report lie behind the first `leaving` ones and wait for
  // the next report.
  _free.insert(_free.end(), _leaving.begin(), _leaving.begin() + leaving);
  _leaving.erase(_leaving.begin(), _leaving.begin() + leaving);
}

// Tells enters and exits of triggers between steps. Stays, solid pairs and the release of ids are
// left to `Report`.
void ContactWorld::Refresh(const Handler& handler) {
  if (_isReporting) throw std::logic_error("a contact handler must not step its world");
  FindTouches();
  Deliver(_touches, handler, false);
}

// Lets the smaller of two groups search the larger one, so that a pair is found from one side.
// With 10 solids and 200 triggers the solids make 10 searches and the triggers none for them. Two
// solid groups don't search each other here, as their pairs come from `MoveBodies`.
void ContactWorld::ShareSearches() {
  uint32_t used = _solidLayers | _triggerLayers;
  for (int layer = 0; layer < layers; ++layer) {
    for (bool isTrigger : {false, true}) {
      Group& group = _groups[isTrigger][layer];
      group.Solids = group.Triggers = 0;
      if (group.Count == 0) continue;
      for (uint32_t rest = _meets[layer] & used; rest != 0; rest &= rest - 1) {
        int other = std::countr_zero(rest);
        int solids = _groups[false][other].Count, triggers = _groups[true][other].Count;
        // Of equally large groups the solid ones search, then the lower layer.
        bool isBefore = !isTrigger || other > layer;
        if (isTrigger && solids > group.Count) group.Solids |= 1u << other;
        // The last condition is for triggers within one layer: the group is as large as itself and
        // not before itself, so it would otherwise be left out.
        if (triggers > group.Count || (triggers == group.Count && isBefore) || (isTrigger && other == layer)) {
          group.Triggers |= 1u << other;
        }
      }
    }
  }
}

void ContactWorld::FindTouches() {
  ShareSearches();
  _touches.Begin();
  for (ColliderId id = 0; id < static_cast<ColliderId>(_kinds.size()); ++id) {
    if (_kinds[id] == Kind::Off) continue;
    const Collider& self = _colliders[id];
    const Group& group = _groups[self.IsTrigger][self.Layer];
    if (!(group.Solids | group.Triggers)) continue;

    auto look = [&](ColliderId otherId) {
      const Collider& other = _colliders[otherId];
      // Colliders without a body share `noBody` and may well touch each other.
      if (self.Body == other.Body && self.Body != noBody) return;
      // Both search the same group here, so the lower id alone adds the pair.
      if (self.IsTrigger && other.IsTrigger && self.Layer == other.Layer && otherId <= id) return;
      // The grid compares x and z; this cheap test of the height spares many exact ones.
      if (std::abs(self.Form.Center.y - other.Form.Center.y) >= self.Extents.y + other.Extents.y) return;
      if (Overlaps(self.Form, other.Form)) _touches.Add({id, otherId, self.Stamp, other.Stamp});
    };
    Vec2 center{self.Form.Center.x, self.Form.Center.z}, extents{self.Extents.x, self.Extents.z};
    if (group.Solids) _solids.Each(center, extents, group.Solids, look);
    if (group.Triggers) _triggers.Each(center, extents, group.Triggers, look);
  }
  _touches.Compare();
}

// Ranks who hears a new contact first: solid colliders of a pushable body, then its triggers, then
// all others.
int ContactWorld::TargetRank(ColliderId id) const {
  return !CanBePushed(_colliders[id].Body) ? 0 : _colliders[id].IsTrigger ? 1 : 2;
}

void ContactWorld::Tell(ContactPairs::Pair& pair, bool isToA, const Handler& handler) {
  ColliderId self = isToA ? pair.A : pair.B, other = isToA ? pair.B : pair.A;
  // A removed collider hears nothing more, but the other side still hears about it.
  if (!_colliders[self].IsUsed) return;
  (isToA ? pair.IsHeardByA : pair.IsHeardByB) = true;
  // Pairs from `FindTouches` have no normal, which marks them as triggers. The normal is turned
  // for B, so that it points towards the one who hears.
  handler({pair.Phase, self, other, pair.Normal != Vec3(0), isToA ? pair.Normal : -pair.Normal});
}

void ContactWorld::Deliver(ContactPairs& pairs, const Handler& handler, bool isStep) {
  struct Reporting {
    bool& Flag;
    explicit Reporting(bool& flag) : Flag(flag) { Flag = true; }
    // Clears the flag even if a handler throws; otherwise each later step would be refused.
    ~Reporting() { Flag = false; }
  } reporting(_isReporting);
  auto isOnA = [&](const ContactPairs::Pair& pair) { return _colliders[pair.A].Stamp == pair.StampA; };
  auto isOnB = [&](const ContactPairs::Pair& pair) { return _colliders[pair.B].Stamp == pair.StampB; };

  // Exits come first. A side that was switched off meanwhile has another stamp and isn't told,
  // while the side that stayed on is.
  for (ContactPairs::Pair& pair : pairs.Before()) {
    if (pair.Phase != ContactPhase::Exit) continue;
    if (pair.IsHeardByA && isOnA(pair)) Tell(pair, true, handler);
    if (pair.IsHeardByB && isOnB(pair)) Tell(pair, false, handler);
  }
  for (ContactPairs::Pair& pair : pairs.Now()) {
    // Stamps are asked again for each pair, as a handler called for an earlier one may have
    // switched a collider off.
    if ((pair.Phase == ContactPhase::Stay && !isStep) || !isOnA(pair) || !isOnB(pair)) continue;
    bool isAFirst = TargetRank(pair.A) >= TargetRank(pair.B);
    Tell(pair, isAFirst, handler);
    Tell(pair, !isAFirst, handler);
  }
}
