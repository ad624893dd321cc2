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
#include "ui/mission/MissionGuide.h"

namespace {
template <class Action>
Task<> WithHeroPanelAsync(Action action) {
  if (auto panel = co_await CharacterPanel::GetCharacterPanel()) action(*panel);  // none while a screen is being set up
}

Task<> OpenHeroPanelAsync() {
  auto panel = co_await CharacterPanel::GetCharacterPanel();
  co_await panel->ShowAsync();
}
}  // namespace

void RegisterHeroTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<CharacterPanel, CharacterPanelPresetViewItem, PresetPopup, PetSelectPopup, PetSelectPopupViewItem>();
  types.Add<CharacterView, HeroPictureView, CharacterEquipsView, CharacterEquipsViewItem, CharacterPetViewItem>();
  types.Add<VarkelUpgradePopup, VarkelUpgradeAbilityView, VarkelUpgradeAbilityViewItem>();
  types.Add<CharacterSelectPopup, CharacterSelectPopupCharacterViewItem, CharacterDetailPopup, CharacterInfoPopup,
            CharacterLevelUpPopup, CharacterLevelAbilityView, CharacterLevelAbilityViewItem>();
  types.Add<CharacterGetPopup, ScCharacterEvolutionAnimationView, GoHeroTagButton, HeroTagButtonsView>();

  MissionGuide::HintAtEquipSlot = [](int32_t slot) {
    WithHeroPanelAsync([slot](CharacterPanel& panel) { panel.PlayEquipTutorial(slot); }).Forget();
  };
  MissionGuide::HintAtVarkel = [] {
    WithHeroPanelAsync([](CharacterPanel& panel) { panel.ToturialVarkelBox()->Play(3).Forget(); }).Forget();
  };
  MissionGuide::HintAtHeroSelect = [] {
    WithHeroPanelAsync([](CharacterPanel& panel) { panel.PlayCharacterSelect(); }).Forget();
  };
  MissionGuide::HintAtPets = [] {
    WithHeroPanelAsync([](CharacterPanel& panel) { panel.SelectPetAsync(0).Forget(); }).Forget();
  };
}

void WireHeroes(BattleUI& ui) {
  ui.Tabs().Wire<CharacterPanel>(E_CommonMenu::Character, [](Handle<CharacterPanel>) { return OpenHeroPanelAsync(); });
  ui.TopBars()->UserInfo()->OnClick().Subscribe(&ui, [] {
    if (FightingHero::IsOnIdleStage()) OpenWindow<CharacterSelectPopup>().Forget();
  });
}
