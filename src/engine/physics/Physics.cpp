/*
 * Keeps scene components and the ContactWorld in step; the world knows them only by ids.
 * Components report changes through the static functions; moved colliders wait in `_moved` until
 * Settle hands their shapes over, which happens before a question is answered, a step is made or a
 * refresh reports. The frame loop drives Step and Refresh, and the contacts they bring go through
 * Tell, which turns ids back into colliders by indexing `_colliders`.
 */
#include "engine/physics/Physics.h"

#include "engine/core/TypeRegistry.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/ContactWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/FetchNext.h"

namespace {
// While this is null, calls from colliders and bodies do nothing, but questions and settings
// throw.
Physics* current = nullptr;

std::optional<RaycastHit> ToRaycastHit(const std::optional<CastHit>& hit, const std::vector<Collider*>& colliders) {
  if (!hit) return {};
  return RaycastHit{colliders[hit->Collider], hit->Distance, hit->Point, hit->Normal};
}
}  // namespace

Physics::Physics(FrameLoop& loop) : _world(std::make_unique<ContactWorld>()) {
  // Must come before the assignment. A constructor that throws runs no destructor, so the first
  // physics stays current.
  if (current) throw std::logic_error("there is a physics already");
  current = this;
  loop.Do(Phase::Physics, [this] { Step(); });
  loop.Do(Phase::Start, [this] { Refresh(); });
}

Physics::~Physics() { current = nullptr; }

Physics& Physics::Current() {
  if (!current) throw std::logic_error("there is no physics");
  return *current;
}

void Physics::RegisterTypes() { TypeRegistry::Shared().Add<Body, SphereCollider, CapsuleCollider, BoxCollider>(); }

void Physics::SetMeeting(int32_t layer, int32_t other, bool meets) {
  Current()._world->SetMeeting(layer, other, meets);
}
float Physics::Gravity() { return Current()._world->Gravity; }

// ---- Questions

std::optional<RaycastHit> Physics::Raycast(Vec3 origin, Vec3 direction, float length, uint32_t layers) {
  Current().Settle();
  return ToRaycastHit(Current()._world->CastRay(origin, direction, length, layers), Current()._colliders);
}

std::optional<RaycastHit> Physics::Linecast(Vec3 from, Vec3 to, uint32_t layers) {
  Current().Settle();
  return ToRaycastHit(Current()._world->CastLine(from, to, layers), Current()._colliders);
}

std::vector<Handle<Collider>> Physics::OverlapSphere(Vec3 center, float radius, uint32_t layers) {
  Current().Settle();
  std::vector<ColliderId> ids;
  Current()._world->OverlapSphere(center, radius, layers, ids);
  std::vector<Handle<Collider>> found;
  for (ColliderId id : ids) found.push_back(Current()._colliders[id]);
  return found;
}

bool Physics::CheckSphere(Vec3 center, float radius, uint32_t layers) {
  Current().Settle();
  return Current()._world->TouchesSphere(center, radius, layers);
}

// ---- What colliders and bodies tell

void Physics::SwitchOn(Collider& collider) {
  if (!current) return;
  current->_hasNew = true;
  if (collider._id != noCollider) {
    // Moves made while it was off were skipped by Settle, so the shape is renewed before the
    // collider counts again.
    if (collider._isStale) current->Place(collider);
    current->_world->SetEnabled(collider._id, true);
    return;
  }
  collider._isStale = false;
  collider._id = current->_world->Add(collider.GetShape(), collider.GetNode().Layer(), collider._isTrigger);
  // Ids index the table directly and may be reused, so it grows only for an id past its end: id 5
  // makes five entries six.
  if (collider._id >= static_cast<ColliderId>(current->_colliders.size())) {
    current->_colliders.resize(collider._id + 1);
  }
  current->_colliders[collider._id] = &collider;
  RenewBody(collider);
}

