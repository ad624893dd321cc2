/*
 * Ties a body to the physics from Awake to OnDestroy; disabled, it rests and loses its velocity.
 */
#include "engine/physics/Body.h"

#include "engine/physics/Physics.h"

void Body::Awake() {
  IsResting = true;
  Physics::Adopt(*this);
}

void Body::OnDisable() {
  IsResting = true;
  Velocity = Vec3(0);
}

void Body::OnDestroy() { Physics::Forget(*this); }
