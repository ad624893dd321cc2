/*
 * Trades runes and a full set of material pieces for new sub skills on the target. A tap passes
 * the checks of AnswerButton and reaches Upgrade, which holds the process flag while
 * ConfirmAndApplyAsync asks, checks again, draws and pays. The count, the event and the logs
 * follow only once that has returned true.
 */
#include "ui/equipment/upgrade/EquipRenewalPopup.h"

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"

Task<> EquipRenewalPopup::PrepareAsync() {
  _tipText->SetText(Localize::Get(E_Localize::EquipRenewalTip));
  _runes->Initialize(GlobalConfigMaster::GetInt(E_GlobalConfig::RenewRuneItemId, 15),
                     GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRenewalNeedRune, 300));
  ResetSlots(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRenewalMaterialCount, 3));
  ButtonClickEventHelper::OnClickEvent(_levelup).Subscribe(this, [this] { AnswerButton(); });
  return _abilityView->InitializeAsync(_currentEquipModel->DataEquip(), {.Sub = true});
}

void EquipRenewalPopup::AnswerButton() {
  const Ref<SDKFirebaseRemote>& remote = App::Firebase()->Remote();
  if (!remote->IsSuperUser() && !remote->IsEquipRenewalSystem()) {
    return EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
  }
  if (!_runes->CanPay()) return EquipActions::Tell(E_Localize::NotEnoughRenewalRune);
  // With slots still empty a tap does nothing and gives no message.
  if (_materials->IsFull()) Upgrade().Forget();
}

Task<> EquipRenewalPopup::Upgrade() {
  const auto skillTable = SkillTable(epicGrade);
  // The flag keeps a second tap out while the question is open. A missing skill table ends it
  // here, before it would be dereferenced.
  if (_isProcess || !skillTable) co_return;
  SetProcess(true);
  // A false result means that nothing has been paid, so releasing the flag is enough.
  if (!co_await ConfirmAndApplyAsync(*skillTable)) co_return SetProcess(false);

  _userModel->AddEquipRenewalCount();
  EquipActions::Events().SendEquipRenewal();
  EquipActions::AddLog("EquipRenewal");
  // Payment is over by now, so the holding logged is what remains.
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseEquipRenewal, _runes->NeedRune(), _runes->Holding());
  co_await CelebrateAsync();
  _closeButton->Click();
}

Task<bool> EquipRenewalPopup::ConfirmAndApplyAsync(int32_t skillTable) {
  // Taken once, so the refund named in the question is for the very pieces that are used up.
  const auto materials = _materials->Pieces();
  const int64_t refund = EquipActions::RubyRefund(materials);
  if (!co_await EquipActions::AskToUseUp(refund, E_Localize::AskEquipFusionExistRuby, E_Localize::AskEquipRenewal))
    co_return false;
  // Runes or materials may have changed while the question was open.
  if (!_runes->CanPay() || !CheckMaterials(materials)) co_return false;

  // Drawn before paying, so a failed draw costs neither runes nor materials.
  const auto skills = EquipGenerateSystem::GenerateSkills(skillTable, _currentEquipModel->SubSkillCount(), 0);
  if (!skills) {
    EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
    co_return false;
  }
  _runes->Pay();
  _currentEquipModel->RerollSubSkill(skills);
  Settle(materials, refund);
  co_return true;
}
