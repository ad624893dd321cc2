/*
 * Shows the player's equipment and items in one list with tabs. A tab sets the model's view type,
 * the model sends the two lists for it, and the presenter passes them to the list view, which
 * joins them into rows. Taps come back through the list's shared context as a piece or an item and
 * open the matching popup. Apart from that, the presenter works out whether to show the marker for
 * fusion.
 */
#include "app/side/ScItem.h"

#include <map>

#include "app/scene/SceneHeaderUseCase.h"
#include "app/scene/SceneMove.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/kit/OpenWindow.h"

void ScItemModel::SetViewType(ViewType type) {
  // The type is cast from a tab index, so values outside the enum can arrive.
  if (type < ViewType::All || type > ViewType::Item) return;
  // The side that isn't wanted is sent as an empty list: All sends both, Equip no items, Item no
  // pieces.
  _subjectUpdateView.Send(type == ViewType::Item ? EquipList() : _equips.Copy(),
                          type == ViewType::Equip ? ItemList() : _items.Copy());
}

Ref<ScItemModel> ScItemUseCase::GetModel() const {
  return New<ScItemModel>(New<UserEquipUseCase>()->GetAll(), New<UserItemUseCase>()->GetAll());
}

void ScItemListViewItem::OnCreated(const ItemViewData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Reads _entry at the tap, not the data given here, as UpdateData may have put another entry
  // into the row.
  _equipView->OnClick().Subscribe(this, [this] { Context()->SubjectClickEquip.Send(_entry.EquipData); });
  _itemView->OnClick().Subscribe(this, [this] { Context()->SubjectClickItem.Send(_entry.ItemData); });
}

void ScItemListViewItem::UpdateData(const ItemViewData& data) {
  _entry = data;
  _equipView->GetNode().SetActive(bool(data.EquipData));
  // EquipData alone decides which of the two icons shows, so a row without a piece must have an
  // item.
  _itemView->GetNode().SetActive(!data.EquipData);
  if (!data.EquipData) return _itemView->InitializeAsync(data.ItemData).Forget();
  const Ref<UserEquipModel>& piece = data.EquipData;
  _equipView->Initialize(piece->DataEquip());
  _equiped->SetActive(data.IsEquiped);
}

Task<> ScItemListView::InitializeAsync(ScItemModel::EquipList equips, ScItemModel::ItemList items,
                                       List<uint32_t> equipedList) {
  if (!Context()) Initialize(_shared);
  auto rows =
      equips.Select([&](auto& equip) { return ItemViewData{nullptr, equip, equipedList.Contains(equip->Uid())}; });
  // Items follow the pieces and leave IsEquiped at false.
  for (auto& item : items) rows.Add({item, nullptr});
  SetList(rows);
  co_return;
}

void ScItemListView::UpdateView(const Ref<UserEquipModel>& equip) {
  for (ItemViewData& row : DataList()) {
    // Stops at the first row with the uid; if none has it, as on the tab of items, nothing is
    // redrawn.
    if (!row.EquipData || row.EquipData->Uid() != equip->Uid()) continue;
    row.EquipData = equip;
    return UpdateViews();
  }
}

Task<> ScItemPresenter::InitializeAsync() {
  co_await InitializeSceneHeaderView(New<SceneHeaderUseCase>()->GetModel(*this));
  _model = New<ScItemUseCase>()->GetModel();
  const auto worn = New<UserCharacterUseCase>()->GetEquipedList();

  _model->OnUpdateView().Subscribe(this, [this, worn](ScItemModel::EquipList equips, ScItemModel::ItemList items) {
    return _view->ListView().InitializeAsync(equips, items, worn);
  });
  // The index is cast as it is, so the tabs must stand in the order of ViewType: All, Equip, Item.
  _view->Tab().OnTab().Subscribe(this, [this](int32_t tab) { _model->SetViewType(ScItemModel::ViewType(tab)); });
  _view->ListView().OnClickItem().Subscribe(
      this, [](Ref<UserItemModel> item) { return OpenWindow<ItemDetailPopup>(item->Data()); });
  _view->ListView().OnClickEquip().Subscribe(this, [this](Ref<UserEquipModel> equip) { return ShowEquipAsync(equip); });
  _view->OnClickFusion().Subscribe(this, [] { SceneMove::ToFusion(nullptr); });
  // The subscriptions above must exist by now, because this first choice of a tab is what fills
  // the list.
  _view->Tab().Toggle(0);
  _view->ShowFusionNewMarker(IsFusionAvailable(*New<UserEquipUseCase>(), worn));
}

Task<> ScItemPresenter::ShowEquipAsync(Ref<UserEquipModel> equip) {
  co_await New<EquipDetailPopupUseCase>()->ShowPopupAsync(equip);
  _view->ListView().UpdateView(equip);
  // Sends the lists for the tab that is open, so the rows are rebuilt without changing tabs.
  _model->SetViewType(ScItemModel::ViewType(_view->Tab().CurrentIndex()));
}

bool ScItemPresenter::IsFusionAvailable(UserEquipUseCase& equips, const List<uint32_t>& equipedList) {
  const auto pieces = equips.GetAll();
  auto spareOf = [&](const Ref<UserEquipModel>& piece) { return equipedList.Contains(piece->Uid()) ? 0 : 1; };
  // Counts the unworn pieces of each id; the search below then takes away the piece itself. Three
  // unworn give 3 - 1 = 2, which is enough, and so do one worn and two unworn, with 2 - 0 = 2. Two
  // unworn alone give 1 and don't suffice.
  std::map<int32_t, int32_t> spare;
  for (auto& piece : pieces) spare[piece->EquipId()] += spareOf(piece);
  return bool(pieces.Find([&](auto& piece) { return spare[piece->EquipId()] - spareOf(piece) >= 2; }));
}
