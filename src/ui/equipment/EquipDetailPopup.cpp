/*
 * Runs the window where the hero's gear of one slot is worn, levelled, sold and reworked.
 * ShowAsync prepares the view, subscribes the handlers and then waits in ShowInventoryAsync; what
 * follows that wait settles a hold, the log and the save. Levels go to the worn piece, a sale
 * takes the selected one, and grade-up, renewal and skill change take the one on display. Coins
 * paid for levels gather in _useCoin until FlushLog writes them as one entry against the worn
 * piece, so it has to run before the slot or the piece changes.
 */
#include "ui/equipment/EquipDetailPopup.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/GearGrowth.h"
#include "domain/rules/growth/GearTrial.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

namespace {
/// A boss fight keeps what it began with.
void NoticeInBossFight(E_Localize notice) {
  // The order counts: the battle's instance is asked for its world only once a battle is known to
  // exist. Parking stages get no notice.
  if (!App::FlashMemory()->AutoBattle || !BattleManager::IsExist()) return;
  if (BattleManager::Instance()->DataWorld()->IsParkingStage()) return;
  const Handle<SystemTextCanvas>& notices = App::SystemTextCanvas();
  notices->ShowIntervalAuto(notice, GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattlePauseMsgInterval));
}

/// Says so where a feature is switched off for this player.
bool IsInService(bool isSwitchedOn) {
  // Super users pass even where the switch is off. For others the message is shown here, so a
  // caller only has to stop on false.
  if (isSwitchedOn || App::Firebase()->Remote()->IsSuperUser()) return true;
  EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  return false;
}

/// The group of rewards that a piece brings; 0 where it can't be sold.
int32_t SaleOf(const UserEquipModel& piece) {
  // The key follows the over grade: a piece of over grade 3 looks up "EquipSell_3". ShowButtons
  // hides the sell button where this gives 0.
  return GlobalConfigMaster::GetInt(Format("EquipSell_{0}", piece.OverGrade()), 0);
}
}  // namespace

Task<> EquipDetailPopup::ShowAsync(E_EquipSlot slot) {
  CurrencyView::ShowAbove(*this);
  // Has to be set before the inventory is shown, because Worn() and Others() both read it.
  _currentSlot = slot;
  const int32_t transferRune = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillRuneItemId);
  UIExtension::LoadIcon(_changeSkillIcon, New<DataItem>(transferRune, 0));
  UIExtension::SetActive(_overLevelButton, PlaySession::IsUnlock(E_Contents::EquipRubySystem));
  UIExtension::SetActive(_infoButton, EquipActions::HasText(E_Localize::EquipDetailPopupDesc));
  // The position in _slotNew serves as an E_EquipType here and as an E_EquipSlot in OpenSlot, so
  // the nodes must stand in an order that fits both.
  for (size_t i = 0; i < _slotNew.size(); ++i) _slotNew[i]->SetActive(App::NewFlag()->IsNewSlot(E_EquipType(i)));
  _works->SetActive(std::ranges::any_of(std::array{E_Contents::EquipLegend, E_Contents::EquipRenewal},
                                        [](E_Contents contents) { return PlaySession::IsUnlock(contents); }));
  // Marks the tab without its event: OpenSlot is meant for the player's taps, and would report the
  // slot as checked and build the inventory a first time.
  _tabController->ToggleWithoutSendEvent(int32_t(slot));
  Listen();

  co_await ShowInventoryAsync();
  // Levels of a hold that is still open must reach the stats before the log and the save below.
  EndHold();
  if (_isUpdated) {
    FlushLog();
    EquipActions::SaveInPassing("Equip Popup Close");
  }
  co_await HideAsync();
}

