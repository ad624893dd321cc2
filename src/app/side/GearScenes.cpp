/*
 * Adds the component classes of three gear scenes to the one shared TypeRegistry, with a separate
 * Add call for each scene.
 */
#include "app/side/GearScenes.h"

#include "app/side/ScEquipList.h"
#include "app/side/ScFusion.h"
#include "app/side/ScItem.h"
#include "engine/core/TypeRegistry.h"

void RegisterGearSceneTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<ScItemListViewItem, ScItemListView, ScItemView, ScItemPresenter>();
  types.Add<ScFusionListViewItem, ScFusionListView, ScFusionView, ScFusionPresenter>();
  types.Add<ScEquipListView, ScEquipListPresenter>();
}
