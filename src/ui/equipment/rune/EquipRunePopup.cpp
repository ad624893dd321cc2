#include "ui/equipment/rune/EquipRunePopup.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/rune/RunePrices.h"
#include "ui/kit/price/CurrencyView.h"

Ref<UserItemModel> EquipRunePopup::Flour() { return New<UserItemUseCase>()->GetModel(RunePrices::FlourId()); }

bool EquipRunePopup::IsSlotted(const UserEquipModel& rune) const {
  return bool(_userCharacterModel->Runes().Find([&](auto& set) { return set && set->Uid() == rune.Uid(); }));
}

Task<> EquipRunePopup::ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character, int32_t slot) {
  _userDataModel = userDataModel;
  _userCharacterModel = character;
  _currentSlot = slot;
  _currentEquipModel = character->GetEquipRune(slot);
  _multiSellButtonRoot->SetActive(false);
  InitializeInventoryView();
  Listen();
  ListenToActions();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
  co_await _runeSlotView->InitializeAsync(userDataModel, character->Runes());
  _runeSlotView->Select(slot);
  auto bar = CurrencyView::Instance();
  bar->ShowAsync(Flour()->Data(), true).Forget();

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();

  if (bar) bar->HideAsync().Forget();
  if (_isUpdated) {
    EquipActions::AddLog("EquipRune Close");
    EquipActions::SaveInPassing();
  }
  co_await HideAsync();
}

Task<> EquipRunePopup::ShowAsync(Ref<DataEquip> dataEquip) {
  _inventoryRoot->SetActive(false);
  _info->HideLevelAndLock();
  for (auto& button : {_share, _infoButton}) button->GetNode().SetActive(false);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
  _info->Icon().Initialize(dataEquip);
  co_await UpdateMainEquipInfo(dataEquip, false, false);

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void EquipRunePopup::Listen() {
  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) { AnswerListTap(*cell); });
  _runeSlotView->OnClick().Subscribe(this, [this](Handle<EquipRuneSlotViewItem> item) { AnswerSlotTap(item->Slot()); });
  _worn->OnClick().Subscribe(this, [this] { SelectEntry(nullptr); });
  ButtonClickEventHelper::OnClickEvent(_infoButton).Subscribe(this, [] {
    EquipActions::Tell(E_Localize::RunePopupInfo);
  });
  ButtonClickEventHelper::OnClickEvent(_change).Subscribe(this, [this] { ChangeEquip(); });
  ButtonClickEventHelper::OnClickEvent(_unEquip).Subscribe(this, [this] { UnEquip(); });
}

void EquipRunePopup::InitializeInventoryView(Ref<UserEquipModel> firstItem) {
  const auto spare =
      EquipListViewData::Of(New<UserEquipRuneUseCase>()->GetAll().Where([&](auto& rune) { return !IsSlotted(*rune); }));
  EquipListViewData::SortForInventory(spare, App::NewFlag()->Runes);
  if (firstItem && !IsSlotted(*firstItem)) {
    spare.RemoveIf([&](auto& rune) { return rune->Uid() == firstItem->Uid(); });
    spare.Insert(0, EquipListViewData::Of({firstItem}).First());
  }
  _equipListView->Show(spare, App::NewFlag());
  _multiList.Clear();
  UpdateInventoryCurrentEquipView();

  _selected = nullptr;
  if (!_currentEquipModel && spare.empty()) return EmptySetting();
  SelectEntry(_currentEquipModel ? nullptr : _equipListView->DataList().First());
  _info->ShowLevel(*_currentDisplayingEquipModel->DataEquip(), true);
}

void EquipRunePopup::AnswerListTap(EquipListViewItem& cell) {
  const Ref<EquipListViewData> entry = cell.Entry();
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

void EquipRunePopup::AnswerSlotTap(int32_t slot) {
  if (slot > _userDataModel->RuneUnlockCount())
    return OneAtATime([this, slot] { return UnlockSlotAsync(slot); }).Forget();
  _currentSlot = slot;
  _currentEquipModel = _userCharacterModel->GetEquipRune(slot);
  SetMultiSell(false);
}

void EquipRunePopup::SelectEntry(Ref<EquipListViewData> entry) {
  if (_selected) _selected->IsSelected = false;
  _selected = entry;
  if (entry) entry->IsSelected = true;
  SelectEquip(entry ? entry->Data() : _currentEquipModel);
  _equipListView->UpdateViews();
}

void EquipRunePopup::SelectEquip(Ref<UserEquipModel> rune) {
  if (!rune) return EmptySetting();
  _currentDisplayingEquipModel = rune;
  const Ref<NewFlagSaveData>& marks = App::NewFlag();
  _info->GetNode().SetActive(true);
  UpdateMainEquipInfo(rune->DataEquip(), marks->IsRuneNew(rune->Uid()), true).Forget();
  _info->Icon().Initialize(rune->DataEquip(), true, rune->IsLock());
  _info->ShowLock(rune->IsLock());
  _sell->SetInteractable(!rune->IsLock());
  marks->RemoveRune(rune->Uid());

  const bool isSet = rune == _currentEquipModel;
  _worn->Select(isSet);
  _levelup->GetNode().SetActive(rune->MaxLevel() > 1);
  _levelupButtonRoot->SetActive(isSet && !IsMultiSell());
  _changeButtonRoot->SetActive(!isSet && !IsMultiSell());
}

Task<> EquipRunePopup::UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock) {
  SetTitle(dataEquip->Name());
  _titleText->SetText(dataEquip->Name());
  return _info->ShowAsync(dataEquip, isNew, showSkillLock);
}

void EquipRunePopup::UpdateInventoryCurrentEquipView() {
  const Ref<UserEquipModel>& rune = _currentEquipModel;
  _worn->Show(rune);
  if (!rune || rune->IsMaxLevel()) return _levelup->ShowNone(RunePrices::FlourId());
  _levelup->Show(RunePrices::FlourId(), RunePrices::LevelUp(*rune));
}

void EquipRunePopup::EmptySetting() {
  for (auto& bar : {_changeButtonRoot, _levelupButtonRoot, _multiSellButtonRoot}) bar->SetActive(false);
  _info->GetNode().SetActive(false);
  _titleText->SetText(Localize::Get(E_Localize::ButtonRunePopup));
  _currentDisplayingEquipModel = nullptr;
}

void EquipRunePopup::ChangeEquip() {
  if (!_selected) return;
  const Ref<UserEquipModel> rune = _selected->Data();
  if (_userCharacterModel->IsExistRuneByGroupId(rune->GroupIdForRune(), _currentSlot)) {
    return EquipActions::Tell(E_Localize::RuneChangeFailByGroupId);
  }
  _userCharacterModel->ChangeRune(_currentSlot, rune);
  _runeSlotView->UpdateView(_currentSlot, rune);
  New<UserCharacterUseCase>()->Update(_userCharacterModel);

  if (const Ref<UserEquipModel> takenOut = std::exchange(_currentEquipModel, rune)) {
    _selected->SetData(takenOut);
    UpdateInventoryCurrentEquipView();
    SelectEntry(nullptr);
  } else {
    InitializeInventoryView();
  }
  App::Sound()->PlaySe("se_equip");
}

void EquipRunePopup::UnEquip() {
  _userCharacterModel->UnEquipRune(_currentSlot);
  _runeSlotView->UpdateView(_currentSlot, nullptr);
  New<UserCharacterUseCase>()->Update(_userCharacterModel);
  InitializeInventoryView(std::exchange(_currentEquipModel, nullptr));
}
