/*
 * Shows a hero's equipment in one cell per slot and reports clicks on it. One InitializeAsync of
 * the view takes the player's own pieces, the other those of a hero that is only looked at. Both
 * start with Reset, which sets _isPlayers, and Click goes by that flag to choose the subject it
 * sends to. A cell holds either a user model or plain data, and SetEmpty clears both before it is
 * filled anew.
 */
#include "ui/hero/CharacterEquipsView.h"

#include <utility>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"

Task<> CharacterEquipsViewItem::InitializeAsync(Ref<UserEquipModel> model, bool isNew) {
  // Emptying first ends a reused cell's subscriptions to its previous piece, whose level-ups would
  // otherwise still redraw the icon. For a null model the cell simply stays empty.
  SetEmpty();
  if (!model) co_return;
  New(isNew);
  UIExtension::SetActive(_vacant, false);
  _userData = model;
  _dispose.Add(model->OnLevelUp().Subscribe(this, [this] { _iconView->UpdateView(); }));
  _dispose.Add(model->OnOverLevelUp().Subscribe(this, [this] { _iconView->UpdateView(); }));
  co_await _iconView->InitializeAsync(model->DataEquip());
}

Task<> CharacterEquipsViewItem::InitializeAsync(Ref<DataEquip> equip) {
  SetEmpty();
  _data = equip;
  UIExtension::SetActive(_vacant, !equip);
  if (equip) co_await _iconView->InitializeAsync(equip);
}

void CharacterEquipsViewItem::SetEmpty() {
  _dispose.Dispose();
  New(false);
  UIExtension::SetActive(_vacant, true);
  _iconView->SetEmpty();
  _userData = nullptr;
  _data = nullptr;
}

Task<> CharacterEquipsView::InitializeAsync(List<Ref<UserEquipModel>> equips) {
  Reset(true);
  _disposable.Add(App::Repository()->Equip()->OnAdd().Subscribe(this, [this](const Ref<UserEquipEntity>& added) {
    auto row = EquipMaster::Get(added->EquipId);
    for (auto& cell : _equipViews) {
      // A piece without a row in the master marks no cell.
      if (row && row->EquipType == ToText(cell->EquipSlot())) cell->New(true);
    }
  }));

  std::vector<Task<>> filling;
  for (auto& cell : _equipViews) {
    const auto slot = size_t(cell->EquipSlot());
    // The slot's number is the index into the list, and a list that is too short counts as empty
    // there: with four entries, index 4 gives null.
    Ref<UserEquipModel> equip = slot < equips.size() ? equips[slot] : nullptr;
    filling.push_back(
        cell->InitializeAsync(equip, equip && App::NewFlag()->IsNewSlot(equip->DataEquip()->EquipType())));
  }
  // The cells are filled side by side, and the task ends when the last one is done.
  return WhenAll(std::move(filling));
}

Task<> CharacterEquipsView::InitializeAsync(List<Ref<DataEquip>> equips) {
  Reset(false);
  std::vector<Task<>> filling;
  for (auto& cell : _equipViews) {
    filling.push_back(cell->InitializeAsync(equips.Find([&](auto& equip) {
      return equip && DataEquipExtension::ConvertEquipSlot(equip->EquipType()) == cell->EquipSlot();
    })));
  }
  return WhenAll(std::move(filling));
}

Task<> CharacterEquipsView::UpdateAsync(Ref<UserEquipModel> equip) {
  const E_EquipSlot slot = DataEquipExtension::ConvertEquipSlot(equip->DataEquip()->EquipType());
  for (auto& cell : _equipViews) {
    // Passing false takes the new mark off the refilled cell.
    if (cell->EquipSlot() == slot) co_await cell->InitializeAsync(equip, false);
  }
}

void CharacterEquipsView::Reset(bool isPlayers) {
  _isPlayers = isPlayers;
  // Ends the subscriptions of the previous fill, so that repeated fills don't pile them up.
  _disposable.Dispose();
  if (auto& battle = BattleManager::Instance()) {
    _disposable.Add(battle->OnCheckedEquipSlot().Subscribe(this, [this](E_EquipSlot slot) { MarkNew(slot, false); }));
  }
  // The exchange answers the old value: false on the first call, which goes on to subscribe, and
  // true on later ones, which stop here. Without it, a view filled twice would send each click
  // twice.
  if (std::exchange(_hearsClicks, true)) return;
  for (auto& cell : _equipViews) cell->OnClick().Subscribe(this, [this, cell] { Click(*cell); });
}

void CharacterEquipsView::Click(const CharacterEquipsViewItem& cell) {
  if (!_isPlayers) return _subjectClickDataEquip.Send(cell.EquipSlot(), cell.Data());
  // The mark isn't taken off here but in MarkNew, which Reset subscribes to OnCheckedEquipSlot.
  if (auto& battle = BattleManager::Instance()) battle->SendCheckedEquipSlot(cell.EquipSlot());
  _subjectClickUserEquip.Send(cell.EquipSlot(), cell.UserData());
}

void CharacterEquipsView::MarkNew(E_EquipSlot slot, bool isNew) {
  for (auto& cell : _equipViews) {
    if (cell->EquipSlot() == slot) cell->New(isNew);
  }
}
