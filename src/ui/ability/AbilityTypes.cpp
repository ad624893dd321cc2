#include "ui/ability/AbilityTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/ability/RandomAbilityView.h"

void RegisterAbilityTypes() { TypeRegistry::Shared().Add<RandomAbilityView, RandomAbilityInventoryView>(); }
