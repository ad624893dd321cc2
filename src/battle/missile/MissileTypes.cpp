/*
 * Adds the missile components, the beam's hit box and the stage's blocker to the one shared
 * registry. A further missile type that a prefab should name has to be listed here, too.
 */
#include "battle/missile/MissileTypes.h"

#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/flight/GoMissileDirect.h"
#include "battle/missile/flight/GoMissileLazer.h"
#include "battle/missile/flight/GoMissileLinear.h"
#include "battle/missile/flight/GoMissileParabola.h"
#include "battle/missile/flight/GoMissileSkillMoveLazer.h"
#include "battle/stage/MissileBlocker.h"
#include "engine/core/TypeRegistry.h"

void RegisterMissileTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<GoMissileLinear, GoMissileParabola, GoMissileDirect, GoMissileLazer>();
  types.Add<GoCollisionAttacker, GoMissileSkillMoveLazer, MissileBlocker>();
}
