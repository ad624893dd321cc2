#include "ui/equipment/EquipDetailPopup.h"

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"

Task<> EquipDetailPopup::ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character,
                                   Ref<UserEquipModel> equip, E_EquipSlot slot) {
  auto bar = CurrencyView::Instance();
  bar->ShowAsync().Forget();
  _userDataModel = userDataModel;
  _userCharacterModel = character;
  _currentEquipModel = equip;
  _currentSlot = slot;
  const int32_t transferRune = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillRuneItemId, 11);
  UIExtension::LoadIcon(_changeSkillIcon, New<DataItem>(transferRune, 0));
  UIExtension::SetActive(_overLevelButton, PlaySession::IsUnlock(E_Contents::EquipRubySystem));
  for (size_t i = 0; i < _slotNew.size(); ++i) _slotNew[i]->SetActive(App::NewFlag()->IsNewSlot(E_EquipType(i)));
  _tabController->ToggleWithoutSendEvent(int32_t(slot));
  InitializeInventoryView();
  ListenToInventory();
  ListenToActions();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();

  EndHold();
  if (bar) bar->HideAsync().Forget();
  if (_isUpdated) {
    FlushLog();
    EquipActions::AddLog("Equip Popup Close");
    EquipActions::SaveInPassing();
  }
  co_await HideAsync();
}

Task<> EquipDetailPopup::ShowAsync(Ref<DataEquip> dataEquip, bool isShowRandomOption) {
  _inventoryRoot->SetActive(false);
  _info->HideLevelAndLock();
  UIExtension::SetActive(_share, false);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
  ButtonClickEventHelper::OnClickEvent(_weaponInfoButton).Subscribe(this, [] {
    EquipActions::Tell(E_Localize::WeaponTypeDesc);
  });

  _info->Icon().Initialize(dataEquip);
  co_await UpdateMainEquipInfo(dataEquip, false, false);
  UIExtension::SetActive(_infoButton, false);
  if (isShowRandomOption) _info->Abilities().SetDefaultRandomOption();

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void EquipDetailPopup::ListenToInventory() {
  _tabController->OnTab().Subscribe(this, [this](int32_t index) { OpenSlot(index); });
  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) { SelectEntry(cell->Entry()); });
  _worn->OnClick().Subscribe(this, [this] { SelectEntry(nullptr); });
  _userDataModel->OnUpdateCoin().Subscribe(this, [this](int64_t) { ShowLevelUpPrice(); });
  ButtonClickEventHelper::OnClickEvent(_weaponInfoButton).Subscribe(this, [] {
    return EquipActions::Explain(E_Localize::WeaponTypeDesc);
  });
  ButtonClickEventHelper::OnClickEvent(_infoButton).Subscribe(this, [] {
    return EquipActions::Explain(E_Localize::EquipDetailPopupDesc);
  });
}

void EquipDetailPopup::OpenSlot(int32_t index) {
  EndHold();
  FlushLog();
  _currentSlot = E_EquipSlot(index);
  _currentEquipModel = _userCharacterModel->GetEquip(_currentSlot);
  _slotNew[size_t(index)]->SetActive(false);
  EquipActions::Events().SendCheckedEquipSlot(_currentSlot);
  InitializeInventoryView();
}

void EquipDetailPopup::InitializeInventoryView() {
  const auto others = EquipListViewData::OfType(ConstExtension::ConvertEquipType(_currentSlot));
  if (_currentEquipModel) others.RemoveIf([&](auto& entry) { return entry->Uid() == _currentEquipModel->Uid(); });
  EquipListViewData::SortForInventory(others, App::NewFlag()->Equips);
  _equipListView->Show(others, App::NewFlag());

  _selected = nullptr;
  UpdateInventoryCurrentEquipView();
  if (!_currentEquipModel && !others.empty()) return SelectEntry(_equipListView->DataList().First());
  SelectEquip(_currentEquipModel);
  if (_currentEquipModel) _info->ShowLevel(*_currentEquipModel->DataEquip(), true);
}

void EquipDetailPopup::SelectEntry(Ref<EquipListViewData> entry) {
  if (_selected) _selected->IsSelected = false;
  _selected = entry;
  if (entry) entry->IsSelected = true;
  SelectEquip(entry ? entry->Data() : _currentEquipModel);
  _equipListView->UpdateViews();
}

void EquipDetailPopup::SelectEquip(Ref<UserEquipModel> piece) {
  _currentDisplayingEquipModel = piece;
  const bool isWorn = piece && piece == _currentEquipModel;
  _info->GetNode().SetActive(bool(piece));
  _worn->Select(isWorn);
  _levelupButtonRoot->SetActive(isWorn && piece->MaxLevel() > 1);
  _changeButtonRoot->SetActive(piece && !isWorn);
  if (!piece) {
    _titleText->SetText(Localize::Get("MenuEquipInventory"));
    for (auto& button : {_legendButton, _renewalButton, _changeSkillButton}) UIExtension::SetActive(button, false);
    return;
  }

  const Ref<NewFlagSaveData>& marks = App::NewFlag();
  UpdateMainEquipInfo(piece->DataEquip(), marks->IsEquipNew(piece->Uid()), true).Forget();
  ShowGradeButtons(*piece->DataEquip());
  _info->Icon().Initialize(piece->DataEquip(), false, piece->IsLock());
  _info->ShowLock(piece->IsLock());
  const bool sells = GlobalConfigMaster::GetInt(Format("EquipSell_{0}", piece->OverGrade()), 0) > 0;
  UIExtension::SetActive(_sell, sells);
  _sell->SetInteractable(sells);
  marks->RemoveEquip(piece->Uid());
}

Task<> EquipDetailPopup::UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock) {
  SetTitle(dataEquip->Name());
  _titleText->SetText(dataEquip->Name());
  const bool isWeapon = dataEquip->EquipType() == E_EquipType::Weapon;
  UIExtension::SetActive(_weaponInfoButton, isWeapon && EquipActions::HasText(E_Localize::WeaponTypeDesc));
  UIExtension::SetActive(_infoButton, EquipActions::HasText(E_Localize::EquipDetailPopupDesc));
  return _info->ShowAsync(dataEquip, isNew, showSkillLock);
}

void EquipDetailPopup::ShowGradeButtons(const DataEquip& piece) {
  auto offers = [&](E_Contents contents) { return piece.Grade() > 3 && PlaySession::IsUnlock(contents); };
  UIExtension::SetActive(_legendButton, offers(E_Contents::EquipLegend));
  UIExtension::SetActive(_renewalButton,
                         offers(E_Contents::EquipRenewal) && App::Firebase()->Remote()->IsEquipRenewalSystem());
  UIExtension::SetActive(_changeSkillButton, offers(E_Contents::EquipChangeSkillSystem));
}

void EquipDetailPopup::UpdateInventoryCurrentEquipView() {
  _worn->Show(_currentEquipModel);
  ShowLevelUpPrice();
}

Task<> EquipDetailPopupUseCase::ShowPopupAsync(Ref<UserCharacterModel> characterModel, E_EquipSlot slot) {
  return OpenWindow<EquipDetailPopup>(_userModel, characterModel, characterModel->GetEquip(slot), slot);
}

Task<> EquipDetailPopupUseCase::ShowPopupAsync(Ref<UserEquipModel> equipModel) {
  return OpenWindow<EquipDetailPopup>(equipModel->DataEquip(), false);
}
