#pragma once
#include "engine/physics/Contact.h"

/// What moves a group of colliders that belong together: they never meet each other, and solid ones are pushed as one.
/// A body has no place of its own: `Moved` tells how far the last step took it.
struct ContactBody {
  Vec3 Velocity{0};          ///< Units a second. Contacts take away what leads into them and never add any.
  float Mass = 1;            ///< Only the relation counts: the heavier one gives way less.
  Vec3 Freedom{1, 1, 1};     ///< 0 for an axis along which the body stays where it is put.
  bool IsKinematic = false;  ///< Pushes others and is moved by its owner alone.
  bool UsesGravity = false;  ///< Others stay at their height, whatever they touch.
  bool IsResting = false;    ///< Neither moves nor can be pushed, for now.
  Vec3 Moved{0};
};
