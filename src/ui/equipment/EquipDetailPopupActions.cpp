/*
 * Carries out what the player does in the equipment window: buying levels, wearing, locking,
 * selling and reworking pieces. ListenToActions ties buttons and pointer events to the handlers,
 * which change the models, store them and then bring the view in line. Levels go to
 * _currentEquipModel, the worn piece; the lock and the reworking windows take
 * _currentDisplayingEquipModel, and a sale or a change of gear takes _selected. Coins paid for
 * levels gather in _useCoin until FlushLog writes them as one entry.
 */
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/widgets/Button.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"
#include "ui/equipment/upgrade/EquipRenewalPopup.h"
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

namespace {
/// A boss fight keeps what it began with.
void NoticeInBossFight(E_Localize notice) {
  // The check for a battle has to come before its instance is used. Without auto battle, or on a
  // parking stage, the player gets no notice.
  if (!App::FlashMemory()->AutoBattle || !BattleManager::IsExist()) return;
  if (BattleManager::Instance()->DataWorld()->IsParkingStage()) return;
  const Handle<SystemTextCanvas>& notices = App::SystemTextCanvas();
  notices->ShowIntervalAuto(notice, GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattlePauseMsgInterval, 10));
}

/// Says so where a feature is switched off for this player.
bool IsInService(bool isSwitchedOn) {
  // The callers read the remote switch at the tap and pass it in, so a feature switched off while
  // the window is open is caught too.
  if (isSwitchedOn || App::Firebase()->Remote()->IsSuperUser()) return true;
  EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  return false;
}
}  // namespace

void EquipDetailPopup::ListenToActions() {
  auto onClick = [this](const Handle<Button>& button, auto action) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, action);
  };
  // The handlers capture the window and not the piece, so each tap works on what is on display at
  // that moment.
  onClick(_share, [this] { return EquipActions::ShareAsync(_currentDisplayingEquipModel); });
  onClick(_overLevelButton, [this] { return ShowRubyUpgradePopup(); });
  onClick(_legendButton, [this] { return ShowGradeUpPopup(); });
  onClick(_renewalButton, [this] { return ShowRenewalPopup(); });
  onClick(_changeSkillButton, [this] { return ShowChangeSkillPopup(); });
  onClick(_info->LockButton(), [this] { ToggleLock(); });
  // Null where nothing is selected; Sell answers that with a message.
  onClick(_sell, [this] { return Sell(_selected ? _selected->Data() : nullptr); });
  ButtonClickEventHelper::OnClickEvent(_change, "se_equip").Subscribe(this, [this] {
    ChangeEquip();
    NoticeInBossFight(E_Localize::CantEquipChangeByBossBattle);
  });

  onClick(_levelup->Button(), [this] {
    // A click that falls into a repeating hold is ignored, so that it doesn't buy a level on top.
    if (!_hold.IsRepeating()) LevelUp(false);
  });
  _levelUpTriggerHandler->OnEventDown().Subscribe(this, [this](PointerEvent) { BeginHold(); });
  // Leaving the button ends the hold and brings the stats up to date, but logs nothing. The coins
  // stay in _useCoin for a later flush.
  _levelUpTriggerHandler->OnEventExit().Subscribe(this, [this](PointerEvent) { EndHold(); });
  _levelUpTriggerHandler->OnEventUp().Subscribe(this, [this](PointerEvent) {
    if (EndHold()) FlushLog();
    NoticeInBossFight(E_Localize::CantEquipLevelUpdateByBossBattle);
  });

  _info->Abilities().OnClickOverAbility().Subscribe(this, [this] {
    // The ability works as a second grade-up button, but only while the real one is shown.
    if (_legendButton->GetNode().IsSelfActive()) ShowGradeUpPopup().Forget();
  });
  _info->Abilities().OnClickOverAbilityLock().Subscribe(this, [this](Ref<DataEquip> shown) {
    EquipActions::StoreSkillLocks(_currentDisplayingEquipModel, *shown, "EquipPopup OverAblility Lock");
  });
}

// ---- Levels

int32_t EquipDetailPopup::LevelUpPrice() const {
  const Ref<DataUnionLevelTable> prices = App::LevelTable()->GetEquip(_currentEquipModel->DataEquip()->EquipType());
  // The row is that of the level the piece has, not of the one it will reach: going from 7 to 8
  // costs what row 7 says.
  return prices->GetLevel(_currentEquipModel->Level());
}

void EquipDetailPopup::ShowLevelUpPrice() {
  // With an empty slot there is no type or level to look a price up by.
  if (_currentEquipModel) _levelup->Show(ConstExtension::ConvertItemId(E_PayType::Coin), LevelUpPrice());
}

