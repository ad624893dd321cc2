/*
 * Drives a window around one displayed piece of equipment, either to look at a single piece or to
 * handle a slot and its alternatives. `_selected` decides what is on display: an entry of the
 * list, or null for the worn piece, and `Displayed()` resolves it for locking and sharing. Wearing
 * another piece goes through `ChangeEquip`, which rebuilds the list and selects afresh. `_places`
 * outlives such rebuilds, so that the order stays steady. Subclasses supply the slot, the
 * candidates and the price.
 */
#include "ui/equipment/EquipInventoryPopup.h"

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"

Task<> EquipInventoryPopup::ShowAsync(Ref<DataEquip> dataEquip, bool isShowRandomOption) {
  for (auto& part : _inventoryParts) part->SetActive(false);
  _page->SetEnabled(false);
  if (_pageGround) _pageGround->SetEnabled(false);
  _info->HideLevelAndLock();
  for (auto& button : {_share, _infoButton}) button->GetNode().SetActive(false);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
  if (_weaponInfoButton) {
    ButtonClickEventHelper::OnClickEvent(_weaponInfoButton).Subscribe(this, [] {
      EquipActions::Tell(E_Localize::WeaponTypeDesc);
    });
  }
  _info->Icon().Initialize(dataEquip);
  // Awaited, unlike in `SelectEntry`, because the random rows and the height measured below need
  // the abilities to stand already.
  co_await UpdateMainEquipInfo(dataEquip, false, false);
  if (isShowRandomOption) _info->Abilities().SetDefaultRandomOption();
  _info->GiveWholeRoom();

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

// Leaves the window open when the input ends: unlike `ShowAsync` it doesn't call `HideAsync`, so
// that is up to the caller.
Task<> EquipInventoryPopup::ShowInventoryAsync() {
  InitializeInventoryView();
  Listen();
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
}

void EquipInventoryPopup::Listen() {
  auto onClick = [this](const Handle<Button>& button, auto action) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, action);
  };
  onClick(_info->LockButton(), [this] { ToggleLock(); });
  // `Displayed()` is asked at the tap, so the piece shared is the one on display then.
  onClick(_share, [this] { return EquipActions::ShareAsync(Displayed()); });
  if (_worn) _worn->OnClick().Subscribe(this, [this] { SelectEntry(nullptr); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
}

/// What the player has seen in a place stays there as long as the window is open. What has come since stands behind it.
void EquipInventoryPopup::KeepPlaces(const EquipListViewData::Entries& entries, const Ref<UserEquipModel>& first) {
  entries.SortBy([&](auto& entry) {
    // -1 sorts ahead of the known places, which start at 0; unknown pieces get INT32_MAX and so go
    // to the end.
    if (first && entry->Uid() == first->Uid()) return -1;
    const auto known = _places.find(entry->Uid());
    return known == _places.end() ? INT32_MAX : known->second;
  });
  // Numbers the list anew from 0. Pieces that aren't listed now keep their old number in the map.
  for (int32_t place = 0; place < entries.Count(); ++place) _places[entries[place]->Uid()] = place;
}

void EquipInventoryPopup::InitializeInventoryView(const Ref<UserEquipModel>& first) {
  const auto others = Others();
  KeepPlaces(others, first);
  if (!Worn()) _equipListView->ScrollTo(0);  // to the piece on display
  // Comes before `Show`, so that a trial set here through `MarkGains` already counts when the
  // cells are drawn.
  CompareOthers();
  _equipListView->Show(others, App::NewFlag());
  _selected = nullptr;
  UpdateInventoryCurrentEquipView();
  // An empty slot puts the first other piece on display; with no others either, null leads to the
  // empty view.
  SelectEntry(Worn() || others.empty() ? nullptr : others.First());
}

void EquipInventoryPopup::SelectEntry(Ref<EquipListViewData> entry) {
  if (_selected) _selected->IsSelected = false;
  _selected = entry;
  if (entry) entry->IsSelected = true;
  // The flags live in the entries, so the cells show the change only once they are redrawn.
  _equipListView->UpdateViews();

  const Ref<UserEquipModel> piece = Displayed();
  const bool isWorn = piece && !entry;
  _info->GetNode().SetActive(bool(piece));
  _emptyRoot->SetActive(!piece);
  if (_worn) _worn->Select(isWorn);
  _levelupButtonRoot->SetActive(isWorn);
  _changeButtonRoot->SetActive(piece && !isWorn);
  if (piece) {
    const Ref<NewFlagSaveData>& marks = App::NewFlag();
    // `IsNew` is read before the mark is removed below; the other way round the piece would no
    // longer count as new here. Title and stats are set during the call, only the abilities may
    // finish later.
    UpdateMainEquipInfo(piece->DataEquip(), marks->IsNew(piece), true).Forget();
    _info->Icon().Initialize(piece->DataEquip(), false, piece->IsLock());
    _info->ShowLock(piece->IsLock());
    EquipActions::IsRune(*piece) ? marks->RemoveRune(piece->Uid()) : marks->RemoveEquip(piece->Uid());
  }
  ShowButtons(piece);
}

// This is no coroutine: title and button are set during the call, and the task handed back is that
// of `_info`.
Task<> EquipInventoryPopup::UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock) {
  SetTitle(dataEquip->Name());
  _titleText->SetText(dataEquip->Name());
  if (_weaponInfoButton) {
    _weaponInfoButton->GetNode().SetActive(dataEquip->EquipType() == E_EquipType::Weapon &&
                                           EquipActions::HasText(E_Localize::WeaponTypeDesc));
  }
  return _info->ShowAsync(dataEquip, isNew, showSkillLock);
}

