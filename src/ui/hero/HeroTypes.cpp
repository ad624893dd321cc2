/*
 * Connects the hero screens to the rest of the program. RegisterHeroTypes enters their component
 * classes in the shared type registry, and WireHeroes attaches two ways in to the battle screen:
 * the character tab, which opens the panel, and the user badge, which opens the hero selection.
 */
#include "ui/hero/HeroTypes.h"

#include "engine/core/TypeRegistry.h"
#include "master/define/AppEnums.h"
#include "ui/hero/CharacterEquipsView.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/CharacterPetViewItem.h"
#include "ui/hero/CharacterView.h"
#include "ui/hero/FightingHero.h"
#include "ui/hero/HeroPictureView.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/hero/PresetPopup.h"
#include "ui/hero/VarkelUpgradeAbilityView.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/hero/select/CharacterGetPopup.h"
#include "ui/hero/select/CharacterInfoPopup.h"
#include "ui/hero/select/CharacterLevelAbilityView.h"
#include "ui/hero/select/CharacterLevelUpPopup.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/HeroTagButtonsView.h"
#include "ui/main/stage/TopBars.h"

namespace {
Task<> OpenHeroPanelAsync() {
  // The panel comes from GetCharacterPanel and not from the handle that the tab passes, so it is
  // filled before it is shown.
  auto panel = co_await CharacterPanel::GetCharacterPanel();
  co_await panel->ShowAsync();
}
}  // namespace

void RegisterHeroTypes() {
  auto& types = TypeRegistry::Shared();
  // A component class added to these screens has to be listed here as well, row items and nested
  // views included.
  types.Add<CharacterPanel, CharacterPanelPresetViewItem, PresetPopup, PetSelectPopup, PetSelectPopupViewItem>();
  types.Add<CharacterView, HeroPictureView, CharacterEquipsView, CharacterEquipsViewItem, CharacterPetViewItem>();
  types.Add<VarkelUpgradePopup, VarkelUpgradeAbilityView, VarkelUpgradeAbilityViewItem>();
  types.Add<CharacterSelectPopup, CharacterSelectPopupCharacterViewItem, CharacterDetailPopup, CharacterInfoPopup,
            CharacterLevelUpPopup, CharacterLevelAbilityView, CharacterLevelAbilityViewItem>();
  types.Add<CharacterGetPopup, ScCharacterEvolutionAnimationView, GoHeroTagButton, HeroTagButtonsView>();
}

void WireHeroes(BattleUI& ui) {
  ui.Tabs().Wire<CharacterPanel>(E_CommonMenu::Character, [](Handle<CharacterPanel>) { return OpenHeroPanelAsync(); });
  ui.TopBars()->UserInfo()->OnClick().Subscribe(&ui, [] {
    // Tested at the press, not at the wiring. Away from the idle stage the press does nothing and
    // shows no message.
    if (FightingHero::IsOnIdleStage()) OpenWindow<CharacterSelectPopup>().Forget();
  });
}