void Physics::SwitchOff(Collider& collider) {
  if (current && collider._id != noCollider) current->_world->SetEnabled(collider._id, false);
}

void Physics::RenewPlace(Collider& collider) {
  if (current) current->_moved.push_back(Ref(&collider));
}

void Physics::RenewLayer(Collider& collider) {
  if (current && collider._id != noCollider) current->_world->SetLayer(collider._id, collider.GetNode().Layer());
}

void Physics::RenewBody(Collider& collider) {
  if (!current || collider._id == noCollider) return;
  auto body = collider.GetNode().GetAbove<Body>();
  current->_world->SetBody(collider._id, body ? body->_id : noBody);
}

void Physics::Forget(Collider& collider) {
  if (!current || collider._id == noCollider) return;
  // The entry in `_colliders` stays, because the exit still to be reported names this id and Tell
  // looks it up. `_gone` holds a Ref until then.
  current->_world->Remove(std::exchange(collider._id, noCollider));
  current->_gone.push_back(Ref(&collider));
}

void Physics::Adopt(Body& body) {
  if (!current) return;
  body._id = current->_world->AddBody(body);
  if (body._id >= static_cast<BodyId>(current->_bodies.size())) current->_bodies.resize(body._id + 1);
  current->_bodies[body._id] = &body;
  // Each collider looks for its body anew instead of being handed this one, so those for which
  // GetAbove finds another keep that.
  for (auto& collider : body.GetNode().GetAllBelow<Collider>(true)) RenewBody(*collider);
}

void Physics::Forget(Body& body) {
  if (!current || body._id == noBody) return;
  current->_bodies[body._id] = nullptr;
  current->_world->RemoveBody(std::exchange(body._id, noBody));
}

// ---- Steps

void Physics::Settle() {
  for (size_t i = 0; i < _moved.size(); ++i) {
    FetchNext<sizeof(Collider)>(_moved, i);
    const Ref<Collider> collider = std::move(_moved[i]);
    // A collider may be queued several times; the first Place clears the mark and later entries
    // fall through. Inactive ones stay stale until SwitchOn places them.
    if (collider->_isStale && collider->IsActive()) Place(*collider);
  }
  _moved.clear();
}

void Physics::Place(Collider& collider) {
  collider._isStale = false;
  _world->SetTrigger(collider._id, collider._isTrigger);
  _world->SetShape(collider._id, collider.GetShape());
}

void Physics::Step() {
  _lastStep = Time::Frame();
  // Cleared before the report, so that whatever handlers switch on during it counts as new again.
  _hasNew = false;
  Settle();
  _world->MoveBodies(Time::Delta());
  // Nodes follow before the report, so handlers find them where the step has left them. Removed
  // bodies leave null slots.
  for (Body* body : _bodies) {
    if (body && body->Moved != Vec3(0)) body->GetNode().SetPosition(body->GetNode().Position() + body->Moved);
  }
  // Held until this function ends. Colliders that handlers forget during the report go into the
  // emptied `_gone` and wait there for the next step.
  std::vector<Ref<Collider>> gone = std::exchange(_gone, {});
  _world->Report([this](const Contact& contact) { Tell(contact); });
}

/// In a frame without a step, what was switched on must not wait for the next one.
void Physics::Refresh() {
  // A frame that had its step needs no second report, and a time scale of 0 holds reports back.
  // `_hasNew` survives both, so nothing switched on is lost, only told later.
  if (!_hasNew || _lastStep == Time::Frame() || Time::Scale() == 0) return;
  _hasNew = false;
  Settle();
  _world->Refresh([this](const Contact& contact) { Tell(contact); });
}

void Physics::Tell(const Contact& contact) {
  // A crowd leans on each other all the time. Who hears of solid contacts hears only how they begin.
  if (contact.IsSolid && contact.Phase != ContactPhase::Enter) return;
  Collider *self = _colliders[contact.Self], *other = _colliders[contact.Other];
  self->Hear(contact, *other);
}
