/*
 * Enters the equipment UI's types in the shared TypeRegistry and connects the fusion tab of the
 * main screen to its panel. RegisterEquipmentTypes hands over views, cells and popups as classes,
 * without making an object of them. WireEquipment works on the BattleUI it is given, whose tab
 * then gets a handler that introduces the feature and shows the panel.
 */
#include "ui/equipment/EquipmentTypes.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/EquipListPopup.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/equipment/SelectEquipListPopup.h"
#include "ui/equipment/SelectListViews.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/equipment/fusion/EquipFusionPanel.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/equipment/rune/EquipRuneSlotView.h"
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/MainPanelSwitch.h"
#include "ui/main/PanelManager.h"

void RegisterEquipmentTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<SideEquipBoxView, SideEquipBoxViewItem>();
  types.Add<EquipStatLine, EquipListViewItem, EquipListView>();
  types.Add<AbilityViewItemAbility, AbilityViewItemRandom, AbilityView>();
  types.Add<EquipDetailPopupMainStatusView, EquipDetailPopupMaterialView, EquipInfoView, WornEquipView, CostButton,
            EquipMaterialSlots>();
  types.Add<EquipDetailPopup, SellConfirmPopup, EquipListPopupListViewItem, EquipListPopupListView, EquipListPopup>();
  types.Add<SelectEquipListViewItem, SelectEquipListView, SelectSkillListViewItem, SelectSkillListView,
            SelectEquipListPopup>();
  types.Add<EquipGradeUpPopup, EquipGradeUpMythicPopup, EquipGradeUpAbyssPopup, EquipRenewalPopup,
            EquipChangeSkillPopup>();
  types.Add<RubyBonusView, EquipRubyUpgradePopup, RubyResetPopup>();
  types.Add<EquipRuneSlotViewItem, EquipRuneSlotView, EquipRunePopup, EquipFusionPanel>();
}

void WireEquipment(BattleUI& ui) {
  MainPanelSwitch& tabs = ui.Tabs();
  // The lambda captures nothing: the panel comes in as its argument, and PanelManager is looked up
  // when it runs.
  tabs.Wire<EquipFusionPanel>(E_CommonMenu::Fusion, [](Handle<EquipFusionPanel> panel) -> Task<> {
    // Awaited first, so that the introduction is over before the panel begins to show.
    co_await PanelManager::Instance()->IntroduceAsync(E_Contents::EquipFusion);
    // Null means that no piece is picked beforehand; EquipFusionPanel then opens on grade 1, its
    // first grade tab.
    co_await panel->ShowAsync(nullptr);
  });
}
