#include "ui/equipment/upgrade/EquipWorkPopup.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/ability/EquipSkillTreeMaster.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"

Task<bool> EquipWorkPopup::ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character,
                                     Ref<UserEquipModel> equip) {
  _userModel = userDataModel;
  _userCharacterModel = character;
  _currentEquipModel = equip;
  SetTitle(equip->DataEquip()->Name());
  _titleText->SetText(equip->DataEquip()->Name());
  ButtonClickEventHelper::OnClickEvent(_infoButton).Subscribe(this, [this] { EquipActions::Tell(_tip); });
  _equipListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) {
    if (_isProcess) return;
    cell->Entry()->Data()->IsLock() ? EquipActions::Tell(E_Localize::CantSelectLockEquip) : Pick(*cell);
  });
  co_await PrepareAsync();
  InitializeInventoryView();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  TellTipOnce();
  co_await WaitInputAsync();
  OnClosing();
  const bool isUpdated = _isUpdated;
  co_await HideAsync();
  co_return isUpdated;
}

void EquipWorkPopup::TellTipOnce() {
  if (SaveDataManager::Store().GetInt(ToText(_tip)) != 0) return;
  EquipActions::Tell(_tip);
  SaveDataManager::Store().SetInt(ToText(_tip), 1);
}

void EquipWorkPopup::InitializeInventoryView() {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  const auto candidates = EquipListViewData::OfType(target->DataEquip()->EquipType()).Where([&](auto& entry) {
    return entry->Grade() == _targetGrade && entry->Uid() != target->Uid() && IsOffered(entry->Uid());
  });
  EquipListViewData::SortForInventory(candidates, App::NewFlag()->Equips);
  _equipListView->Show(candidates, App::NewFlag());
  _currentEquipIconView->Initialize(target->DataEquip(), true, target->IsLock());
  _currentEquipIconView->UpdateLevel(target->Level());
}

bool EquipWorkPopup::CheckMaterials(const EquipActions::Pieces& materials) {
  if (EquipActions::CanUseUp(materials)) return true;
  EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
  return false;
}

void EquipWorkPopup::Settle(const EquipActions::Pieces& materials, int64_t refund) {
  EquipActions::Discard(materials);
  EquipActions::StoreChanged(_currentEquipModel, _userCharacterModel, materials);
  EquipActions::GrantRefund(_userModel, _userCharacterModel, refund, materials);
  _isUpdated = true;
}

Task<> EquipWorkPopup::ShowResultAsync() {
  return OpenWindow<EquipDetailPopup>(_currentEquipModel->DataEquip(), false);
}

void EquipMaterialPopup::Pick(EquipListViewItem& cell) {
  _materials->Toggle(cell.Entry()->Data()) ? cell.Select() : cell.UnSelect();
  _levelup->SetInteractable(_materials->IsFull());
}

void EquipMaterialPopup::ResetSlots(int32_t count) {
  _materials->Reset(count);
  SetProcess(false);
}

void EquipMaterialPopup::SetProcess(bool isProcess) {
  _isProcess = isProcess;
  _levelup->SetInteractable(!isProcess && _materials->IsFull());
}

std::optional<int32_t> EquipMaterialPopup::SkillTable(int32_t grade) const {
  auto row = EquipSkillTreeMaster::Get(_currentEquipModel->DataEquip()->Master()->EquipSkillTree);
  if (!row) return std::nullopt;
  return New<DataEquipSkillTree>(row)->GetSkillTable(grade);
}

Task<> EquipMaterialPopup::CelebrateAsync() {
  co_await EquipActions::SaveToCloudAsync();
  InitializeInventoryView();
  co_await _animation->PlayAsync();
  _animation->Stop();
  _materials->Reset(_materials->Pieces().Count());
  co_await ShowResultAsync();
}
