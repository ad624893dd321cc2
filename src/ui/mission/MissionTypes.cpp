#include "ui/mission/MissionTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/mission/OfflineRewardPopup.h"

void RegisterMissionTypes() { TypeRegistry::Shared().Add<OfflineRewardPopup>(); }