void EquipDetailPopup::Listen() {
  auto onClick = [this](const Handle<Button>& button, auto action) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, action);
  };
  _tabController->OnTab().Subscribe(this, [this](int32_t index) { OpenSlot(index); });
  onClick(_weaponInfoButton, [] { return EquipActions::Explain(E_Localize::WeaponTypeDesc); });
  onClick(_infoButton, [] { return EquipActions::Explain(E_Localize::EquipDetailPopupDesc); });

  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) { SelectEntry(cell->Entry()); });
  // The selection is read when the sale starts, not when the window subscribes. With nothing
  // selected Sell gets null and answers with a message.
  onClick(_sell, [this] { return OneAtATime([this] { return Sell(_selected ? _selected->Data() : nullptr); }); });
  ButtonClickEventHelper::OnClickEvent(_change, "se_equip").Subscribe(this, [this] {
    // The log entry names the worn piece, so coins spent on it have to be logged before another
    // one takes its place.
    FlushLog();
    ChangeEquip();
    NoticeInBossFight(E_Localize::CantEquipChangeByBossBattle);
  });

  onClick(_showStronger, [this] { ShowStrongest(); });
  onClick(_overLevelButton, [this] { return ShowRubyUpgradePopup(); });
  onClick(_legendButton, [this] { return ShowGradeUpPopup(); });
  onClick(_renewalButton, [this] { return ShowRenewalPopup(); });
  onClick(_changeSkillButton, [this] { return ShowChangeSkillPopup(); });
  _info->Abilities().OnClickOverAbility().Subscribe(this, [this] {
    // A tap on the ability is a short cut to the grade-up, open only while the button itself is,
    // so the conditions in ShowButtons hold for both.
    if (_legendButton->GetNode().IsSelfActive()) ShowGradeUpPopup().Forget();
  });
  _info->Abilities().OnClickOverAbilityLock().Subscribe(this, [this](Ref<DataEquip> shown) {
    EquipActions::StoreSkillLocks(Displayed(), *shown, "EquipPopup OverAblility Lock");
  });

  PlaySession::CurrentUser()->OnUpdateCoin().Subscribe(this, [this](int64_t) { ShowLevelUpPrice(); });
  onClick(_levelup->Button(), [this] {
    // A click during a repeating hold buys nothing on top of it. A single level shows its growth
    // at once, while a hold leaves that to EndHold.
    if (_hold.IsRepeating() || !LevelUp()) return;
    TellGrowth();
  });
  _levelUpTriggerHandler->OnEventDown().Subscribe(this, [this](PointerEvent) { BeginHold(); });
  // Leaving the button only stops the repeat. The levels bought so far are told by the next
  // EndHold: on release, on a new press, on a change of tab or on closing.
  _levelUpTriggerHandler->OnEventExit().Subscribe(this, [this](PointerEvent) { _hold.Stop(); });
  _levelUpTriggerHandler->OnEventUp().Subscribe(this, [this](PointerEvent) {
    // One log entry covers the whole hold. After a plain click EndHold gives false, and the coins
    // wait in _useCoin for a later flush.
    if (EndHold()) FlushLog();
    NoticeInBossFight(E_Localize::CantEquipLevelUpdateByBossBattle);
  });
}

// ---- The slot

Ref<UserEquipModel> EquipDetailPopup::Worn() const { return PlaySession::CurrentHero()->GetEquip(_currentSlot); }

// The worn piece is left out by its uid, as it has a place of its own beside the list. With an
// empty slot the list stays whole.
EquipListViewData::Entries EquipDetailPopup::Others() const {
  const auto others = EquipListViewData::OfType(ConstExtension::ConvertEquipType(_currentSlot));
  if (auto worn = Worn()) others.RemoveIf([&](auto& entry) { return entry->Uid() == worn->Uid(); });
  EquipListViewData::SortForInventory(others, App::NewFlag()->Equips);
  return others;
}

bool EquipDetailPopup::Wear(const Ref<UserEquipModel>& piece) {
  return PlaySession::CurrentHero()->SetEquip(_currentSlot, piece);
}

// Both the hold and the log work on Worn(), which depends on _currentSlot, so they are settled
// before the slot changes. Otherwise 300 coins spent on a weapon would be logged against the piece
// in the newly opened slot.
void EquipDetailPopup::OpenSlot(int32_t index) {
  EndHold();
  FlushLog();
  _currentSlot = E_EquipSlot(index);
  _slotNew[size_t(index)]->SetActive(false);
  EquipActions::Events().SendCheckedEquipSlot(_currentSlot);
  _equipListView->ScrollTo(0);
  InitializeInventoryView();
}

// A null piece means that there is nothing to display: the title falls back to the inventory's,
// and the work and sell buttons go.
void EquipDetailPopup::ShowButtons(const Ref<UserEquipModel>& piece) {
  if (!piece) _titleText->SetText(Localize::Get("MenuEquipInventory"));
  const bool hasWorks = piece && piece->DataEquip()->HasWorks();
  auto offers = [&](E_Contents contents) { return hasWorks && PlaySession::IsUnlock(contents); };
  _noWorks->SetActive(!hasWorks);
  UIExtension::SetActive(_legendButton, offers(E_Contents::EquipLegend));
  // Renewal asks the remote switch here already, so its button disappears when that is off.
  // Grade-up keeps its button and tells the player after the tap.
  UIExtension::SetActive(_renewalButton,
                         offers(E_Contents::EquipRenewal) && App::Firebase()->Remote()->IsEquipRenewalSystem());
  UIExtension::SetActive(_changeSkillButton, offers(E_Contents::EquipChangeSkillSystem));
  UIExtension::SetActive(_sell, piece && SaleOf(*piece) > 0);
  // With a highest level of 1 there is no level to buy.
  if (piece && piece->MaxLevel() < 2) _levelupButtonRoot->SetActive(false);
  // Null unless the piece on display is a selected one, as the worn piece has nothing to be
  // compared with.
  _worn->Compare(_trial, Worn(), _selected ? piece : nullptr);
}

