#pragma once
#include "engine/core/Subject.h"
#include "engine/physics/Contact.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Component.h"

class Body;

/// A shape that touches others and stops casts. It lies where its node is and grows with the node's scale; the node's
/// layer decides whom it meets.
///
/// Solid ones block: a body above it, or on the same node, can't pass. Triggers only report what touches them.
/// `SetEnabled(false)` followed by `SetEnabled(true)` arms it anew: all that is still inside enters again, even if no
/// physics step ran between.
class Collider : public Component {
public:
  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger);
  /// From the node's position, before its turn and scale.
  Vec3 Center() const { return _center; }
  void SetCenter(Vec3 center);

  // Where it is now, also while it is off or its node inactive.
  virtual Shape GetShape() const = 0;
  Bounds WorldBounds() const;
  /// The point itself where it lies inside.
  Vec3 ClosestPoint(Vec3 point) const { return GetShape().ClosestPoint(point); }

  // See `ContactListener`.
  Observable<Handle<Collider>>& OnTriggerEnter() { return _subjectEnter; }
  Observable<Handle<Collider>>& OnTriggerStay() { return _subjectStay; }
  Observable<Handle<Collider>>& OnTriggerExit() { return _subjectExit; }
  Observable<Collision>& OnCollisionEnter() { return _subjectCollision; }

protected:
  void MarkChanged();  ///< The shape is another one.

  void OnAdded() override { WatchNode(); }
  void OnFieldsSet() override { MarkChanged(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnNodeChanged(NodeChange change) override;

private:
  friend class Physics;
  struct Listener {
    Component* Owner;
    ContactListener* Hears;
  };

  void Hear(const Contact& contact, Collider& other);
  void FindListeners();

  bool _isTrigger = false;
  Vec3 _center{0};
  FIELDS(_isTrigger, _center)

private:
  ColliderId _id = noCollider;  // in the contact world; none until it is active for the first time
  bool _isStale = true;         // its place there is to be renewed
  bool _listenersAreOld = true;
  std::vector<Listener> _listeners;
  Subject<Handle<Collider>> _subjectEnter, _subjectStay, _subjectExit;
  Subject<Collision> _subjectCollision;
};
