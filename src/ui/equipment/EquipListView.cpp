/*
 * Draws equipment entries in cells that are reused while scrolling. The entries carry the selected
 * and checked flags, and `UpdateData` redraws a cell from them, so a choice survives when its cell
 * passes to another piece. The cells share one context with the record of new pieces, the optional
 * trial and the subjects for touches. `Show` has to come before the cells are used, as it fills in
 * that record.
 */
#include "ui/equipment/EquipListView.h"

#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/rules/growth/GearTrial.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Format.h"
#include "ui/equipment/EquipActions.h"

void EquipStatLine::Show(const Ref<DataEquip>& piece) {
  const auto main = piece ? CharacterStatusEntityExtension::GetMainEntity(piece) : nullptr;
  GetNode().SetActive(bool(main));
  if (!main) return;
  _statusIcon->SetSprite(main->GetIcon());
  _status->SetText(main->GetString());
}

// Writes 12 as "+12%" in Gain, -5 as "-5%" in Alert and 0 as "0%" in Plum; the minus comes from
// the number itself.
void EquipStatLine::ShowGain(int32_t percent) {
  _statusIcon->GetNode().SetActive(false);
  const char* color = percent > 0 ? "Gain" : percent < 0 ? "Alert" : "Plum";
  _status->SetText(Format("<color={0}>{1}{2}%</color>", color, percent > 0 ? "+" : "", percent));
}

void EquipListViewItem::OnCreated(const Ref<EquipListViewData>& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  _equipView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(this); });
  if (_tellsHold) _equipView->OnHold().Subscribe(this, [this] { Context()->SubjectHold.Send(this); });
}

// An entry from the store gets its model here at the latest, so drawing costs nothing for those
// that have no cell.
void EquipListViewItem::UpdateData(const Ref<EquipListViewData>& data) {
  _entry = data;
  ShowNew(!data->IsSelected && !data->IsChecked && Context()->NewFlag->IsNew(data->Data()));
  UpdateView();
  _selected->SetActive(data->IsSelected);
  _worn->SetActive(!EquipActions::IsRune(*data->Data()) && EquipActions::IsWorn(data->Uid()));
  _isGain->SetActive(Context()->Trial && Context()->Trial->IsGain(data->Data()->DataEquip()));
  _statusRoot->Show(data->Data()->DataEquip());
}

void EquipListViewItem::UpdateView() {
  const Ref<UserEquipModel>& piece = _entry->Data();
  _equipView->Initialize(piece->DataEquip(), true, piece->IsLock());
  if (_checked) _checked->SetActive(_entry->IsChecked);
}

void EquipListViewItem::ShowNew(bool isNew) {
  _isNew->SetActive(isNew);
  _equipView->Shiny(isNew);
}

// Sets the flag in the entry along with the mark on the cell; with the mark alone the choice would
// be lost at the next redraw.
void EquipListViewItem::Select() {
  _selected->SetActive(_entry->IsSelected = true);
  ShowNew(false);
}

void EquipListViewItem::UnSelect() { _selected->SetActive(_entry->IsSelected = false); }

// Needs a cell that has the optional `_checked` node; `UpdateView` copes without it.
void EquipListViewItem::Check() {
  _checked->SetActive(_entry->IsChecked = true);
  ShowNew(false);
}

void EquipListViewItem::UnCheck() { _checked->SetActive(_entry->IsChecked = false); }

Task<> EquipListView::InitializeAsync(List<Ref<UserEquipModel>> equips, Ref<NewFlagSaveData> newFlag) {
  Show(EquipListViewData::Of(equips), newFlag);
  co_return;
}

void EquipListView::Show(const EquipListViewData::Entries& entries, const Ref<NewFlagSaveData>& newFlag) {
  if (!IsInitialized()) {
    // Must not be null, as `IsInitialized` tests this very record. It is set before `Initialize`
    // because the cells read it when they are drawn.
    _shared->NewFlag = newFlag;
    Initialize(_shared);
  }
  ChangeList(entries);
}

Ref<EquipListViewData> EquipListView::EntryOf(const UserEquipModel& equip) const {
  // Compares uids, since the same piece may come as another model object; this also makes no model
  // for entries from the store.
  return DataList().Find([&](auto& entry) { return entry->Uid() == equip.Uid(); });
}

Ref<EquipListViewData> EquipListView::Select(const Ref<UserEquipModel>& equip) {
  auto entry = EntryOf(*equip);
  if (!entry) return nullptr;
  // Adds to the selection; earlier choices stay until `ClearSelect`.
  entry->IsSelected = true;
  UpdateViews();
  return entry;
}

void EquipListView::Select(const List<Ref<UserEquipModel>>& equips) {
  for (auto& equip : equips) {
    if (auto entry = EntryOf(*equip)) entry->IsSelected = true;
  }
  UpdateViews();
}

void EquipListView::ClearSelect() {
  if (!IsInitialized()) return;
  for (auto& entry : DataList()) entry->IsSelected = false;
  UpdateViews();
}

Handle<EquipListViewItem> EquipListView::GetItem(const Ref<UserEquipModel>& equip) const {
  // An unlisted piece gives a null entry, hence a negative index and no cell.
  const int32_t index = DataList().IndexOf(EntryOf(*equip));
  return index < 0 ? nullptr : ViewOf(index);
}
