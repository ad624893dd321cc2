/*
 * Carries out the rune window's actions on what the player owns: levelling, buying a slot, locking
 * and selling. Those that wait for an answer or a payment run through OneAtATime, which shares the
 * _isBusy flag among them. Each passes its checks and questions first, then changes models and
 * store, and logs and saves the result. Views are refreshed from the changed models, so those
 * calls come late in each method.
 */
#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/ui/widgets/Button.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/equipment/rune/RunePrices.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

// Locking and sharing bypass OneAtATime. The handlers read the displayed rune when tapped, not
// when subscribed, so they follow the selection.
void EquipRunePopup::ListenToActions() {
  auto onClick = [this](const Handle<Button>& button, auto action) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, action);
  };
  onClick(_levelup->Button(), [this] { return OneAtATime([this] { return LevelUpAsync(); }); });
  onClick(_info->LockButton(), [this] { ToggleLock(); });
  onClick(_share, [this] { return EquipActions::ShareAsync(_currentDisplayingEquipModel); });
  onClick(_sell, [this] { return OneAtATime([this] { return Sell({_currentDisplayingEquipModel}); }); });
  onClick(_multiSellMode, [this] { SetMultiSell(true); });
  onClick(_multiSellCancel, [this] { SetMultiSell(false); });
  // Hands over a copy, so that later ticks don't alter a sale already waiting for its
  // confirmation.
  onClick(_multiSellConfirm, [this] { return OneAtATime([this] { return Sell(_multiList.Copy()); }); });
}

// A call made while another runs is dropped, not queued. The scope object clears the flag on each
// way out, including an action that gives up early. The action is taken by value so that it lives
// in the coroutine for as long as it is awaited.
Task<> EquipRunePopup::OneAtATime(std::function<Task<bool>()> action) {
  if (_isBusy) co_return;
  const FlagScope busy(_isBusy);
  co_await action();
}

// Works on _currentEquipModel, while locking and single sale use the displayed rune. The question
// comes before the price check, and nothing is changed until the payment has succeeded.
Task<bool> EquipRunePopup::LevelUpAsync() {
  const Ref<UserEquipModel> rune = _currentEquipModel;
  if (!rune) co_return false;
  if (rune->IsMaxLevel()) {
    EquipActions::Tell(E_Localize::EQUIP_CANT_UPGRADE_BY_MAXLEVEL);
    co_return false;
  }
  if (!co_await EquipActions::Ask(E_Localize::RuneUpgradeAsk)) co_return false;
  // Must be read before LevelUp, since the price is worked out from the rune; the log below needs
  // the amount that was really paid.
  const int32_t need = RunePrices::LevelUp(*rune);
  const auto pay = New<PayUseCase>(_userDataModel, false);
  if (!pay->CheckHasCount(New<DataItem>(RunePrices::FlourId(), need))) {  // the payment would speak of materials
    EquipActions::Tell(E_Localize::NotEnoughRuneFlour);
    co_return false;
  }
  if (!co_await pay->PayItemAsync(RunePrices::FlourId(), need)) co_return false;

  App::Sound()->PlaySe("se_upgrade");
  rune->LevelUp();
  New<UserEquipRuneUseCase>()->Update(rune);
  _userCharacterModel->UpdateRune(rune);
  // Makes ShowAsync save once more when the window closes.
  _isUpdated = true;
  const Ref<DataEquip>& data = rune->DataEquip();
  EquipActions::Events().SendUpgradeEquip(DataEquipExtension::ConvertEquipSlot(data->EquipType()), rune->Level());
  App::Firebase()->Event()->EquipUpgrade(data);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseEquipRuneLevelUp, need, Flour());
  EquipActions::SaveInPassing();

  // From here on only views are refreshed, with the rune and the flour count already at their new
  // values.
  UpdateInventoryCurrentEquipView();
  SelectEquip(rune);
  _levelup->Shine();
  _info->Celebrate();
  _runeSlotView->UpdateView(rune);
  CurrencyView::Instance()->UpdateCustomItemCount(Flour());
  co_return true;
}

