/*
 * Adds the ability windows, panels, lists and their items to the shared `TypeRegistry`; nothing is
 * created here. A new component class of this folder that prefabs use has to be listed too, along
 * with its item classes. `AbilityCard` and `AbilityOfferPanel` are abstract and so left out; the
 * classes built on them are listed.
 */
#include "ui/ability/AbilityTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/ability/RandomAbilitySelectInfoPopup.h"
#include "ui/ability/RandomAbilitySelectPanel.h"
#include "ui/ability/RandomAbilityView.h"
#include "ui/ability/SelectRandomAbilityPopup.h"
#include "ui/ability/SpecialAbilitySelectPanel.h"

void RegisterAbilityTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<RandomAbilityView, RandomAbilityInventoryView>();
  types.Add<RandomAbilitySelectPanel, RandomAbilitySelectPanelItem, SpecialAbilitySelectPanel,
            SpecialAbilitySelectPanelItem>();
  types.Add<SelectRandomAbilityPopup, SelectRandomAbilityPopupItem>();
  types.Add<AbilityInfoPopup, GetRandomAbilityPopup, RandomAbilityInfoPopup>();
  types.Add<RandomAbilitySelectInfoPopup, RandomAbilitySelectInfoPopupListView,
            RandomAbilitySelectInfoPopupListViewItem>();
  types.Add<LabAbilityPanel, LabAbilityListView, LabAbilityListViewItem>();
}
