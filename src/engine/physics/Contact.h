#pragma once
#include <cstdint>

#include "engine/core/Vector.h"

using ColliderId = int32_t;
using BodyId = int32_t;
inline constexpr int32_t noCollider = -1, noBody = -1;

enum class ContactPhase { Enter, Stay, Exit };

/// What one collider hears about another. Each side of a contact hears its own.
struct Contact {
  ContactPhase Phase;
  ColliderId Self, Other;
  bool IsSolid;  ///< Both block; otherwise at least one of them is a trigger.
  Vec3 Normal;   ///< From the other towards this one, length 1; zero for triggers.
};
