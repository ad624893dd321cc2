/*
 * Fills three windows that describe abilities. Each sets its texts and cards first and then waits
 * in `ShowUntilClosed`, so the task of a `ShowAsync` ends with its window. The ability lists in
 * the two larger ones open `RandomAbilityInfoPopup` on a tap.
 */
#include "ui/ability/AbilityInfoPopups.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityWords.h"
#include "ui/kit/CopyBeside.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/skill/MainSkillEquipInfoPopup.h"

Task<> RandomAbilityInfoPopup::ShowAsync(Ref<DataCharacterAbility> ability, bool isDetail) {
  SetTitle(Localize::Get(E_Localize::RandomAbilityInfoPopupTitle));
  if (ability) {
    UIExtension::Set(_name, ability->Name());
    // With detail it is the long text and its number from `WithAbilityValue`; without, only the
    // header, as `GetRandomAbilityPopup` asks for.
    UIExtension::Set(_desc, isDetail ? WithAbilityValue(ability->DescDetailForRandomAbilityResultOnly(), *ability)
                                     : ability->DescHeader());
    UIExtension::SetOrHide(_property, ability->TextProperties());
    co_await _view->InitializeAsync(ability, ability->Level(), false);
  }
  co_await ShowUntilClosed(this);
}

// Bound to the list and not to a window, so any screen with such a list can use it, as
// `WireAbilities` does for the pause view.
void RandomAbilityInfoPopup::OpenFrom(RandomAbilityInventoryView& abilities, bool isDetail) {
  abilities.OnClick().Subscribe(&abilities, [isDetail](Ref<DataCharacterAbility> ability, int32_t) {
    return OpenWindow<RandomAbilityInfoPopup>(ability, isDetail);
  });
}

// Wires the button and leaves the rest to the other overload, where `showLog` makes it visible.
Task<> AbilityInfoPopup::ShowAsync(Ref<UserCharacterModel> character) {
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(
      this, [character] { return OpenWindow<MainSkillEquipInfoPopup>(character); });
  return ShowAsync(character->DataCharacter(), true);
}

Task<> AbilityInfoPopup::ShowAsync(Ref<DataCharacterHero> data, bool showLog) {
  SetTitle(Localize::Get(E_Localize::AbilityInfoPopupTitle));
  co_await _randomAbilityView->InitiailzeAsync(data, true);
  RandomAbilityInfoPopup::OpenFrom(*_randomAbilityView, true);
  UIExtension::Set(_specialText, E_Localize::AbilityInfoPopupSpecial, data->SelectSpecialAbilities().Count());
  UIExtension::SetActive(_info, showLog);
  for (auto& ability : data->SelectSpecialAbilities()) {
    auto card = CopyBeside(_specialTemplate);
    co_await card->InitializeAsync(ability);
    // Not waited for, so a card may still be playing while the next one loads.
    card->PlayAsync().Forget();
  }
  UIExtension::FitHeight(*_specialScroll, 700);
  co_await ShowUntilClosed(this);
}

Task<> GetRandomAbilityPopup::ShowAsync(List<int32_t> skills) {
  SetTitle(Localize::Get(E_Localize::GetRandomAbilityPopupTitle));
  for (int32_t id : skills) {
    auto ability = DataCharacterAbility::Create(id);
    if (!ability) continue;
    auto cell = CopyBeside(_template);
    co_await cell->InitializeAsync(ability, 1, false);
    cell->OnClick().Subscribe(this, [ability] { return OpenWindow<RandomAbilityInfoPopup>(ability, false); });
    // The texts are for a single id. The ids given are counted, not the cells made: with two ids
    // of which one has no row, one cell shows and no text.
    if (skills.Count() != 1) continue;
    _singleInfoRoot->SetActive(true);
    UIExtension::Set(_skillName, ability->Name());
    UIExtension::Set(_skillDesc, ability->DescHeader());
  }
  UIExtension::FitHeight(*_scroll, 800);
  App::Sound()->PlaySe("se_unlock");
  co_await ShowUntilClosed(this);
}
