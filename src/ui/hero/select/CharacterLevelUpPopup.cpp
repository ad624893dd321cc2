/*
 * Shows a hero's level against its maximum, its stats and its level abilities, and waits until the
 * window is closed. The view is filled before the window shows. At the maximum level the materials
 * are hidden and the price is a dash.
 */
#include "ui/hero/select/CharacterLevelUpPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "ui/kit/ShowUntilClosed.h"

Task<> CharacterLevelUpPopup::ShowAsync(Ref<UserCharacterModel> characterModel) {
  HideTitle();
  UIExtension::Set(_charancterName, characterModel->DataCharacter()->Name());
  co_await UpdateViewAsync(characterModel);
  ButtonClickEventHelper::OnClickEvent(_buttonLevelup).Subscribe(this, [characterModel] {
    // Asked at each click, so a level gained while the window is open counts.
    if (!characterModel->IsMaxLevel()) return;
    PopupExtension::ShowOk(App::Popup(), "SYSTEM_ERROR_NOMORE_EVOLUTION_CHARACTER").Forget();
  });

  co_await ShowUntilClosed(this);
}

Task<> CharacterLevelUpPopup::UpdateViewAsync(Ref<UserCharacterModel> characterModel) {
  const Ref<DataCharacterHero> hero = characterModel->DataCharacter();
  UIExtension::Set(_currentLevel, characterModel->Level());
  // Level 40 of 100 reads "40" and "/100" in two texts.
  UIExtension::Set(_maxLevelText, Format("/{0}", characterModel->MaxLevel()));
  _statusView->Initialize(hero, hero->PlainAtk(), hero->PlainHp());
  co_await _levelAbilityView->InitializeAsync(hero->CharacterLevelAbilities());
  if (!characterModel->IsMaxLevel()) co_return;
  UIExtension::SetActive(_upgradeMaterialView, false);
  UIExtension::Set(_levelup_price, "-");
}
