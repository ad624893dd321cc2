#include "ui/equipment/upgrade/EquipGradeUpPopups.h"

#include <algorithm>

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/shop/DataPay.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/WeightedChoice.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
constexpr int32_t legendGrade = 5, mythicGrade = 6, abyssGrade = 7;

int32_t GradeUpSetting(E_GlobalConfig key, int32_t absent) { return GlobalConfigMaster::GetInt(key, absent); }
}  // namespace

Task<> EquipGradeUpBase::PrepareAsync() {
  ResetMaterials();
  ButtonClickEventHelper::OnClickEvent(_levelup).Subscribe(this, [this] {
    if (!App::Firebase()->Remote()->IsEquipGradeUpSystem())
      return EquipActions::Tell(E_Localize::ServiceTemporaryMaintenance);
    if (_materials->IsFull()) Upgrade().Forget();
  });
  co_return;
}

void EquipGradeUpBase::OnClosing() { CurrencyView::Instance()->HideAsync(true).Forget(); }

void EquipGradeUpBase::ResetMaterials() {
  _offer = CurrentOffer();
  _pay = New<DataPay>(_offer.PayId);
  _tipText->SetText(Localize::Get(_offer.Tip));
  _levelupText->SetText(Localize::Get(_offer.Caption));
  ResetSlots(_offer.MaterialCount);
  _payView->InitializeAsync(_userModel, _pay).Forget();
  ShowHoldings();
}

void EquipGradeUpBase::ShowHoldings() const { CurrencyView::Instance()->ShowAsync(_pay).Forget(); }

Ref<UserEquipSkill> EquipGradeUpBase::DrawOverSkill() const {
  auto drawn = EquipGenerateSystem::GenerateSkills(SkillTable(overSkillGrade).value_or(0), 1, 0);
  return drawn && !drawn.empty() ? drawn.First() : nullptr;
}

Task<> EquipGradeUpBase::Upgrade() {
  if (_isProcess || !IsPossible()) co_return;
  if (!New<PayUseCase>(_userModel, false)->CheckHasCount(_pay)) {
    co_return EquipActions::Tell(E_Localize::NotEnoughMaterial);
  }
  SetProcess(true);
  if (!co_await MayBeginAsync() || !co_await ConfirmAndApplyAsync()) co_return SetProcess(false);

  if (_offer.IsReported) EquipActions::Events().SendGradeUpEquip(_currentEquipModel->DataEquip()->Grade());
  EquipActions::AddLog(_action);
  New<UserLogUseCase>()->UseItem(_event, _pay, {_currentEquipModel->Uid(), _currentEquipModel->EquipId()});
  co_await CelebrateAsync();
  co_await GoOnAsync();
}

Task<bool> EquipGradeUpBase::ConfirmAndApplyAsync() {
  const auto materials = _materials->Pieces();
  const int64_t refund = EquipActions::RubyRefund(materials);
  if (!co_await EquipActions::AskToUseUp(refund, _offer.QuestionWithRefund, _offer.Question)) co_return false;
  if (!CheckMaterials(materials)) co_return false;

  const Change change = Draw(materials);
  if (!change) {
    EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);
    co_return false;
  }
  if (!co_await New<PayUseCase>(_userModel, false)->PayAsync(_pay)) co_return false;
  change();
  Settle(materials, refund);
  co_return true;
}

Task<> EquipGradeUpBase::GoOnAsync() {
  ResetMaterials();
  co_return;
}

// ---- Legendary

EquipGradeUpBase::Offer EquipGradeUpPopup::CurrentOffer() const {
  if (_currentEquipModel->DataEquip()->Grade() < legendGrade) {
    return {GradeUpSetting(E_GlobalConfig::LegendUpMaterialCount, 4),
            GradeUpSetting(E_GlobalConfig::LegendUpNeedPayId, 101),
            E_Localize::TipLegendUpgrade,
            E_Localize::UPGRADE,
            E_Localize::AskEquipGradeUp,
            E_Localize::AskEquipFusionExistRuby};
  }
  return {GradeUpSetting(E_GlobalConfig::LegendRerollMaterialCount, 1),
          GradeUpSetting(E_GlobalConfig::LegendRerollNeedPayId, 101),
          E_Localize::TipLegendReroll,
          E_Localize::RerollButton,
          E_Localize::AskEquipGradeReroll,
          E_Localize::AskEquipFusionExistRuby,
          false};
}

Task<> EquipGradeUpPopup::PrepareAsync() {
  ButtonClickEventHelper::OnClickEvent(_mythicButton).Subscribe(this, [this] {
    return OpenHigherGrade<EquipGradeUpMythicPopup>();
  });
  ButtonClickEventHelper::OnClickEvent(_abyssButton).Subscribe(this, [this] {
    return OpenHigherGrade<EquipGradeUpAbyssPopup>();
  });
  _abilityView->OnClickOverAbilityLock().Subscribe(this, [this](Ref<DataEquip> shown) {
    if (EquipActions::StoreSkillLocks(_currentEquipModel, *shown, "EquipGradeUp OverAbility Lock")) _isUpdated = true;
  });
  co_await EquipGradeUpBase::PrepareAsync();
  co_await ShowModeAsync();
}