// Finds the piece that would gain the hero most over the worn one. The trial is made anew at each
// call, so no result from before a level or a change is carried over.
void EquipDetailPopup::CompareOthers() {
  const auto worn = Worn();
  _trial = worn ? New<GearTrial>() : nullptr;
  _equipListView->MarkGains(_trial);
  _strongest = nullptr;
  int32_t gain = 0;
  constexpr int32_t most = 200;  // a frame has no time for a full bag, and the best grades come first
  // With an empty slot the view takes 0 entries, which keeps the loop away from the null _trial.
  for (auto& entry : Others().Items() | std::views::take(worn ? most : 0)) {
    const int32_t its = _trial->Gain(entry->Data()->DataEquip());
    // Starting at 0 and asking for more lets only real gains count, and the earlier entry wins a
    // tie: of gains -5, 12, 12 and 8 the second entry stays.
    if (its > gain) gain = its, _strongest = entry->Data();
  }
  // Exactly one of these two nodes shows at a time.
  _showStronger->GetNode().SetActive(bool(_strongest));
  _isWorn->SetActive(!_strongest);
}

// The button for this is active only while _strongest is set, so there is a piece to look up in
// the list.
void EquipDetailPopup::ShowStrongest() {
  const auto entry = _equipListView->Select(_strongest);
  _equipListView->ScrollTo(_equipListView->DataList().IndexOf(entry));
  SelectEntry(entry);
}

// ---- Levels

void EquipDetailPopup::ShowLevelUpPrice() {
  // With an empty slot there is no price, and the view is left as it was.
  if (const auto piece = Worn())
    _levelup->Show(ConstExtension::ConvertItemId(E_PayType::Coin), GearGrowth::PriceOfLevel(*piece));
}

// Buys one level for the worn piece, by click or by hold. False means that nothing was bought, at
// the highest level or for lack of coins. Hero stats and comparison are left to TellGrowth, so
// that a hold pays for them once and not at each level.
bool EquipDetailPopup::LevelUp() {
  const Ref<UserEquipModel> piece = Worn();
  if (piece->IsMaxLevel()) {
    EquipActions::Tell(E_Localize::EQUIP_CANT_UPGRADE_BY_MAXLEVEL);
    return false;
  }
  const Ref<UserDataModel> user = PlaySession::CurrentUser();
  // Read before the level rises, since the price depends on it; the same amount is checked, taken
  // and added up. With a price of 500, a player with 500 coins is left with 0, and one with 499
  // gets a plain false.
  const int32_t price = GearGrowth::PriceOfLevel(*piece);
  if (user->Coin() < price) return false;

  App::Sound()->PlaySe("se_upgrade");
  user->RemoveCoin(price);
  _useCoin += price;
  New<UserDataUseCase>()->Update(user);
  piece->LevelUp();
  EquipActions::Store(piece);
  TellLevelUp();
  return true;
}

void EquipDetailPopup::BeginHold() {
  // Settles a hold that has not been told yet, so that its levels aren't lost to the new one.
  EndHold();
  const float period = GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipLevelUpFastIntervalTime);
  _hold.Begin(this, period, [this] { return LevelUp(); });
}

bool EquipDetailPopup::EndHold() {
  // Zero means that the hold bought nothing, so there is no growth to tell.
  if (_hold.End() == 0) return false;
  TellGrowth();
  return true;
}

// The list is redrawn after CompareOthers, because that hands it the new trial by which it marks
// gains.
void EquipDetailPopup::TellGrowth() {
  PlaySession::CurrentHero()->DataCharacter()->UpdateEquip();
  CompareOthers();
  _equipListView->UpdateViews();
  _info->Celebrate();
}

// Writes the gathered coins as one entry and sets the sum back to 0: levels at 100, 110 and 120
// give one entry of 330, and a second call logs nothing. Where it returns early the sum is kept.
void EquipDetailPopup::FlushLog() {
  const Ref<UserEquipModel> piece = Worn();
  if (App::Firebase()->Remote()->GlobalInt()->DisableLogCoin == 1 || _useCoin <= 0 || !piece) return;
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseEquipLevelUp, E_ItemType::Coin, std::exchange(_useCoin, 0),
                                 PlaySession::CurrentUser()->Coin(),
                                 {piece->EquipId(), piece->DataEquip()->Level(), piece->Uid()});
}

