/*
 * Keeps a box of worn equipment in step with the hero, the battle and the stores. InitializeAsync
 * connects the taps, fills the cells, listens for changes and then puts the box away. A cell's
 * index serves as both its E_EquipSlot and its E_EquipType, so the cells must stand in that order.
 * Each cell holds its piece and redraws itself on level changes, while the box takes care of the
 * marks for new pieces, which it reads from App::NewFlag.
 */
#include "ui/equipment/SideEquipBoxView.h"

#include "base/App.h"
#include "base/util/ProjectUtilText.h"
#include "battle/root/BattleManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"

Task<> SideEquipBoxViewItem::InitializeAsync(Ref<UserEquipModel> data, bool isNew) {
  // Comes before the icon is loaded, so Data() already answers with the new piece while the caller
  // waits.
  Follow(data);
  New(isNew);
  return _iconview->InitializeAsync(data->DataEquip(), true, data->IsLock());
}

void SideEquipBoxViewItem::UpdateView(Ref<UserEquipModel> data) {
  Follow(data);
  _iconview->Initialize(data->DataEquip(), true, data->IsLock());
}

void SideEquipBoxViewItem::UpdateView() {
  if (_data) _iconview->UpdateView(_data->IsLock());
}

void SideEquipBoxViewItem::SetEmpty() {
  Follow(nullptr);
  _iconview->SetEmpty();
}

void SideEquipBoxViewItem::Follow(Ref<UserEquipModel> data) {
  // Drops the subscriptions to the former piece first; otherwise its level events would go on
  // redrawing a cell that shows another one. Null just ends the following.
  _dispose.Dispose();
  _data = std::move(data);
  if (!_data) return;
  _dispose.Add(_data->OnLevelUp().Subscribe(this, [this] { UpdateView(); }));
  _dispose.Add(_data->OnOverLevelUp().Subscribe(this, [this] { UpdateView(); }));
}

Task<> SideEquipBoxView::InitializeAsync() {
  // Lets the method be called again without answering each tap or event twice.
  _dispose.Dispose();
  ShowMark(HasNew());
  for (size_t slot = 0; slot < _iconViews.size(); ++slot) {
    _dispose.Add(_iconViews[slot]->OnClick().Subscribe(this, [=, this] { return AnswerTap(E_EquipSlot(slot)); }));
  }
  co_await UpdateAsync();
  Listen();
  PutAway();
}

void SideEquipBoxView::Listen() {
  // Without a battle the two battle events are left out, and the hero, store and button
  // subscriptions are still made.
  if (auto& battle = BattleManager::Instance()) {
    _dispose.Add(battle->OnCheckedEquipSlot().Subscribe(this, [this](E_EquipSlot slot) {
      if (size_t(slot) < _iconViews.size()) _iconViews[size_t(slot)]->New(false);
      ShowMark(HasNew());
    }));
    _dispose.Add(battle->OnGameStart().Subscribe(this, [this] { RefreshCells(); }));
  }
  _dispose.Add(PlaySession::CurrentHero()->OnEquipChange().Subscribe(
      this, [this](const Ref<UserEquipModel>&, const Ref<UserEquipModel>& piece) { ShowWorn(piece); }));
  auto& stores = *App::Repository();
  _dispose.Add(
      stores.Equip()->OnAdd().Subscribe(this, [this](const Ref<UserEquipEntity>& piece) { MarkGained(*piece); }));
  _dispose.Add(stores.Rune()->OnAdd().Subscribe(
      this, [](const Ref<UserEquipEntity>&) { App::NewFlag()->AddNewSlot(E_EquipType::Rune); }));
  _dispose.Add(_closeButton->OnClick().Subscribe(this, [this] { return HideAsync(); }));
}

/// Runes have no cell here.
bool SideEquipBoxView::HasNew() const {
  // The cast turns a negative type into a huge number, so the one comparison rules out both ends.
  return std::ranges::any_of(App::NewFlag()->NewEquipType.Items(),
                             [this](int32_t type) { return size_t(type) < _iconViews.size(); });
}

Task<> SideEquipBoxView::UpdateAsync() {
  for (size_t slot = 0; slot < _iconViews.size(); ++slot) {
    if (auto piece = PlaySession::CurrentHero()->GetEquip(E_EquipSlot(slot))) {
      co_await _iconViews[slot]->InitializeAsync(piece, App::NewFlag()->IsNewSlot(E_EquipType(slot)));
    } else {
      _iconViews[slot]->SetEmpty();
    }
  }
}

Task<> SideEquipBoxView::AnswerTap(E_EquipSlot slot) {
  // Sent for an empty slot too, and before any popup: Listen's handler takes the mark off the cell
  // and works out the box's own mark anew.
  BattleManager::Instance()->SendCheckedEquipSlot(slot);
  if (!_iconViews[size_t(slot)]->Data()) co_return;
  co_await OpenWindow<EquipDetailPopup>(slot);
  // The cells follow only level events by themselves, so a lock changed in the popup is drawn
  // here.
  RefreshCells();
}

void SideEquipBoxView::ShowWorn(const Ref<UserEquipModel>& piece) {
  if (!piece) return;
  auto cell = std::ranges::find_if(_iconViews, [&](auto& view) {
    return view->Data() && view->Data()->DataEquip()->EquipType() == piece->DataEquip()->EquipType();
  });
  if (cell != _iconViews.end()) (*cell)->UpdateView(piece);
}

void SideEquipBoxView::MarkGained(const UserEquipEntity& piece) {
  auto row = EquipMaster::Get(piece.EquipId);
  if (!row) return;
  const auto type = ProjectUtil::ConvertEnum<E_EquipType>(row->EquipType);
  // A type without a cell skips this mark but is still noted in the flag below.
  if (size_t(type) < _iconViews.size()) _iconViews[size_t(type)]->New(true);
  App::NewFlag()->AddNewSlot(type);
  ShowMark(true);
}

void SideEquipBoxView::RefreshCells() {
  for (auto& cell : _iconViews) cell->UpdateView();
}
