/*
 * Runs the rune window for one slot of the current hero: ShowAsync prepares the slot row, hooks up
 * the buttons and waits on the inventory before hiding. _currentSlot is the shared pivot, since
 * wearing, taking off and levelling act on whatever that slot holds, and a tap on an open slot
 * moves it. Paid actions check and ask first, then pay, and only after that change models, log and
 * save. _multiList holds the runes ticked for a bulk sale, while the mode itself is read from the
 * visibility of _multiSellButtonRoot.
 */
#include "ui/equipment/rune/EquipRunePopup.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/rune/RunePrices.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

// RuneUnlockCount works as the highest open index, so one more than it is open. With a count of 2
// and five slots, open is min(3, 5) = 3 and slots 0, 1 and 2 are searched. The result 0 is also
// the fallback when no owned rune is of an unworn group or no open slot is empty, so slot 0 may
// well be full.
int32_t EquipRunePopup::SlotForTheNext() {
  const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
  const auto& slots = hero->Runes();
  const int32_t open = std::min(PlaySession::CurrentUser()->RuneUnlockCount() + 1, slots.Count());
  const auto fits = [&](auto& rune) { return !hero->IsExistRuneByGroupId(rune->GroupIdForRune(), -1); };
  if (!New<UserEquipRuneUseCase>()->GetAll().Find(fits)) return 0;
  for (int32_t slot = 0; slot < open; ++slot) {
    if (!slots[slot]) return slot;
  }
  return 0;
}

// The bulk sale root goes off first, because IsMultiSell reads its state as soon as buttons are
// shown.
Task<> EquipRunePopup::ShowAsync(int32_t slot) {
  _currentSlot = slot;
  _multiSellButtonRoot->SetActive(false);
  co_await _runeSlotView->InitializeAsync();
  // InitializeAsync ends up selecting slot 0, so the wanted slot has to be selected after it.
  _runeSlotView->Select(slot);
  Listen();
  CurrencyView::ShowAbove(*this, Flour()->Data(), true, false);  // gems buy slots

  co_await ShowInventoryAsync();
  // Saves on closing only if something set _isUpdated while the window was open.
  if (_isUpdated) EquipActions::SaveInPassing("EquipRune Close");
  co_await HideAsync();
}

// Payments and sales go through OneAtATime, so a second tap can't start another while one still
// waits for an answer.
void EquipRunePopup::Listen() {
  auto onClick = [this](const Handle<Button>& button, auto action) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, action);
  };
  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) { AnswerListTap(*cell); });
  _runeSlotView->OnClick().Subscribe(this, [this](Handle<EquipRuneSlotViewItem> item) { AnswerSlotTap(item->Slot()); });
  onClick(_infoButton, [] { EquipActions::Tell(E_Localize::RunePopupInfo); });
  onClick(_change, [this] { ChangeEquip(); });
  onClick(_unEquip, [this] { UnEquip(); });
  onClick(_levelup->Button(), [this] { return OneAtATime([this] { return LevelUpAsync(); }); });
  onClick(_sell, [this] { return OneAtATime([this] { return Sell({Displayed()}); }); });
  onClick(_multiSellMode, [this] { SetMultiSell(true); });
  onClick(_multiSellCancel, [this] { SetMultiSell(false); });
  // The sale gets its own copy, since SetMultiSell clears _multiList before Sell has finished.
  onClick(_multiSellConfirm, [this] { return OneAtATime([this] { return Sell(_multiList.Copy()); }); });
}

// ---- The slot

Ref<UserEquipModel> EquipRunePopup::Worn() const { return PlaySession::CurrentHero()->GetEquipRune(_currentSlot); }

// Compares by Uid across all slots of the hero, skipping empty ones, so a rune in a slot other
// than the current one counts too.
bool EquipRunePopup::IsSlotted(const UserEquipModel& rune) {
  const auto& slots = PlaySession::CurrentHero()->Runes();
  return bool(slots.Find([&](auto& set) { return set && set->Uid() == rune.Uid(); }));
}

EquipListViewData::Entries EquipRunePopup::Others() const {
  const auto spare =
      EquipListViewData::Of(New<UserEquipRuneUseCase>()->GetAll().Where([](auto& rune) { return !IsSlotted(*rune); }));
  EquipListViewData::SortForInventory(spare, App::NewFlag()->Runes);
  return spare;
}