// Buys one level for the worn piece; false means that nothing was bought. In fast mode, which the
// hold uses, the hero's stats and the celebration are left out, and EndHold makes up for them.
bool EquipDetailPopup::LevelUp(bool isFastMode) {
  const Ref<UserEquipModel> piece = _currentEquipModel;
  if (piece->IsMaxLevel()) {
    EquipActions::Tell(E_Localize::EQUIP_CANT_UPGRADE_BY_MAXLEVEL);
    return false;
  }
  // Taken before the level rises, because afterwards the table would give the next price. Coins
  // equal to the price are enough; with fewer it ends without a message.
  const int32_t price = LevelUpPrice();
  if (_userDataModel->Coin() < price) return false;

  App::Sound()->PlaySe("se_upgrade");
  _userDataModel->RemoveCoin(price);
  _useCoin += price;
  New<UserDataUseCase>()->Update(_userDataModel);
  piece->LevelUp();
  New<UserEquipUseCase>()->Update(piece);
  _isUpdated = true;

  const Ref<DataEquip>& data = piece->DataEquip();
  // The level and the piece's own figures are redrawn at each step, in fast mode too, so the
  // player sees a hold counting up.
  _info->Icon().UpdateLevel(piece->Level());
  EquipActions::Events().SendUpgradeEquip(DataEquipExtension::ConvertEquipSlot(data->EquipType()), piece->Level());
  UpdateInventoryCurrentEquipView();
  _info->UpdateStatus(data);
  _info->ShowLevel(*data);
  // A hold of 20 levels thus updates the hero once at its end and not 20 times.
  if (!isFastMode) {
    _userCharacterModel->DataCharacter()->UpdateEquip();
    _info->Celebrate();
  }
  App::Firebase()->Event()->EquipUpgrade(data);
  _levelup->Shine();
  return true;
}

void EquipDetailPopup::BeginHold() {
  // Closes a hold that may still be open, so that its levels reach the stats before a new count
  // begins.
  EndHold();
  const float period = GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipLevelUpFastIntervalTime, 0.01f);
  _hold.Begin(this, period, [this] { return LevelUp(true); });
}

bool EquipDetailPopup::EndHold() {
  // A hold that bought no level leaves the stats alone, and tells the caller that there is nothing
  // to log.
  if (!_hold.End()) return false;
  _userCharacterModel->DataCharacter()->UpdateEquip();
  _info->Celebrate();
  return true;
}

// Logs the gathered coins with the balance left and the piece as it is now, then starts again from
// 0. Two levels at 250 and 260 become one entry of 510. Where logging is off or no piece is worn,
// the sum stays.
void EquipDetailPopup::FlushLog() {
  if (App::Firebase()->Remote()->GlobalInt()->DisableLogCoin == 1 || _useCoin <= 0 || !_currentEquipModel) return;
  New<UserLogUseCase>()->UseItem(
      E_LogEvent::UseEquipLevelUp, E_ItemType::Coin, std::exchange(_useCoin, 0), _userDataModel->Coin(),
      {_currentEquipModel->EquipId(), _currentEquipModel->DataEquip()->Level(), _currentEquipModel->Uid()});
}

Task<> EquipDetailPopup::ShowRubyUpgradePopup() {
  // Held here across the wait, so that the views below are refreshed for the very piece the window
  // was opened with.
  const Ref<UserEquipModel> piece = _currentEquipModel;
  if (!co_await OpenWindow<EquipRubyUpgradePopup>(_userDataModel, piece)) co_return;
  _userCharacterModel->DataCharacter()->UpdateEquip();
  _info->UpdateStatus(piece->DataEquip());
  _info->Icon().UpdateView();
  UpdateInventoryCurrentEquipView();
}

// ---- The piece on display

void EquipDetailPopup::ChangeEquip() {
  if (!_selected) return;
  const Ref<UserEquipModel> piece = _selected->Data();
  // If the hero doesn't take the piece, nothing is stored and the view stays as it is.
  if (!_userCharacterModel->SetEquip(_currentSlot, piece)) return;
  New<UserCharacterUseCase>()->Update(_userCharacterModel);

  const Ref<UserEquipModel> takenOff = std::exchange(_currentEquipModel, piece);
  // With nothing taken off, no piece can fill the place of the selected one, so the inventory is
  // built anew.
  if (!takenOff) return InitializeInventoryView();
  // The two pieces swap places: with A worn and B selected, B is worn now and B's entry holds A.
  // The list keeps its length and needs no rebuilding. The selection is dropped last, because this
  // line still needs it.
  _selected->SetData(takenOff);
  UpdateInventoryCurrentEquipView();
  SelectEntry(nullptr);
}

// The piece on display may be the worn one or one from the list, so both views are redrawn along
// with the details.
void EquipDetailPopup::ToggleLock() {
  const Ref<UserEquipModel> piece = _currentDisplayingEquipModel;
  piece->SetLock(!piece->IsLock());
  New<UserEquipUseCase>()->Update(piece);
  _equipListView->UpdateViews();
  UpdateInventoryCurrentEquipView();
  _info->Icon().UpdateView(piece->IsLock());
  _info->ShowLock(piece->IsLock());
  EquipActions::AddLog("Equip Lock");
  EquipActions::SaveInPassing();
}