// A declined question or a failed payment ends it with no slot added. The price depends on the
// slot's index.
Task<bool> EquipRunePopup::UnlockSlotAsync(int32_t slot) {
  const int32_t price = RunePrices::Slot(slot);
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(),
                                              Localize::GetWithArgs(E_Localize::AskRuneSlotUnlock, price)))
    co_return false;
  if (!co_await New<PayUseCase>(_userDataModel, false)->PayAsync(E_PayType::Gem, price)) co_return false;

  _userDataModel->AddRuneSlot();
  // The gem balance is read after the payment, so the log holds what is left.
  New<UserLogUseCase>()->UseItem(E_LogEvent::EquipRuneAddSlot, E_ItemType::Gem, price, _userDataModel->Gem(), {slot});
  New<UserDataUseCase>()->Update(_userDataModel);
  EquipActions::AddLog("EquipRuneSlot Unlock");
  co_await EquipActions::SaveToCloudAsync();
  // Comes after the cloud save is awaited, so the row shows the new slot once that call has
  // returned.
  _runeSlotView->UpdateViewForLock(_userDataModel->RuneUnlockCount());
  co_return true;
}

// Acts on the displayed rune, worn or not, and does nothing when there is none.
void EquipRunePopup::ToggleLock() {
  const Ref<UserEquipModel> rune = _currentDisplayingEquipModel;
  if (!rune) return;
  rune->SetLock(!rune->IsLock());
  New<UserEquipRuneUseCase>()->Update(rune);
  // A locked rune left in the bulk list would make Sell refuse all the others with it. Unticking
  // comes before UpdateViews, so the list is redrawn without the tick.
  if (rune->IsLock() && _selected) UnCheck(*_selected);

  _equipListView->UpdateViews();
  UpdateInventoryCurrentEquipView();
  _info->Icon().UpdateView(rune->IsLock());
  _info->ShowLock(rune->IsLock());
  _sell->SetInteractable(!rune->IsLock());
  _runeSlotView->UpdateView(rune);
  EquipActions::AddLog("EquipRune Lock");
  EquipActions::SaveInPassing();
}

// The root's visibility is the mode itself, as IsMultiSell reads it, so it is set before the
// inventory is rebuilt.
void EquipRunePopup::SetMultiSell(bool isOn) {
  _multiSellButtonRoot->SetActive(isOn);
  _multiSellMode->GetNode().SetActive(!isOn);
  if (!isOn) return InitializeInventoryView();
  _changeButtonRoot->SetActive(false);
  _levelupButtonRoot->SetActive(false);
}

// Both halves are needed: the flag is what the cell shows, the list is what gets sold.
void EquipRunePopup::UnCheck(EquipListViewData& entry) {
  entry.IsChecked = false;
  _multiList.Remove(entry.Data());
}

Task<bool> EquipRunePopup::Sell(Runes runes) {
  if (runes.empty() || runes.Contains(nullptr)) co_return false;
  // Checked before the window opens, so the player is never asked to confirm a sale that includes
  // a locked or worn rune.
  if (runes.Find([&](auto& rune) { return rune->IsLock() || IsSlotted(*rune); })) co_return false;
  int32_t total = 0;
  for (auto& rune : runes) total += RunePrices::Sale(*rune);
  auto flour = New<DataRewardItem>(RunePrices::FlourId(), E_ItemType::Item, total, 0);
  if (!co_await OpenWindow<SellConfirmPopup>(Localize::Get(E_Localize::RuneSellPopupTitle),
                                             Localize::Get(E_Localize::RuneSellPopupAsk), flour)) {
    co_return false;
  }

  // The stock is counted after the confirmation and before the discard. With 3 runes owned, a sale
  // of 3 stops here, while a sale of 2 goes on and leaves one.
  const auto store = New<UserEquipRuneUseCase>();
  const int32_t count = store->Count();
  if (count < 2 || runes.Count() >= count) {
    EquipActions::Tell(E_Localize::RuneSellErrorCount);
    co_return false;
  }
  // A rune gone from the store in the meantime stops the sale before flour is granted for it.
  if (runes.Find([&](auto& rune) { return !store->GetModel(rune->Uid()); })) {
    EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
    co_return false;
  }

  EquipActions::Discard(runes);  // before the grant saves
  New<RewardUseCase>(_userDataModel, _userCharacterModel)->ApplyAndSave(flour);
  New<UserLogUseCase>()->GetItem(E_LogEvent::EquipRuneSell, flour, {runes.Count(), count, store->Count()});
  EquipActions::AddLog("EquipRune Sell");
  EquipActions::SaveInPassing();

  CurrencyView::Instance()->UpdateCustomItemCount(Flour());
  // Rebuilds the inventory without the sold runes before the reward window is awaited.
  SetMultiSell(false);
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), flour, "");
  co_return true;
}
