/*
 * Draws the row of rune slots, either for the current hero with locks and prices or for a plain
 * list of runes. Both ways drop the old click subscriptions first and pass new clicks on through
 * _subjectClick.
 */
#include "ui/equipment/rune/EquipRuneSlotView.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/equipment/rune/RunePrices.h"
#include "ui/kit/price/MarkPrice.h"

void EquipRuneSlotViewItem::Initialize(int32_t slot, Ref<UserEquipModel> rune) {
  _slot = slot;
  UpdateView(std::move(rune));
  _unlockPrice->SetText(std::to_string(RunePrices::Slot(slot)));
  GetNode().SetActive(true);
}

void EquipRuneSlotViewItem::Initialize(Ref<DataEquip> rune) {
  _equip = rune;
  if (rune) _iconView->Initialize(rune);
  Lock(false);
  Select(false);
  GetNode().SetActive(bool(rune));
}

// An empty slot returns before Lock(false) and so keeps its lock state; a slot with a rune is
// always shown open.
void EquipRuneSlotViewItem::UpdateView(Ref<UserEquipModel> rune) {
  _data = rune;
  if (!rune) return _iconView->SetEmpty();
  _equip = rune->DataEquip();
  _iconView->Initialize(_equip, true, rune->IsLock());
  Lock(false);
}

void EquipRuneSlotViewItem::Lock(bool isLock) {
  _lock->SetActive(isLock);
  isLock ? MarkPrice(*_unlockPrice, Const::ITEM_ID_GEM, RunePrices::Slot(_slot)) : MarkPrice(*_unlockPrice, true);
}

Task<> EquipRuneSlotView::InitializeAsync() {
  // Without this, showing the row again would send each click twice.
  _dispose.Dispose();
  const auto& runes = PlaySession::CurrentHero()->Runes();
  for (int32_t slot = 0; auto& item : _items) {
    item->Initialize(slot, slot < runes.Count() ? runes[slot] : nullptr);
    _dispose.Add(item->OnClick().Subscribe([this, item, slot] {
      _subjectClick.Send(item);
      // Listeners hear the tap first; a locked slot isn't selected by it.
      if (slot <= PlaySession::CurrentUser()->RuneUnlockCount()) Select(slot);
    }));
    ++slot;
  }
  Select(0);
  // Has to follow Initialize, which opens any slot holding a rune.
  UpdateViewForLock(PlaySession::CurrentUser()->RuneUnlockCount());
  co_return;
}

// Items beyond the end of the list get null and are hidden.
Task<> EquipRuneSlotView::InitializeAsync(List<Ref<DataEquip>> runes) {
  _dispose.Dispose();
  for (size_t i = 0; i < _items.size(); ++i) {
    _items[i]->Initialize(i < runes.size() ? runes[i] : nullptr);
    _dispose.Add(_items[i]->OnClick().Subscribe([this, i] { _subjectClick.Send(_items[i]); }));
  }
  co_return;
}

void EquipRuneSlotView::UpdateView(const Ref<UserEquipModel>& rune) {
  for (auto& item : _items) {
    if (item->Data() && item->Data()->Uid() == rune->Uid()) return item->UpdateView(rune);
  }
}

// Shows the open slots and the next one for sale: with a count of 2 and five slots, 0 to 2 are
// open, 3 is locked and 4 hidden.
void EquipRuneSlotView::UpdateViewForLock(int32_t unlockCount) {
  const int32_t slotCount = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSlotCount);
  for (auto& item : _items) {
    item->Lock(item->Slot() > unlockCount);
    item->GetNode().SetActive(item->Slot() <= unlockCount + 1 && item->Slot() < slotCount);
  }
}

void EquipRuneSlotView::Select(int32_t slot) {
  for (auto& item : _items) item->Select(item->Slot() == slot);
}
