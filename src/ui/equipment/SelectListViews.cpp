/*
 * Connects the cells of the two pick lists to their icons and finds entries by uid or id. A cell
 * passes its icon's taps to the context it shares with its list, and the list's OnClick gives them
 * to the subscriber. Marking a thing goes through its entry, after which the list redraws its
 * cells.
 */
#include "ui/equipment/SelectListViews.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/equip/UserEquipModel.h"

void SelectEquipListViewItem::OnCreated(const Ref<SelectEquipListViewData>& data, int32_t index) {
  SelectListItem::OnCreated(data, index);
  _equipView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(this); });
  _equipView->OnHold().Subscribe(this, [this] { Context()->SubjectHold.Send(this); });
}

void SelectEquipListViewItem::UpdateView() { _equipView->Initialize(Entry()->Data, false); }

void SelectEquipListViewItem::Select() {
  SelectListItem::Select();
  _equipView->Shiny(false);
}

void SelectSkillListViewItem::OnCreated(const Ref<SelectSkillListViewData>& data, int32_t index) {
  SelectListItem::OnCreated(data, index);
  _skillView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(this); });
}

void SelectSkillListViewItem::UpdateView() { _skillView->InitializeAsync(Entry()->Data).Forget(); }

SelectEquipListView::Entry SelectEquipListView::EntryOf(uint32_t uid) const {
  return DataList().Find([&](auto& entry) { return entry->Data->Uid() == uid; });
}

SelectEquipListView::Entry SelectEquipListView::Select(const Ref<UserEquipModel>& equip) {
  // The Entry overload of the base does the marking and passes a null on.
  return Select(EntryOf(equip->Uid()));
}

SelectEquipListView::Entry SelectEquipListView::Select(const Ref<DataEquip>& equip) {
  return Select(EntryOf(equip->Uid()));
}

void SelectEquipListView::Select(const List<Ref<UserEquipModel>>& equips) {
  for (auto& equip : equips) {
    // Marks already set stay, and pieces that aren't listed are skipped. The redraw waits until
    // the loop has marked them all.
    if (Entry entry = EntryOf(equip->Uid())) entry->IsSelected = true;
  }
  UpdateViews();
}

SelectSkillListView::Entry SelectSkillListView::Select(const Ref<DataMainSkill>& skill) {
  // The base has to be named, as the Select declared in this class hides its overload.
  return SelectListView::Select(DataList().Find([&](auto& entry) { return entry->Data->Id() == skill->Id(); }));
}