Task<> EquipDetailPopup::ShowRubyUpgradePopup() {
  // False leaves the gear as it was, so neither stats nor view need work.
  if (!co_await OpenWindow<EquipRubyUpgradePopup>(Worn())) co_return;
  PlaySession::CurrentHero()->DataCharacter()->UpdateEquip();
  InitializeInventoryView();
}

// ---- The piece on display

Task<bool> EquipDetailPopup::Sell(Ref<UserEquipModel> piece) {
  if (!piece || piece->IsLock()) {
    EquipActions::Tell(E_Localize::CantSellLockEquip);
    co_return false;
  }
  const int32_t rewardId = SaleOf(*piece);
  const auto offer = New<DataRewardGroup>(rewardId)->Rewards();
  if (offer.empty()) co_return false;
  // The sale itself starts only after a yes; a no ends here with nothing changed.
  co_return co_await OpenWindow<SellConfirmPopup>(Localize::Get(E_Localize::EquipSellPopupTitle),
                                                  Localize::Get(E_Localize::AskEquipSell), offer) &&
      co_await CompleteSaleAsync(piece, rewardId);
}

Task<bool> EquipDetailPopup::CompleteSaleAsync(Ref<UserEquipModel> piece, int32_t rewardId) {
  const EquipActions::Pieces sold{piece};
  const int64_t refund = EquipActions::RubyRefund(sold);
  // A second question comes up only where over levels give rubies back. A no here still cancels
  // the whole sale.
  if (refund > 0 && !co_await PopupExtension::ShowYesNoText(
                        App::Popup(), Localize::GetWithArgs(E_Localize::AskEquipSellExistRuby, refund))) {
    co_return false;
  }
  // Asked after the last dialog, because the piece may have been locked or used up during the
  // waits. From here to the save on the device nothing waits, so no other action can come between
  // the check and the removal.
  if (!EquipActions::CanUseUp(sold)) co_return false;

  const auto rewards = New<DataRewardGroup>(rewardId)->Rewards();
  EquipActions::Discard(sold);
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::EquipSell, rewards, {piece->Uid(), piece->EquipId()});
  EquipActions::GrantRefund(refund, sold);
  // Comes after the refund, so that one save holds the removal, the rewards and the rubies
  // together.
  EquipActions::SaveOnDevice();

  // The sold piece leaves the view before the waits for the cloud and the reward window, so it
  // can't be picked meanwhile.
  InitializeInventoryView();
  PlaySession::NoteAction("Equip Sell");
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), rewards,
                                                     Localize::Get(E_Localize::EquipSellResult), true);
  co_return true;
}

// Opens a window for the piece on display and rebuilds the inventory only where it reports a
// change, since the piece or others may then be gone from the store.
template <class Window>
Task<> EquipDetailPopup::WorkOnDisplayed() {
  if (co_await OpenWindow<Window>(Displayed())) InitializeInventoryView();
}

Task<> EquipDetailPopup::ShowGradeUpPopup() {
  if (IsInService(App::Firebase()->Remote()->IsEquipGradeUpSystem())) co_await WorkOnDisplayed<EquipGradeUpPopup>();
}

Task<> EquipDetailPopup::ShowRenewalPopup() {
  if (IsInService(App::Firebase()->Remote()->IsEquipRenewalSystem())) co_await WorkOnDisplayed<EquipRenewalPopup>();
}

// Asks for the unlock and not for a remote switch, so IsInService and its exception for super
// users play no part here.
Task<> EquipDetailPopup::ShowChangeSkillPopup() {
  if (!PlaySession::IsUnlock(E_Contents::EquipChangeSkillSystem)) {
    co_return EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  }
  co_await WorkOnDisplayed<EquipChangeSkillPopup>();
}

// ---- From the side scenes

Task<> EquipDetailPopupUseCase::ShowPopupAsync(Ref<UserCharacterModel> characterModel, E_EquipSlot slot) {
  // Both ways hand back the window's task without waiting for it, so the caller decides whether to
  // wait.
  if (characterModel != PlaySession::CurrentHero()) return ShowPopupAsync(characterModel->GetEquip(slot));
  return OpenWindow<EquipDetailPopup>(slot);
}

Task<> EquipDetailPopupUseCase::ShowPopupAsync(Ref<UserEquipModel> equipModel) {
  return OpenWindow<EquipDetailPopup>(equipModel->DataEquip(), false);
}
