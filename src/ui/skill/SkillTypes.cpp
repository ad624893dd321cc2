/*
 * Connects the skill screens to the rest of the game. One function enters their component types in
 * the shared registry, and the other attaches the skill tab and two ways into the damage meter to
 * the main screen.
 */
#include "ui/skill/SkillTypes.h"

#include "engine/core/TypeRegistry.h"
#include "master/define/AppEnums.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/skill/ActiveSkillSelectSlotPopup.h"
#include "ui/skill/DamageMeterPopup.h"
#include "ui/skill/MainSkillEquipInfoPopup.h"
#include "ui/skill/SelectSkillListPopup.h"
#include "ui/skill/SkillAwakenConfirmPopup.h"
#include "ui/skill/SkillDetailPopup.h"
#include "ui/skill/SkillListView.h"
#include "ui/skill/SkillNotePopups.h"
#include "ui/skill/SkillPanel.h"
#include "ui/skill/SkillPanelEquipView.h"

// A new component or popup of these screens belongs in this list too, next to its include above.
void RegisterSkillTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<SkillPanel, SkillListView, SkillListViewItemChild, SkillPanelEquipView, SkillPanelEquipViewItem>();
  types.Add<SkillDetailPopup, SkillAwakenConfirmPopup, SkillAwakenConfirmPopupItem, ActiveSkillSelectSlotPopup>();
  types.Add<SelectSkillListPopup>();
  types.Add<MainSkillEquipInfoPopup, MainSkillListViewPopup, ActiveSkillDetailPopup, RelicDetailPopup>();
  types.Add<DamageMeterPopup, DamageMeterPopupItem, DamageMeterPopupItemAbility, DamageMeterPopupItemEquip>();
}

void WireSkills(BattleUI& ui) {
  // The same callback serves the first opening and later ones, as `OpenAsync` initializes the
  // panel itself when needed.
  ui.Tabs().Wire<SkillPanel>(E_CommonMenu::Skill, [](Handle<SkillPanel> panel) { return panel->OpenAsync(); });
  ui.Side("damage").Wire([] { return DamageMeterPopup::OpenForControlHero(true); });
  ui.Pause()->WireDamageMeter().Subscribe(&ui, [] { return DamageMeterPopup::OpenForControlHero(false); });
}