// The group check comes before any change, so a refused rune leaves the hero and the slot row as
// they were. The hero isn't stored here, unlike in UnEquip.
bool EquipRunePopup::Wear(const Ref<UserEquipModel>& rune) {
  const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
  if (hero->IsExistRuneByGroupId(rune->GroupIdForRune(), _currentSlot)) {
    EquipActions::Tell(E_Localize::RuneChangeFailByGroupId);
    return false;
  }
  hero->ChangeRune(_currentSlot, rune);
  _runeSlotView->UpdateView(_currentSlot, rune);
  App::Sound()->PlaySe("se_equip");
  return true;
}

void EquipRunePopup::UnEquip() {
  // Read before the slot is emptied, as Worn would find nothing afterwards; the inventory is then
  // rebuilt around this rune.
  const Ref<UserEquipModel> rune = Worn();
  const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
  hero->UnEquipRune(_currentSlot);
  New<UserCharacterUseCase>()->Update(hero);
  EquipActions::SaveInPassing("EquipRune Take Off");
  _runeSlotView->UpdateView(_currentSlot, nullptr);
  InitializeInventoryView(rune);
}

void EquipRunePopup::AnswerSlotTap(int32_t slot) {
  // With an unlock count of 2, slots 0 to 2 are open and a tap on 3 leads to the purchase. An open
  // slot becomes the current one, and leaving bulk sale rebuilds the inventory for it.
  if (slot > PlaySession::CurrentUser()->RuneUnlockCount())
    return OneAtATime([this, slot] { return UnlockSlotAsync(slot); }).Forget();
  _currentSlot = slot;
  SetMultiSell(false);
}

void EquipRunePopup::ShowButtons(const Ref<UserEquipModel>& rune) {
  // A locked rune must leave the bulk list before the next line decides from that list whether the
  // sale can be confirmed.
  if (rune && rune->IsLock() && _selected) UnCheck(*_selected);
  _multiSellConfirm->SetInteractable(!_multiList.empty());
  if (IsMultiSell()) {
    _changeButtonRoot->SetActive(false);
    _levelupButtonRoot->SetActive(false);
  }
  // Without a rune only the title is set; everything below needs one.
  if (!rune) return _titleText->SetText(Localize::Get(E_Localize::ButtonRunePopup));
  _levelup->GetNode().SetActive(rune->MaxLevel() > 1);
  _sell->SetInteractable(!rune->IsLock());
  _runeSlotView->UpdateView(rune);
}

// ---- Levels and slots

Ref<UserItemModel> EquipRunePopup::Flour() { return New<UserItemUseCase>()->GetModel(RunePrices::FlourId()); }

void EquipRunePopup::ShowLevelUpPrice() {
  const Ref<UserEquipModel> rune = Worn();
  if (!rune || rune->IsMaxLevel()) return _levelup->ShowNone(RunePrices::FlourId());
  _levelup->Show(RunePrices::FlourId(), RunePrices::LevelUp(*rune));
}

// Levels the worn rune, not the one on display. Every early exit comes before the payment
// succeeds, so a refusal costs nothing and changes nothing.
Task<bool> EquipRunePopup::LevelUpAsync() {
  const Ref<UserEquipModel> rune = Worn();
  if (!rune) co_return false;
  if (rune->IsMaxLevel()) {
    EquipActions::Tell(E_Localize::EQUIP_CANT_UPGRADE_BY_MAXLEVEL);
    co_return false;
  }
  // Taken once, before the level rises, so that the check, the payment and the log all use the
  // same amount.
  const int32_t need = RunePrices::LevelUp(*rune);
  if (Shortage::Stops({New<DataItem>(RunePrices::FlourId(), need)}, E_Localize::NotEnoughRuneFlour)) co_return false;
  if (!co_await EquipActions::Ask(E_Localize::RuneUpgradeAsk)) co_return false;
  const auto pay = New<PayUseCase>(PlaySession::CurrentUser(), false);
  if (!co_await pay->PayItemAsync(RunePrices::FlourId(), need)) co_return false;

  App::Sound()->PlaySe("se_upgrade");
  rune->LevelUp();
  EquipActions::Store(rune);
  PlaySession::CurrentHero()->UpdateRune(rune);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseEquipRuneLevelUp, need, Flour());
  IBattleProgress::Current().SaveInPassing().Forget();

  TellLevelUp();
  SelectEntry(nullptr);  // its abilities have grown
  _info->Celebrate();
  co_return true;
}

