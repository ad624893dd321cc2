/*
 * Registers the item windows, the gift window and its list types in the shared type registry, and
 * wires two side buttons so that they open the gift window and the inventory.
 */
#include "ui/items/ItemTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/items/GiftPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/items/ItemInventoryPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"

void RegisterItemTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<ItemDetailPopup, ItemInventoryPopup, ItemGetPopup>();
  types.Add<GiftPopup, GiftPopupListView, GiftPopupListViewItem>();
}

void WireItems(BattleUI& ui) {
  ui.Side("gifts").Wire([] { return OpenWindow<GiftPopup>(); });
  ui.Side("items").Wire([] { return OpenWindow<ItemInventoryPopup>(); });
}
