/*
 * Shows the given pieces in a list and answers the first unworn one tapped, or null. A tap runs
 * from the cell through the shared context to the window, which ends its wait with result 1.
 */
#include "ui/equipment/EquipListPopup.h"

#include "domain/userdata/equip/UserEquipModel.h"

void EquipListPopupListViewItem::OnCreated(const EquipListPopupData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Sends `_entry` as it is at the tap, since a reused cell may hold another piece than at its
  // creation.
  _equipView->OnClick().Subscribe(this, [this] {
    if (!_entry.IsEquiped) Context()->SubjectClick.Send(_entry.Data);
  });
}

void EquipListPopupListViewItem::UpdateData(const EquipListPopupData& data) {
  _entry = data;
  const Ref<UserEquipModel>& piece = data.Data;
  _equipView->Initialize(piece->DataEquip());
  _equiped->SetActive(data.IsEquiped);
}

Task<> EquipListPopupListView::InitializeAsync(List<Ref<UserEquipModel>> models, List<uint32_t> equipedList) {
  Initialize();
  SetList(models.Select([&](auto& model) { return EquipListPopupData{model, equipedList.Contains(model->Uid())}; }));
  co_return;
}

Task<Ref<UserEquipModel>> EquipListPopup::ShowAsync(List<Ref<UserEquipModel>> models, List<uint32_t> equipedList) {
  SetTitle("Equip");
  co_await _listView->InitializeAsync(models, equipedList);
  Completion<> picked;
  Ref<UserEquipModel> choice;
  // Subscribed after `InitializeAsync`, which cuts off earlier listeners. Only the first tap
  // counts.
  const Subscription taps = _listView->OnClick().Subscribe([&](Ref<UserEquipModel> piece) {
    if (!choice) choice = piece;
    picked.Set();
  });
  AddCloseTask(picked.Wait(), 1);
  co_await AddBottomCloseButtonAsync(-1);

  co_await PopupBase::ShowAsync();
  // Settled before hiding, so a late tap can't turn a close into a choice.
  Ref<UserEquipModel> answer = co_await WaitInputAsync() == 1 ? choice : nullptr;
  co_await HideAsync();
  co_return answer;
}