Task<> EquipGradeUpPopup::GoOnAsync() {
  ResetMaterials();
  return ShowModeAsync();
}

Task<> EquipGradeUpPopup::ShowModeAsync() {
  const int32_t grade = _currentEquipModel->DataEquip()->Grade();
  const bool hasMythic = PlaySession::IsUnlock(E_Contents::EquipMythic);
  _mythicButton->GetNode().SetActive(grade == legendGrade && hasMythic);
  _abyssButton->GetNode().SetActive(grade >= mythicGrade && PlaySession::IsUnlock(E_Contents::EquipAbyss));
  _abilityViewRoot->SetActive(grade >= legendGrade && hasMythic);
  return _abilityView->InitializeAsync(_currentEquipModel->DataEquip(), {.Over = true, .Locks = true});
}

Task<bool> EquipGradeUpPopup::MayBeginAsync() {
  const auto skills = _currentEquipModel->DataEquip()->OverSkills();
  const auto locked = std::ranges::count_if(skills.Items(), [](auto& skill) { return skill->IsLock(); });
  if (locked > 0 && locked == skills.Count()) {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::SkillRerollErrorByLock);
    co_return false;
  }
  const std::string warned = ToText(E_Localize::SkillRerollWarning);
  if (skills.Count() < 2 || locked > 0 || SaveDataManager::Store().GetInt(warned) != 0) co_return true;
  if (!co_await EquipActions::Ask(E_Localize::SkillRerollWarning)) co_return false;
  SaveDataManager::Store().SetInt(warned, 1);
  co_return true;
}

EquipGradeUpBase::Change EquipGradeUpPopup::Draw(const EquipActions::Pieces&) const {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  if (target->OverGrade() == 0) {
    auto skill = DrawOverSkill();
    return skill ? Change([target, skill] { target->OverGradeUp(skill); }) : nullptr;
  }
  List<Ref<UserEquipSkill>> skills;
  for (auto& old : target->DataEquip()->OverSkills())
    skills.Add(old->IsLock() ? old->ToUserEquipSkill() : DrawOverSkill());
  if (skills.Contains(nullptr) || target->OverGrade() < skills.Count()) return nullptr;
  return [target, skills] { target->RerollOverSkill(skills); };
}

template <class Window>
Task<> EquipGradeUpPopup::OpenHigherGrade() {
  if (_isProcess) co_return;
  if (co_await OpenWindow<Window>(_userModel, _userCharacterModel, _currentEquipModel)) {
    _isUpdated = true;
    _closeButton->Click();
  } else {
    ShowHoldings();
  }
}

// ---- Mythic

EquipGradeUpBase::Offer EquipGradeUpMythicPopup::CurrentOffer() const {
  return {GradeUpSetting(E_GlobalConfig::MythicUpMaterialCount, 4),
          GradeUpSetting(E_GlobalConfig::MythicUpNeedPayId, 3),
          E_Localize::TipMythicUpgrade,
          E_Localize::UPGRADE,
          E_Localize::AskEquipGradeUp,
          E_Localize::AskEquipFusionExistRuby};
}

EquipGradeUpBase::Change EquipGradeUpMythicPopup::Draw(const EquipActions::Pieces&) const {
  auto skill = DrawOverSkill();
  return skill ? Change([target = _currentEquipModel, skill] { target->MythicGradeUp(skill); }) : nullptr;
}

Task<> EquipGradeUpMythicPopup::GoOnAsync() {
  _closeButton->Click();
  co_return;
}

// ---- Abyssal

EquipGradeUpBase::Offer EquipGradeUpAbyssPopup::CurrentOffer() const {
  if (_currentEquipModel->DataEquip()->Grade() < abyssGrade) {
    return {GradeUpSetting(E_GlobalConfig::AbyssUpMaterialCount, 4),
            GradeUpSetting(E_GlobalConfig::AbyssUpNeedPayId, 4),
            E_Localize::ShortTipAbyssUpgrade,
            E_Localize::UPGRADE,
            E_Localize::AskEquipAbyssGradeUp,
            E_Localize::AskEquipAbyssExistRuby};
  }
  return {GradeUpSetting(E_GlobalConfig::AbyssRerollMaterialCount, 4),
          GradeUpSetting(E_GlobalConfig::AbyssRerollNeedPayId, 5),
          E_Localize::ShortTipAbyssReroll,
          E_Localize::AbyssRerollButton,
          E_Localize::AskEquipAbyssReroll,
          E_Localize::AskEquipAbyssExistRuby};
}

EquipGradeUpBase::Change EquipGradeUpAbyssPopup::Draw(const EquipActions::Pieces& materials) const {
  WeightedChoice<Ref<UserEquipSkill>> choice;
  for (auto& material : materials) {
    int32_t position = 0;
    for (auto& skill : material->DataEquip()->MainSkills()) {
      choice.Add(skill->ToUserEquipSkill(),
                 GlobalConfigMaster::GetInt(Format("AbyssUpSkillWeight_{0}", ++position), 100));
    }
  }
  if (choice.Sum() < 1) return nullptr;
  return [target = _currentEquipModel, skill = choice.Choice().first] { target->AbyssGradeUp(skill); };
}