Task<bool> EquipRunePopup::UnlockSlotAsync(int32_t slot) {
  const Ref<UserDataModel> user = PlaySession::CurrentUser();
  const int32_t price = RunePrices::Slot(slot);
  if (Shortage::StopsGems(price)) co_return false;
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(),
                                              Localize::GetWithArgs(E_Localize::AskRuneSlotUnlock, price)))
    co_return false;
  if (!co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, price)) co_return false;

  // The count has to rise before AnswerSlotTap runs below, or the slot would still count as locked
  // and take the purchase branch again. The views follow at once, and the cloud save is awaited
  // last.
  user->AddRuneSlot();
  New<UserLogUseCase>()->UseItem(E_LogEvent::EquipRuneAddSlot, E_ItemType::Gem, price, user->Gem(), {slot});
  New<UserDataUseCase>()->Update(user);
  PlaySession::NoteAction("EquipRuneSlot Unlock");
  _runeSlotView->UpdateViewForLock(user->RuneUnlockCount());
  _runeSlotView->Select(slot);  // for the next rune, which else would replace one
  AnswerSlotTap(slot);
  co_await IBattleProgress::Current().SaveToCloud();
  co_return true;
}

// ---- Selling

void EquipRunePopup::AnswerListTap(EquipListViewItem& cell) {
  const Ref<EquipListViewData> entry = cell.Entry();
  // In bulk sale a tap toggles the tick. A locked rune can't be ticked, but is still selected like
  // any other.
  if (IsMultiSell() && !entry->Data()->IsLock()) {
    if (entry->IsChecked) {
      UnCheck(*entry);
    } else {
      cell.Check();
      _multiList.Add(entry->Data());
    }
  }
  SelectEntry(entry);
}

// The list starts empty on every switch. The root is set before ShowButtons, which asks
// IsMultiSell whether to hide the change and level-up buttons.
void EquipRunePopup::SetMultiSell(bool isOn) {
  _multiList.Clear();
  _multiSellButtonRoot->SetActive(isOn);
  _multiSellMode->GetNode().SetActive(!isOn);
  isOn ? ShowButtons(Displayed()) : InitializeInventoryView();
}

// The tick and the list change together: the tap handler goes by the tick, the sale by the list.
void EquipRunePopup::UnCheck(EquipListViewData& entry) {
  entry.IsChecked = false;
  _multiList.Remove(entry.Data());
}

Task<bool> EquipRunePopup::Sell(Runes runes) {
  if (runes.empty() || runes.Contains(nullptr)) co_return false;
  // One locked or slotted rune refuses the whole sale, not just itself.
  if (runes.Find([&](auto& rune) { return rune->IsLock() || IsSlotted(*rune); })) co_return false;
  // The runes are paid for as one reward: prices of 10, 20 and 30 give a single grant of 60.
  int32_t total = 0;
  for (auto& rune : runes) total += RunePrices::Sale(*rune);
  auto flour = New<DataRewardItem>(RunePrices::FlourId(), E_ItemType::Item, total, 0);
  if (!co_await OpenWindow<SellConfirmPopup>(Localize::Get(E_Localize::RuneSellPopupTitle),
                                             Localize::Get(E_Localize::RuneSellPopupAsk), flour)) {
    co_return false;
  }

  const auto store = New<UserEquipRuneUseCase>();
  const int32_t count = store->Count();
  // At least one rune must remain: with 5 owned, selling 5 is refused and selling 4 passes.
  if (count < 2 || runes.Count() >= count) {
    EquipActions::Tell(E_Localize::RuneSellErrorCount);
    co_return false;
  }
  // Looked up again after the confirmation, as the store may have changed while the window was
  // open.
  if (runes.Find([&](auto& rune) { return !store->GetModel(rune->Uid()); })) {
    EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
    co_return false;
  }

  EquipActions::Discard(runes);  // before the grant saves
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->ApplyAndSave(flour);
  // Here count is from before the discard and store->Count() from after it, so the entry shows
  // both.
  New<UserLogUseCase>()->GetItem(E_LogEvent::EquipRuneSell, flour, {runes.Count(), count, store->Count()});
  EquipActions::SaveInPassing("EquipRune Sell");

  SetMultiSell(false);
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), flour, "");
  co_return true;
}