void EquipInventoryPopup::UpdateInventoryCurrentEquipView() {
  if (_worn) _worn->Show(Worn());
  ShowLevelUpPrice();
}

void EquipInventoryPopup::ChangeEquip() {
  if (!_selected) return;
  // Must be read before `Wear`, after which `Worn()` gives the new piece.
  const Ref<UserEquipModel> takenOff = Worn();
  if (!Wear(_selected->Data())) return;
  New<UserCharacterUseCase>()->Update(PlaySession::CurrentHero());
  EquipActions::SaveInPassing("Equip Change");

  // The piece taken off inherits the place of the chosen one. If the chosen one stood at 1 between
  // places 0 and 2, the old piece now sorts in at 1 and the rest doesn't move.
  if (takenOff) _places[takenOff->Uid()] = _places[_selected->Uid()];
  InitializeInventoryView();
}

// Needs a worn piece, as it is used without a null test. `_info` can be updated in place because
// `SelectEntry` shows the level-up button only while the worn piece is on display.
void EquipInventoryPopup::TellLevelUp() {
  _isUpdated = true;
  const Ref<UserEquipModel> piece = Worn();
  const Ref<DataEquip>& data = piece->DataEquip();
  EquipActions::Events().SendUpgradeEquip(DataEquipExtension::ConvertEquipSlot(data->EquipType()), piece->Level());
  App::Firebase()->Event()->EquipUpgrade(data);
  _info->Icon().UpdateLevel(piece->Level());
  _info->UpdateStatus(data);
  _info->ShowLevel(*data);
  UpdateInventoryCurrentEquipView();
  _levelup->Shine();
}

void EquipInventoryPopup::ToggleLock() {
  // This may be the worn piece or a listed one, so slot, list and display are all refreshed below.
  const Ref<UserEquipModel> piece = Displayed();
  if (!piece) return;
  piece->SetLock(!piece->IsLock());
  EquipActions::Store(piece);
  ShowButtons(piece);
  _equipListView->UpdateViews();  // a rune that was checked for sale may be so no more
  if (_worn) _worn->Show(Worn());
  _info->Icon().UpdateView(piece->IsLock());
  _info->ShowLock(piece->IsLock());
  EquipActions::SaveInPassing(EquipActions::IsRune(*piece) ? "EquipRune Lock" : "Equip Lock");
}

// A call while another runs is dropped, not queued. `action` is taken by value so that its
// captures live in the coroutine until it ends; its answer isn't used.
Task<> EquipInventoryPopup::OneAtATime(std::function<Task<bool>()> action) {
  if (_isBusy) co_return;
  const FlagScope busy(_isBusy);
  co_await action();
}
