/*
 * Links a node's shape to the physics and passes contacts on to whoever listens. Setters and node
 * changes mark the shape as stale, and an active collider then asks for a new place. In the other
 * direction, `Hear` takes one contact, calls the listeners on the node first and then the
 * subscribers of the matching stream.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/Physics.h"

void Collider::SetTrigger(bool isTrigger) {
  _isTrigger = isTrigger;
  MarkChanged();
}

void Collider::SetCenter(Vec3 center) {
  if (center == _center) return;
  _center = center;
  MarkChanged();
}

Bounds Collider::WorldBounds() const {
  Shape shape = GetShape();
  Vec3 extents = shape.Extents();
  return {shape.Center - extents, shape.Center + extents};
}

void Collider::MarkChanged() {
  // The mark is set even while inactive, so the change isn't lost. One that is stale already
  // doesn't ask again, so several changes in a row make one request.
  if (std::exchange(_isStale, true) || !IsActive()) return;
  Physics::RenewPlace(*this);
}

void Collider::OnEnable() { Physics::SwitchOn(*this); }
void Collider::OnDisable() { Physics::SwitchOff(*this); }
void Collider::OnDestroy() { Physics::Forget(*this); }

void Collider::OnNodeChanged(NodeChange change) {
  switch (change) {
    case NodeChange::Place: return MarkChanged();
    // The list is rebuilt at the next contact, however many components come and go before.
    case NodeChange::Components: _listenersAreOld = true; return;
    case NodeChange::Layer: return Physics::RenewLayer(*this);
    case NodeChange::Parent: return Physics::RenewBody(*this);
    case NodeChange::Children: return;
  }
}

void Collider::FindListeners() {
  if (!std::exchange(_listenersAreOld, false)) return;
  _listeners.clear();
  for (auto& component : GetNode().Components()) {
    if (auto* hears = dynamic_cast<ContactListener*>(component.get())) _listeners.push_back({component.get(), hears});
  }
}

void Collider::Hear(const Contact& contact, Collider& other) {
  // What a handler adds to the node hears the next contact.
  FindListeners();
  auto tell = [&](auto call) {
    for (const Listener& listener : _listeners) {
      // Asked before each call, as an earlier handler may have switched this listener off.
      if (listener.Owner->IsActive()) Guard([&] { call(*listener.Hears); });
    }
  };
  if (contact.IsSolid) {
    Collision collision{&other, contact.Normal};
    tell([&](ContactListener& listener) { listener.OnCollisionEnter(collision); });
    return _subjectCollision.Send(collision);
  }
  // A handle is made only for those who take it: hardly anybody does, and a crowd hits dozens a frame.
  auto send = [&](const Subject<Handle<Collider>>& subject) {
    if (subject.HasSubscribers()) subject.Send(&other);
  };
  switch (contact.Phase) {
    case ContactPhase::Enter:
      tell([&](ContactListener& listener) { listener.OnTriggerEnter(other); });
      return send(_subjectEnter);
    case ContactPhase::Stay:
      tell([&](ContactListener& listener) { listener.OnTriggerStay(other); });
      return send(_subjectStay);
    case ContactPhase::Exit:
      tell([&](ContactListener& listener) { listener.OnTriggerExit(other); });
      return send(_subjectExit);
  }
}
