#include "battle/Battle.h"

#include "battle/view/AudienceTurn.h"
#include "battle/view/BattleCamera.h"
#include "engine/core/TypeRegistry.h"

void Battle::RegisterTypes() { TypeRegistry::Shared().Add<AudienceTurn, BattleCamera, AutoCameraByTargetCamera>(); }
