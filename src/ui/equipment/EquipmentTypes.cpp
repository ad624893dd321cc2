#include "ui/equipment/EquipmentTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/equipment/SideEquipBoxView.h"

void RegisterEquipmentTypes() { TypeRegistry::Shared().Add<SideEquipBoxView, SideEquipBoxViewItem>(); }