Task<bool> EquipDetailPopup::Sell(Ref<UserEquipModel> piece) {
  // Turns away a second tap while the dialogs of the first sale are open.
  if (_isSellProcess) co_return false;
  if (!piece || piece->IsLock()) {
    EquipActions::Tell(E_Localize::CantSellLockEquip);
    co_return false;
  }
  // Runes count their uids by themselves, so an equal one means nothing for another piece.
  if (piece->DataEquip()->EquipType() == E_EquipType::Rune) co_return false;
  // The over grade picks the reward: over grade 4 reads "EquipSell_4". A result of 0 means that
  // the piece has no sale, which ends here without a message.
  const int32_t rewardId = GlobalConfigMaster::GetInt(Format("EquipSell_{0}", piece->OverGrade()), 0);
  if (rewardId == 0) co_return false;
  const auto offer = New<DataRewardGroup>(rewardId)->Rewards();
  if (offer.empty()) co_return false;

  // Raised only after the checks, so that a refused sale doesn't block the next. It lives as long
  // as this coroutine, through all its waits, and is let go on every way out.
  const FlagScope selling(_isSellProcess);
  co_return co_await OpenWindow<SellConfirmPopup>(Localize::Get(E_Localize::EquipSellPopupTitle),
                                                  Localize::Get(E_Localize::AskEquipSell), offer) &&
      co_await CompleteSaleAsync(piece, rewardId);
}

Task<bool> EquipDetailPopup::CompleteSaleAsync(Ref<UserEquipModel> piece, int32_t rewardId) {
  const EquipActions::Pieces sold{piece};
  const int64_t refund = EquipActions::RubyRefund(sold);
  // Without a refund the player isn't asked again. With one, a no calls off the whole sale, as
  // nothing has been taken yet.
  if (refund > 0 && !co_await PopupExtension::ShowYesNoText(
                        App::Popup(), Localize::GetWithArgs(E_Localize::AskEquipSellExistRuby, refund))) {
    co_return false;
  }
  // The dialogs took time in which the piece may have been locked or used up, so it is checked
  // again right before the removal. No wait stands between this line and the save on the device.
  if (!EquipActions::CanUseUp(sold)) co_return false;

  const auto rewards = New<DataRewardGroup>(rewardId)->Rewards();
  EquipActions::Discard(sold);
  New<RewardUseCase>(_userDataModel, _userCharacterModel)->Apply(rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::EquipSell, rewards, {piece->Uid(), piece->EquipId()});
  EquipActions::GrantRefund(_userDataModel, _userCharacterModel, refund, sold);
  // One save after removal, rewards and refund, so that the device never keeps just a part of the
  // sale.
  EquipActions::SaveOnDevice();

  // Done before the waits below, so that the sold piece is off the screen while the cloud and the
  // reward window take their time.
  InitializeInventoryView();
  EquipActions::AddLog("Equip Sell");
  co_await EquipActions::SaveToCloudAsync();
  co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), rewards,
                                                     Localize::Get(E_Localize::EquipSellResult), true);
  co_return true;
}

// Opens a reworking window for the piece on display. Where it reports no change, the worn piece
// and the inventory stay as they are.
template <class Window>
Task<> EquipDetailPopup::WorkOnDisplayed() {
  if (!co_await OpenWindow<Window>(_userDataModel, _userCharacterModel, _currentDisplayingEquipModel)) co_return;
  _currentEquipModel = _userCharacterModel->GetEquip(_currentSlot);  // the one before may have been used up
  InitializeInventoryView();
}

Task<> EquipDetailPopup::ShowGradeUpPopup() {
  if (!IsInService(App::Firebase()->Remote()->IsEquipGradeUpSystem())) co_return;
  co_await WorkOnDisplayed<EquipGradeUpPopup>();
  // Runs whether the piece was graded up or the window just closed, as WorkOnDisplayed doesn't
  // tell which. Nobody waits for the currency view.
  if (_closeButton) CurrencyView::Instance()->ShowAsync().Forget();
}

Task<> EquipDetailPopup::ShowRenewalPopup() {
  if (IsInService(App::Firebase()->Remote()->IsEquipRenewalSystem())) co_await WorkOnDisplayed<EquipRenewalPopup>();
}

Task<> EquipDetailPopup::ShowChangeSkillPopup() {
  // This feature hangs on the player's unlock and has no remote switch here, so super users get no
  // exception.
  if (!PlaySession::IsUnlock(E_Contents::EquipChangeSkillSystem)) {
    co_return EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  }
  co_await WorkOnDisplayed<EquipChangeSkillPopup>();
}
