/*
 * Lists damage by source, the strongest first, with a bar that measures each against the top one.
 * Both ways to show the window end in ShowRowsAsync, which sorts the list, chooses a row template
 * by id and then waits for the window to close. The numbers are those passed in at opening and
 * aren't refreshed. A reset therefore clears the hero's meters and closes the window.
 */
#include "ui/skill/DamageMeterPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/world/DataWorld.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "ui/kit/CopyBeside.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"

void DamageMeterRow::ShowDamage(int64_t damage, float sliderValue) {
  _slider->SetValue(sliderValue);
  UIExtension::Set(_damageText, damage);
}

Task<> DamageMeterPopupItem::InitializeAsync(Ref<DataMainSkill> data, int64_t damage, float sliderValue) {
  ShowDamage(damage, sliderValue);
  return _skillView->InitializeAsync(data);
}

Task<> DamageMeterPopupItemEquip::InitializeAsync(Ref<DataEquip> equip, int64_t damage, float sliderValue) {
  ShowDamage(damage, sliderValue);
  // Without equipment the damage and the bar are still filled in, and the icon view is left alone.
  if (equip) co_await _view->InitializeAsync(equip, false, false);
}

Task<> DamageMeterPopupItemAbility::InitializeAsync(Ref<DataCharacterAbility> ability, int64_t damage,
                                                    float sliderValue) {
  ShowDamage(damage, sliderValue);
  return _view->InitializeAsync(ability, 1, false);
}

// The hero is used without a test, so call this while the player has one in battle.
Task<> DamageMeterPopup::OpenForControlHero(bool showTip) {
  Handle<GoCharacterHero> hero = BattleManager::PlayersHero();
  return OpenWindow<DamageMeterPopup>(hero, hero->DataHero()->DataEquipWeapon(), hero->GetDamageMeterList(), showTip);
}

Task<> DamageMeterPopup::ShowAsync(Handle<GoCharacterHero> hero, Ref<DataEquipWeapon> weapon, Damages list,
                                   bool showTip) {
  UIExtension::SetActive(_tip, showTip);
  // The reset needs a hero whose meters can be cleared, and it is offered on the parking stage
  // alone.
  UIExtension::SetActive(_reset, hero && BattleManager::Instance()->DataWorld()->IsParkingStage());
  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this, hero] { return ResetAsync(hero); });
  return ShowRowsAsync(weapon, std::move(list));
}

Task<> DamageMeterPopup::ShowDebugAsync(Damages list, std::string desc) {
  UIExtension::SetActive(_debugText, true);
  UIExtension::Set(_debugText, std::move(desc));
  return ShowRowsAsync(nullptr, std::move(list));
}

Task<> DamageMeterPopup::ShowRowsAsync(Ref<DataEquip> weapon, Damages list) {
  // The share below relies on this order, as it takes the first entry for the greatest. Equal
  // damages keep the order in which they came.
  std::ranges::stable_sort(list, std::greater(), &Damages::value_type::second);
  for (auto [id, damage] : list) {
    // Damages of 300, 150 and 0 give bars of 1, 0.5 and 0. The test also avoids a division by zero
    // when nothing has dealt damage.
    const float share = damage > 0 ? float(damage) / float(list.front().second) : 0;
    if (id == 0) {
      co_await CopyBeside(_weaponTemplate)->InitializeAsync(weapon, damage, share);
    } else if (auto skill = New<DataMainSkill>(id, 0, 0); skill->Master()) {
      co_await CopyBeside(_skillTemplate)->InitializeAsync(skill, damage, share);
    } else if (auto ability = DataCharacterAbility::Create(id)) {
      co_await CopyBeside(_abilityTemplate)->InitializeAsync(ability, damage, share);
    }
  }
  // The rows were added as copies beside their templates, so the text has to be moved to the end
  // to stand below them.
  _debugText->GetNode().SetAsLastSibling();
  UIExtension::FitHeight(*_scroll, 1050);

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> DamageMeterPopup::ResetAsync(Handle<GoCharacterHero> hero) {
  // Taken before the wait, because the popup may be gone by the time the question is answered and
  // its members must not be read then.
  const Handle<Button> close = _close;
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskDamageMeterReset)) co_return;
  // The hero too may have vanished while the question was open.
  if (hero) hero->ClearDamageMeter();
  // This goes through the close button's own task, so ShowRowsAsync ends as it does after a press
  // by the player.
  close->Click();
}
