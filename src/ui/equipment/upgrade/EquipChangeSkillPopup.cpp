#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleEvents.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"

namespace {
Task<> ShowMainSkills(AbilityView& view, const UserEquipModel& piece) {
  return view.InitializeAsync(piece.DataEquip(), {.Main = true});
}
}  // namespace

Task<> EquipChangeSkillPopup::PrepareAsync() {
  _tipText->SetText(Localize::Get(E_Localize::EquipChangeSkillTipShort));
  _runes->Initialize(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillRuneItemId, 8),
                     GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillNeedRune, 300));
  co_await ShowMainSkills(*_currentAbilityView, *_currentEquipModel);
  ResetMaterials();

  const auto& rows = _currentAbilityView->ViewItems();
  const auto changed = std::ranges::find_if(rows, [](auto& row) { return row->Ability()->IsChangeSkill(); });
  if (changed != rows.end()) ChooseOut(*changed);
  _reset->GetNode().SetActive(changed != rows.end());

  _currentAbilityView->OnClickMainAbility().Subscribe(this, [this](AbilityView::Row row) { ChooseOut(row); });
  _materialAbilityView->OnClickMainAbility().Subscribe(this, [this](AbilityView::Row row) { ChooseIn(row); });
  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return ResetAsync(); });
  ButtonClickEventHelper::OnClickEvent(_execute).Subscribe(this, [this] {
    if (!_runes->CanPay()) return EquipActions::Tell(E_Localize::NotEnoughEquipChangeSkillRune);
    if (_materialEquipModel) Upgrade().Forget();
  });
}

bool EquipChangeSkillPopup::IsOffered(uint32_t uid) const { return !EquipActions::IsWorn(*_userCharacterModel, uid); }

void EquipChangeSkillPopup::ResetMaterials() {
  _materialEquipModel = nullptr;
  _inAbility = nullptr;
  _materialIconView->SetEmpty();
  _materialAbilityView->GetNode().SetActive(false);
  _emptyRoot->SetActive(true);
  UpdateButton();
}

void EquipChangeSkillPopup::Pick(EquipListViewItem& cell) {
  _equipListView->ClearSelect();
  cell.Select();
  _materialEquipModel = cell.Entry()->Data();
  _inAbility = nullptr;
  _materialIconView->Initialize(_materialEquipModel->DataEquip());
  _materialAbilityView->GetNode().SetActive(true);
  ShowMainSkills(*_materialAbilityView, *_materialEquipModel).Forget();
  _emptyRoot->SetActive(false);
  UpdateButton();
}

void EquipChangeSkillPopup::ChooseOut(const AbilityView::Row& row) {
  if (_outAbility && _outAbility->Ability()->IsChangeSkill()) {
    return EquipActions::Tell(E_Localize::EquipChangeSkillErrorOnlyOne);
  }
  if (_outAbility) _outAbility->Select(false);
  _outAbility = row;
  row->Select(true);
  UpdateButton();
}

void EquipChangeSkillPopup::ChooseIn(const AbilityView::Row& row) {
  if (_inAbility) _inAbility->Select(false);
  _inAbility = row;
  row->Select(true);
  UpdateButton();
}

void EquipChangeSkillPopup::UpdateButton() { _execute->SetInteractable(!_isProcess && _inAbility && _outAbility); }

bool EquipChangeSkillPopup::WouldOverlap() const {
  const auto key = _inAbility->Ability()->Master()->OverlapKey;
  return key != 0 && _currentEquipModel->DataEquip()->MainSkills().Find([&](const Ref<DataCharacterAbility>& kept) {
    return kept != _outAbility->Ability() && kept->Master()->OverlapKey == key;
  });
}

Task<> EquipChangeSkillPopup::Upgrade() {
  if (_isProcess) co_return;
  if (!_inAbility || !_outAbility) co_return EquipActions::Tell(E_Localize::EquipChangeSkillErrorSelectSkill);
  if (WouldOverlap()) co_return EquipActions::Tell(E_Localize::EquipChangeSkillErrorOverlap);

  _isProcess = true;
  UpdateButton();
  const EquipActions::Pieces materials{_materialEquipModel};
  const int64_t refund = EquipActions::RubyRefund(materials);
  const bool agrees = co_await EquipActions::AskToUseUp(refund, E_Localize::AskEquipChangeSkillMaterialExistRuby,
                                                        E_Localize::AskEquipChangeSkill);
  if (!agrees || !_runes->CanPay() || !CheckMaterials(materials)) {
    _isProcess = false;
    co_return UpdateButton();
  }
  Apply(refund);
  co_await UpdateEquipProcessAndClose();
}

void EquipChangeSkillPopup::Apply(int64_t refund) {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  _runes->Pay();
  target->ClearChangeSKill();
  target->SetChangeSkill(_outAbility->Ability()->SkillIndex(), _inAbility->Ability()->ToUserEquipSkill());
  Settle({_materialEquipModel}, refund);

  auto log = New<UserLogUseCase>();
  if (refund < 1)
    log->GetItem(E_LogEvent::ReturnRuby, New<DataRewardItem>(E_ItemType::Ruby, 0), {_materialEquipModel->Uid()});
  log->UseItem(E_LogEvent::UseRune, _runes->NeedRune(), _runes->Holding(), {target->Uid(), target->EquipId()});
  _userModel->AddEquipChangeSkillCount();
  App::Sound()->PlaySe("se_upgrade");
  EquipActions::Events().SendChangeEquipSkill();
}

Task<> EquipChangeSkillPopup::ResetAsync() {
  if (_isProcess || !co_await EquipActions::Ask(E_Localize::AskEquipChangeSkillReset)) co_return;
  _isProcess = true;
  _currentEquipModel->ClearChangeSKill();
  Settle({}, 0);
  co_await UpdateEquipProcessAndClose();
}

Task<> EquipChangeSkillPopup::UpdateEquipProcessAndClose() {
  EquipActions::AddLog("Equip ChangeSkill Upgrade");
  co_await EquipActions::SaveToCloudAsync();
  InitializeInventoryView();
  ResetMaterials();
  co_await ShowResultAsync();
  _closeButton->Click();
}
