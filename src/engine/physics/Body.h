#pragma once
#include "engine/physics/ContactBody.h"
#include "engine/scene/Component.h"

/// Moves its node by a velocity and lets solid colliders push it; all colliders on its node and below belong to it. Its
/// fields are settings that may change at any time, also while the node is inactive:
///
///   body->Velocity += direction * power;  // a push
///   body->Freedom = Vec3(0);              // stays where it is put
///
/// Setting the node's position moves the body as well. It never turns. Hidden, it comes to rest.
class Body : public Component, public ContactBody {
  FIELDS(Mass, Freedom, IsKinematic, UsesGravity)

protected:
  void Awake() override;
  void OnEnable() override { IsResting = false; }
  void OnDisable() override;
  void OnDestroy() override;

private:
  friend class Physics;
  BodyId _id = noBody;
};
