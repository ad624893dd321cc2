/*
 * Runs a popup as one awaitable question: fill the list, show it, wait for a Completion, hide and
 * hand back the piece. A tap on a cell goes through Choose, which keeps the piece in _selectEquip
 * for the info and confirm buttons. The Completion is set by the close button, with null, or by
 * ConfirmAsync.
 */
#include "ui/equipment/SelectEquipListPopup.h"

#include "domain/data/equip/DataEquip.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"

Task<Ref<DataEquip>> SelectEquipListPopup::ShowAsync(List<Ref<DataEquip>> equips, std::string title, std::string tip) {
  Completion<Ref<DataEquip>> choice;
  _title->SetText(title);
  _desc->SetText(tip);
  co_await _listview->InitializeAsync(equips);
  // Nothing is chosen yet; Choose enables both buttons at the first tap.
  _btnInfo->SetInteractable(false);
  _btnConfirm->SetInteractable(false);
  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();

  _listview->OnClick().Subscribe(this, [this](Handle<SelectEquipListViewItem> cell) { Choose(*cell); });
  ButtonClickEventHelper::OnClickEvent(_btnClose, "se_close").Subscribe(this, [choice] { choice.Set(nullptr); });
  ButtonClickEventHelper::OnClickEvent(_btnInfo).Subscribe(this, [this] {
    if (_selectEquip) OpenWindow<EquipDetailPopup>(_selectEquip, true).Forget();
  });
  ButtonClickEventHelper::OnClickEvent(_btnConfirm).Subscribe(this, [this, choice] { return ConfirmAsync(choice); });

  Ref<DataEquip> chosen = co_await choice.Wait();
  co_await HideAsync();
  co_return chosen;
}

void SelectEquipListPopup::Choose(SelectEquipListViewItem& cell) {
  _selectEquip = cell.Entry()->Data;
  _listview->ClearSelect();
  cell.Select();
  _btnInfo->SetInteractable(true);
  _btnConfirm->SetInteractable(true);
}

// A refused question leaves the Completion unset, so the popup stays open for another choice.
Task<> SelectEquipListPopup::ConfirmAsync(Completion<Ref<DataEquip>> choice) {
  if (_selectEquip && co_await EquipActions::Ask(E_Localize::SelectEquipConfirm)) choice.Set(_selectEquip);
}
