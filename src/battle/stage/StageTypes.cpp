/*
 * Enters the component types of stages in the one shared registry, grouped as markers, general
 * objects, gimmicks and the creators of gimmicks. It has to run before prefabs that hold such
 * components are loaded.
 */
#include "battle/stage/StageTypes.h"

#include "battle/stage/GoTargeting.h"
#include "battle/stage/PropSpread.h"
#include "battle/stage/StageMarkers.h"
#include "battle/stage/TriggerZones.h"
#include "battle/stage/drops/GoDropItem.h"
#include "battle/stage/drops/GoDropItemIcon.h"
#include "battle/stage/gimmicks/FogCanvas.h"
#include "battle/stage/gimmicks/GimmickBoxes.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/gimmicks/GimmickMachines.h"
#include "battle/stage/gimmicks/GimmickPads.h"
#include "battle/stage/gimmicks/GimmickTraps.h"
#include "battle/stage/gimmicks/GoAutoRotation.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "battle/stage/gimmicks/GoCollisionTimeEffect.h"
#include "battle/stage/gimmicks/GoDoor.h"
#include "battle/stage/gimmicks/GoGimmickAreaField.h"
#include "battle/stage/gimmicks/GoGimmickBlackHole.h"
#include "battle/stage/gimmicks/GoTrapGround.h"
#include "engine/core/TypeRegistry.h"

// The types are passed as template arguments, so a new component needs both its header above and
// its name in one of these lists.
void RegisterStageTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<StageComponentMonsterPosition, StageComponentPlayerPosition>();
  types.Add<PropSpread, BareGround, GoTargeting, GoPortal, GoSanctuary, GoDropItem, GoDropItemIcon>();
  types.Add<GoChainCharacter, GoAutoRotation, GoCollisionTimeEffect, GoDoor, GoTrapGround, FogCanvas>();
  types.Add<GoGimmickAreaField, GoGimmickBlackHole, GoGimmickFan, GoGimmickSlowTile, GoGimmickJump, GoGimmickTeleport,
            GoGimmickRandomBox, GoGimmickFragileBox, GoGimmickFootTrapAutoTimer, GoGimmickTriggerFootTrap3D,
            GoGimmickTriggerFootTrapImage, GoGimmickMissileTower, GoGimmickMoveWall>();
  // Creators are registered apart from what they create, and the two lists don't pair off:
  // GimmickCreatorTriggerFootTrap faces both a 3D and an Image foot trap. A new gimmick with a
  // creator of its own needs an entry in each.
  types.Add<GimmickCreatorBlackHole, GimmickCreatorFan, GimmickCreatorSlowTile, GimmickCreatorJump,
            GimmickCreatorTeleport, GimmickCreatorRandomBox, GimmickCreatorFragileBox, GimmickCreatorFootTrapAutoTimer,
            GimmickCreatorTriggerFootTrap, GimmickCreatorSpawnTrapByTime, GimmickCreatorMissileTower,
            GimmickCreatorMoveTrap, GimmickCreatorMoveWall>();
}
