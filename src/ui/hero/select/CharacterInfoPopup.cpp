/*
 * Fills a window with a given hero, its runes and its ability button, and opens a further window
 * for what is clicked there. Input stays blocked while the views fill and is released just before
 * the window is shown. The call returns after the window has been hidden.
 */
#include "ui/hero/select/CharacterInfoPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "framework/input/InputBlockController.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/EquipEnums.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/skill/MainSkillEquipInfoPopup.h"

namespace {
Task<> LookAtEquipAsync(Ref<DataEquip> equip) {
  // A null equip opens nothing.
  if (equip) co_await OpenWindow<EquipDetailPopup>(equip, false);
}
}  // namespace

Task<> CharacterInfoPopup::ShowAsync(Ref<DataCharacterHero> data) {
  auto block = InputBlockController::BlockWithUsing();
  SetTitle(data->Name());
  co_await _view->InitializeAsync(data);
  UIExtension::SetActive(_runeView, !data->Runes().empty());
  if (!data->Runes().empty()) co_await _runeView->InitializeAsync(data->Runes());

  _view->OnClickDataEquip().Subscribe(this,
                                      [](E_EquipSlot, const Ref<DataEquip>& equip) { return LookAtEquipAsync(equip); });
  _runeView->OnClick().Subscribe(
      this, [](const Handle<EquipRuneSlotViewItem>& cell) { return LookAtEquipAsync(cell->Equip()); });
  ButtonClickEventHelper::OnClickEvent(_abilityButton).Subscribe(this, [data] {
    return OpenWindow<MainSkillEquipInfoPopup>(data);
  });
  co_await AddBottomCloseButtonAsync();
  // Disposed by hand, since the block would otherwise last through the wait for input below.
  block.Dispose();

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
