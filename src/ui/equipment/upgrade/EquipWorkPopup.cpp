/*
 * Improves one target piece by using up others of its type. ShowAsync wires the buttons and the
 * list, fills the window and waits for input; a tap on an unlocked piece goes to Pick, one on the
 * level-up button to Upgrade. Upgrade takes its terms from CurrentOffer, and ConfirmAndApplyAsync
 * asks the player, draws the result, takes the payment and applies the change. Settle then stores
 * the outcome, and ShowResultAsync saves and shows it. _isProcess holds off taps while that runs,
 * and _isUpdated is what ShowAsync answers in the end.
 */
#include "ui/equipment/upgrade/EquipWorkPopup.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/shop/DataPay.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"

Task<bool> EquipWorkPopup::ShowAsync(Ref<UserEquipModel> equip) {
  _currentEquipModel = equip;
  SetTitle(equip->DataEquip()->Name());
  _titleText->SetText(equip->DataEquip()->Name());
  ButtonClickEventHelper::OnClickEvent(_infoButton).Subscribe(this, [this] { EquipActions::Tell(_part.Tip); });
  ButtonClickEventHelper::OnClickEvent(_levelup).Subscribe(this, [this] { return Upgrade(); });
  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) {
    // The picks must stay as they are while an upgrade runs, since ShowResultAsync reads their
    // count again afterwards.
    if (_isProcess) return;
    cell->Entry()->Data()->IsLock() ? EquipActions::Tell(E_Localize::CantSelectLockEquip) : Pick(*cell);
    UpdateButton();
  });
  co_await ResetMaterials();
  InitializeInventoryView();
  Listen();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  Introduce();
  co_await WaitInputAsync();
  // Copied before the window is hidden, so that the answer needs no member after that await.
  const bool isUpdated = _isUpdated;
  co_await HideAsync();
  co_return isUpdated;
}

Ref<DataPay> EquipWorkPopup::Runes(int32_t itemId, int32_t count) {
  auto price = New<DataPay>(0);
  price->AddPayItem(itemId, count);
  return price;
}

/// Explains one part at a time: the next has its turn when the window opens again, and counts as seen from then on.
void EquipWorkPopup::Introduce() const {
  for (auto [contents, tip] : Parts()) {
    PlaySession::LookAt(contents);
    // A stored 0 means that the tip is still unseen. With two parts and the first one seen, the
    // loop passes over the first, stores 1 for the second and returns there.
    if (SaveDataManager::Store().GetInt(ToText(tip)) != 0) continue;
    SaveDataManager::Store().SetInt(ToText(tip), 1);
    return EquipActions::Tell(tip);
  }
}

void EquipWorkPopup::InitializeInventoryView() {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  // The target shares type and perhaps grade with its materials, so it is left out by its Uid.
  // IsOffered lets a derived window leave out more.
  const auto candidates = EquipListViewData::OfType(target->DataEquip()->EquipType()).Where([&](auto& entry) {
    return entry->Grade() == _targetGrade && entry->Uid() != target->Uid() && IsOffered(entry->Uid());
  });
  EquipListViewData::SortForInventory(candidates, App::NewFlag()->Equips);
  _equipListView->Show(candidates, App::NewFlag());
  _currentEquipIconView->Initialize(target->DataEquip(), true, target->IsLock());
  _currentEquipIconView->UpdateLevel(target->Level());
}

Task<> EquipWorkPopup::ResetMaterials() {
  const Offer offer = CurrentOffer();
  _tipText->SetText(Localize::Get(offer.Tip));
  _levelupText->SetText(Localize::Get(offer.Caption));
  _materials->Reset(offer.MaterialCount);
  // Comes after the places are emptied, because the base IsReady asks whether they are full.
  UpdateButton();
  _payView->InitializeAsync(PlaySession::CurrentUser(), offer.Price).Forget();
  CurrencyView::ShowAbove(*this, offer.Price);
  if (_abilityView) co_await _abilityView->InitializeAsync(_currentEquipModel->DataEquip(), offer.Abilities);
}

void EquipWorkPopup::Pick(EquipListViewItem& cell) {
  // The cell's mark follows what Toggle answers, not the tap itself, so the list and the places
  // agree.
  _materials->Toggle(cell.Entry()->Data()) ? cell.Select() : cell.UnSelect();
}

Task<> EquipWorkPopup::Upgrade() {
  if (_isProcess || !IsReady()) co_return;
  const Offer offer = CurrentOffer();
  if (!offer.IsInService) co_return EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  if (Shortage::Stops(offer.Price->PayItems(), offer.TooPoor)) co_return;
  bool isDone = false;
  {
    // The braces end this scope before the last UpdateButton, which would otherwise still find
    // _isProcess set and keep the button off.
    const FlagScope process(_isProcess);
    UpdateButton();
    isDone = co_await MayBeginAsync() && co_await ConfirmAndApplyAsync(offer);
    if (isDone) co_await ShowResultAsync();
  }
  // The player may have closed the window during the awaits, and its widgets can't be used then.
  if (IsDestroyed()) co_return;
  // The click completes the close task that ShowAsync added, so the window ends the same way as
  // when the player closes it.
  if (isDone && offer.IsLast) co_return _closeButton->Click();
  if (isDone) co_await ResetMaterials();
  UpdateButton();
}

Task<bool> EquipWorkPopup::ConfirmAndApplyAsync(Offer offer) {
  const auto materials = _materials->Pieces();
  const int64_t refund = EquipActions::RubyRefund(materials);
  if (!co_await EquipActions::AskToUseUp(refund, offer.QuestionWithRefund, offer.Question)) co_return false;

  // One may have been locked or gone since it was picked.
  const Change change = EquipActions::CanUseUp(materials) ? offer.Draw(materials) : nullptr;
  // Null covers two cases: a piece that can't be used up any more, and a Draw that found nothing.
  // Neither has cost anything yet.
  if (!change) {
    EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
    co_return false;
  }
  if (!co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayAsync(offer.Price)) co_return false;
  // The target changes first and is stored by Settle after that; the other way round its old state
  // would be stored.
  change();
  Settle(materials);
  if (offer.Report) offer.Report();
  New<UserLogUseCase>()->UseItem(_event, offer.Price, {_currentEquipModel->Uid(), _currentEquipModel->EquipId()});
  co_return true;
}

void EquipWorkPopup::Settle(const Pieces& materials) {
  // Worked out before Discard takes the pieces, so the amount doesn't depend on what is left of
  // them.
  const int64_t refund = EquipActions::RubyRefund(materials);
  EquipActions::Discard(materials);
  EquipActions::StoreChanged(_currentEquipModel, materials);
  EquipActions::GrantRefund(refund, materials);
  _isUpdated = true;
}

Task<> EquipWorkPopup::ShowResultAsync() {
  PlaySession::NoteAction(_action);
  // The save comes before the animation, so closing the window during it loses nothing. From here
  // on the window may be gone, which is why the list, the animation and the places are each tested
  // before use.
  co_await IBattleProgress::Current().SaveToCloud();
  if (!IsDestroyed()) InitializeInventoryView();
  if (_animation) co_await _animation->PlayOutAsync();
  if (_animation) _animation->Stop();
  if (_materials) _materials->Reset(_materials->Pieces().Count());
  if (IScenes::Current().IsTitleAhead()) co_return;  // there it would only be in the way
  co_await OpenWindow<EquipDetailPopup>(_currentEquipModel->DataEquip(), false);
}
