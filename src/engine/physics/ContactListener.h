#pragma once
#include "engine/core/Handle.h"
#include "engine/core/Vector.h"

class Collider;

/// Two solid colliders that met.
struct Collision {
  Handle<Collider> Other;
  Vec3 Normal;  ///< The surface of the other one, towards this.
};

/// A component that derives from this as well hears the contacts of the colliders on its own node, while it is active.
/// Their streams tell the same to everybody else.
struct ContactListener {
  virtual ~ContactListener() = default;

  /// One of the two is a trigger. The other's tag, layer and components are those of its own node.
  virtual void OnTriggerEnter(Collider& other) {}
  /// In each physics step as long as they touch, at rest as well.
  virtual void OnTriggerStay(Collider& other) {}
  /// Also when the other was switched off or destroyed; its node may have gone.
  virtual void OnTriggerExit(Collider& other) {}
  virtual void OnCollisionEnter(const Collision& collision) {}
};
