#include "battle/stage/StageTypes.h"

#include "battle/stage/PropSpread.h"
#include "battle/stage/StageMarkers.h"
#include "engine/core/TypeRegistry.h"

void RegisterStageTypes() {
  TypeRegistry::Shared().Add<StageComponentPlayerPosition, StageComponentMonsterPosition, PropSpread>();
}
