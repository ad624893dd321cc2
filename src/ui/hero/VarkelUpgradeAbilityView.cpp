/*
 * Shows one set of traits, a row for each slot, and rolls its unlocked ones anew for dice. A click
 * rolls once and asks before a rare trait is lost; a held button calls Execute again and again
 * until it refuses. Rolls and locks go into _currentModel and through _useCase into the store.
 * Execute leaves saving the progress to its callers, so a new caller has to do it too.
 * InitializeAsync comes first, as it sets the model, dice and use case that the rest relies on.
 */
#include "ui/hero/VarkelUpgradeAbilityView.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "engine/core/Format.h"
#include "engine/ui/input/PointerHandler.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/SaveDataManager.h"
#include "framework/util/WeightedChoice.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/kit/effects/FlashOver.h"

namespace {
constexpr auto rarePassKey = "VarkelAbilityRarePass";
constexpr int32_t rollPriceGroup = 100, rollGradeGroup = 101;
constexpr int32_t highestCommonGrade = 2, gradeAfterRarePass = 4;

int32_t DiceItem() { return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilityNeedItem); }

/// Each grade with the table that its traits come from.
WeightedChoice<std::pair<int32_t, int32_t>> TraitGrades() {
  // A row's Level is the grade, Custom1 the table of its traits and Value its weight. A grade
  // without a row can't be drawn.
  WeightedChoice<std::pair<int32_t, int32_t>> grades;
  auto rows = SimpleLevelTableMaster::GetList().Where([](auto& row) { return row->GroupKey == rollGradeGroup; });
  for (int32_t grade = 1; grade <= GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilityChoiceCount); ++grade) {
    if (auto row = rows.Find([&](auto& other) { return other->Level == grade; }))
      grades.Add({grade, row->Custom1}, row->Value);
  }
  return grades;
}

void SaveRolls() { IBattleProgress::Current().SendToCloud().Forget(); }
void SaveChoice() { IBattleProgress::Current().SaveInPassing().Forget(); }
}  // namespace

void VarkelUpgradeAbilityViewItem::Initiailze(Ref<DataCharacterAbility> ability, bool showAnimation, bool isLock) {
  _ability = std::move(ability);
  ShowTrait(true);
  _emptyRoot->SetActive(false);
  _lockRoot->SetActive(isLock);
  const std::string color =
      GlobalConfigMaster::GetString(Format("AbilityGradeColor_{0}", _ability->GradeForVarkelAbility()), "#ffffffff");
  UIExtension::Set(_abilityText, Format("<color={0}>{1}</color>", color, _ability->DescResult()));
  _lock->SetActive(isLock || _ability->IsLock());
  _unlock->SetActive(!_lock->IsSelfActive());
  showAnimation ? FlashOver(_effect, _tw) : UIExtension::SetActive(_effect, false);
}

void VarkelUpgradeAbilityViewItem::SetLock(int32_t needLevel) {
  // SetEmpty goes first because it hides the lock root and shows the empty one; the lines below
  // turn both round.
  SetEmpty();
  UIExtension::Set(_lockText, E_Localize::VarkelAbilityLockFormat, needLevel);
  _lockRoot->SetActive(true);
  _emptyRoot->SetActive(false);
}

void VarkelUpgradeAbilityViewItem::SetEmpty() {
  _ability = nullptr;
  ShowTrait(false);
  _emptyRoot->SetActive(true);
  _lockRoot->SetActive(false);
}

void VarkelUpgradeAbilityViewItem::UpdateView() {
  if (!_ability) return;
  _lock->SetActive(_ability->IsLock());
  _unlock->SetActive(!_ability->IsLock());
}

void VarkelUpgradeAbilityViewItem::ShowTrait(bool shows) {
  for (auto& part : _invisibleForLock) part->SetActive(shows);
}

Task<> VarkelUpgradeAbilityView::InitializeAsync(int32_t slot) {
  _useCase = New<UserVarkelAbilityUseCase>();
  _hold.End();

  for (int32_t number = 1; auto& tab : _tab->Buttons()) {
    UIExtension::SetActive(tab, number <= UserVarkelAbilityModel::SetCount());
    tab->SetName(std::to_string(number++));
  }
  // Silent, because from the second opening on ChangeSet listens to the tabs and would store and
  // save the set.
  _tab->ToggleWithoutSendEvent(slot);
  ReadDice();
  UIExtension::LoadIcon(_itemIcon, _dice->Data());
  _rarePassMark->SetActive(SaveDataManager::Store().GetInt(rarePassKey) == 1);
  UpdateSlot(_useCase->GetModel(slot));
  UpdatePrice();
  // The controls are wired once, as a second round of subscriptions would roll twice for one
  // click.
  if (!std::exchange(_isWired, true)) WireControls();
  co_return;
}

void VarkelUpgradeAbilityView::WireControls() {
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(this, [] {
    return OpenWindow<DescPopup>(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT),
                                 Localize::Get(E_Localize::VarkelAbilityDescPopup), 900);
  });
  ButtonClickEventHelper::OnClickEvent(_rarePass).Subscribe(this, [this] { ToggleRarePass(); });
  _tab->OnTab().Subscribe(this, [this](int32_t index) { ChangeSet(index); });
  _button->OnClick().Subscribe(this, [this] { return RollByClickAsync(); });
  _levelUpTriggerHandler->OnEventDown().Subscribe(this, [this](const PointerEvent&) { Press(); });
  _levelUpTriggerHandler->OnEventUp().Subscribe(this, [this](const PointerEvent&) { Release(); });
  _levelUpTriggerHandler->OnEventExit().Subscribe(this, [this](const PointerEvent&) { _hold.Stop(); });
}

void VarkelUpgradeAbilityView::ReadDice() {
  _dice = New<UserItemUseCase>()->GetModel(DiceItem());
  UIExtension::Set(_currentCount, _dice->Count());
}

void VarkelUpgradeAbilityView::UpdateSlot(const Ref<UserVarkelAbilityModel>& model) {
  _currentModel = model;
  // The old subscriptions must go first: on a row that is used again, a click would toggle the
  // lock twice and leave it as it was.
  _disposeButton.Dispose();
  const int32_t level = _useCase->GetAbilityLevel();
  const int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilitySlotCount);
  auto abilities = model->GetAbilities();

  auto slots = _caches.Resize(_template, count);
  for (int32_t i = 0; i < count; ++i) {
    const int32_t need = GlobalConfigMaster::GetInt(Format("VarkelAbilitySlotLevel_{0}", i + 1), -1);
    UIExtension::SetActive(slots[i], need >= 0);
    level < need ? slots[i]->SetLock(need) : slots[i]->SetEmpty();
    // A trait stored in a shut slot is shown along with the lock. With level 3, a need of 5 and a
    // trait at this index, SetLock writes the 5 and this call then brings the trait back.
    if (i < abilities.Count()) slots[i]->Initiailze(abilities[i], false, level < need);
    _disposeButton.Add(slots[i]->OnClick().Subscribe(this, [this, i] { ToggleLock(i); }));
  }
}

void VarkelUpgradeAbilityView::ChangeSet(int32_t index) {
  PlaySession::CurrentUser()->SetAbilitySlot(index);
  // This replaces _currentModel, from which both the hero's traits and the price below are read.
  UpdateSlot(_useCase->GetModel(index));
  UpdateHero();
  UpdatePrice();
  SaveChoice();
}

void VarkelUpgradeAbilityView::ToggleLock(int32_t index) {
  auto& slot = _caches.Shown()[index];
  if (!slot->Ability()) return;
  slot->Ability()->SetLock(!slot->Ability()->IsLock());
  _currentModel->SetLock(index, slot->Ability()->IsLock());
  _useCase->Update(_currentModel);
  slot->UpdateView();
  UpdatePrice();
  SaveChoice();
}

void VarkelUpgradeAbilityView::ToggleRarePass() {
  const bool passes = !_rarePassMark->IsSelfActive();
  SaveDataManager::Store().SetInt(rarePassKey, passes ? 1 : 0);
  _rarePassMark->SetActive(passes);
  SaveChoice();
}

void VarkelUpgradeAbilityView::UpdateHero() {
  PlaySession::CurrentHero()->UpdateVarkelAbility(_currentModel->GetAbilities(_useCase->GetAbilityLevel()));
}

int32_t VarkelUpgradeAbilityView::GetSlotLockCount() const {
  // Counts the traits that a roll would keep: the locked ones and those beyond the open slots.
  // With 3 open slots, 5 traits and a lock on the second, that is 2 + 1 = 3. The index rises on
  // the left of ||, which is evaluated for each trait, so the two keep step.
  const int32_t unlockCount = _useCase->GetUnlockAbilitySlot();
  int32_t count = 0;
  for (int32_t index = 0; auto& trait : _currentModel->Abilities())
    count += index++ >= unlockCount || trait->IsLock == 1;
  return count;
}

int32_t VarkelUpgradeAbilityView::UpdatePrice() {
  // The price levels start at 1 for nothing kept, so 3 kept traits cost the price of level 4.
  const int32_t price = App::LevelTable()->Get(rollPriceGroup)->GetLevel(GetSlotLockCount() + 1);
  _price->Show(DiceItem(), price);
  return price;
}

bool VarkelUpgradeAbilityView::CheckRareAbility(int32_t unlockCount) const {
  // With the mark on, an unlocked grade 3 trait is let go and grade 4 is the first to count.
  // Without it the bound comes from the config.
  const int32_t rare = _rarePassMark->IsSelfActive()
                           ? gradeAfterRarePass
                           : GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilitySaveLevel);
  return std::ranges::any_of(_currentModel->Abilities().Items() | std::views::take(unlockCount),
                             [&](auto& trait) { return trait->IsLock != 1 && trait->Grade >= rare; });
}

// ---- The roll

auto VarkelUpgradeAbilityView::Refusal(int32_t unlockCount, int32_t price, bool forceExecute) -> std::optional<Roll> {
  auto refuse = [](E_Localize reason, Roll answer = Roll::Refused) {
    PopupExtension::ShowOk(App::Popup(), reason).Forget();
    return answer;
  };
  auto& traits = _currentModel->Abilities();
  // An open slot without a trait can still be filled, so this needs a trait in each open slot and
  // a lock on each. With three open slots and two locked traits, the third is still rolled.
  if (!traits.empty() && traits.Count() >= unlockCount &&
      std::ranges::all_of(traits.Items() | std::views::take(unlockCount),
                          [](auto& trait) { return trait->IsLock == 1; })) {
    return refuse(E_Localize::ErrorVarkelAbilityAllLock);
  }
  if (unlockCount < 1) return Roll::Refused;

  // The count on screen is compared with a fresh reading. If it has changed elsewhere in the
  // meantime, the roll is refused rather than paid from a stale count.
  const int64_t shown = _dice->Count();
  ReadDice();  // so that the next try works
  if (_dice->Count() != shown) return refuse(E_Localize::SYSTEM_ERROR_UNKNOWN);
  if (shown < price) {
    Shortage::Tell(*_dice->Data());
    return Roll::Refused;
  }
  if (!forceExecute && CheckRareAbility(unlockCount)) {
    return refuse(E_Localize::VarkelAbilityFastEndByRare, Roll::StoppedAtRare);
  }
  return std::nullopt;
}

auto VarkelUpgradeAbilityView::Execute(bool isFastMode, bool forceExecute) -> Roll {
  const int32_t unlockCount = _useCase->GetUnlockAbilitySlot(), price = UpdatePrice();
  if (auto refusal = Refusal(unlockCount, price, forceExecute)) return *refusal;
  _dice->Remove(price);
  New<UserItemUseCase>()->Update(_dice);

  const auto grades = TraitGrades();
  int32_t rolled = 0;
  bool isRare = false;
  for (int32_t index = 0; index < unlockCount; ++index) {
    auto& traits = _currentModel->Abilities();
    // Locked traits keep their slot. An index past the stored traits is an open slot that gets its
    // first one here.
    if (index < traits.Count() && traits[index]->IsLock == 1) continue;
    auto [grade, table] = grades.Choice().first;
    Ref<UserEquipSkill> trait = EquipGenerateSystem::GenerateSkills(table, 1, 0).First();
    trait->Grade = grade;
    _currentModel->SetAbilities(index, trait);
    _caches.Shown()[index]->Initiailze(New<DataCharacterAbility>(trait), !isFastMode, false);
    ++rolled;
    // For the answer and the log, rare begins at grade 3, whatever the mark says. A held button
    // with the mark on can therefore roll past a grade 3 trait, though this call answers Rare.
    isRare |= grade > highestCommonGrade;
  }

  UIExtension::Set(_currentCount, _dice->Count());
  UpdatePrice();
  _useCase->Update(_currentModel);
  UpdateHero();
  App::Sound()->PlaySe("se_ability_open");
  LogRoll(price, rolled, isRare);
  return isRare ? Roll::Rare : Roll::Common;
}

void VarkelUpgradeAbilityView::LogRoll(int32_t price, int32_t rolled, bool isRare) const {
  const bool onlyRare = GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilityLogOnlyRare) == 1;
  if (onlyRare && !isRare) return;
  const LogExtras extras{rolled, isRare ? 1 : 0};
  // With the setting on, common rolls have already dropped out and rare ones are stacked. With it
  // off, rare ones are logged singly and common ones stacked.
  const bool isAtOnce = isRare && !onlyRare;
  auto log = New<UserLogUseCase>();
  isAtOnce ? log->UseItem(E_LogEvent::UseVarkelAbility, price, _dice, extras)
           : log->UseItemStack(E_LogEvent::UseVarkelAbility, price, _dice, 0, extras);
}

Task<> VarkelUpgradeAbilityView::RollByClickAsync() {
  // The click that comes with a repeating hold must not add a roll of its own.
  if (_hold.IsRepeating()) co_return;
  const int32_t unlockCount = _useCase->GetUnlockAbilitySlot();
  // Refusal runs before the question, so that nobody is asked about a roll that can't happen. It
  // gets true because the question itself deals with the rare trait. Execute checks again
  // afterwards, as the dice may change while the question is open.
  if (CheckRareAbility(unlockCount) &&
      (Refusal(unlockCount, UpdatePrice(), true) ||
       !co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskVarkelAbilityRareChange))) {
    co_return;
  }
  const Roll roll = Execute(false, true);
  if (roll == Roll::Rare) {
    SaveRolls();
  } else if (roll == Roll::Common) {
    SaveChoice();
  }
}

void VarkelUpgradeAbilityView::Press() {
  const float pause = GlobalConfigMaster::GetFloat(E_GlobalConfig::VarkelAbilityFastIntervalTime);
  _hold.Begin(this, pause, [this] {
    // Refused and StoppedAtRare lie below Common, so either ends the repeat, and the rolls made up
    // to then are saved together. A rare trait is noticed at the start of the next call, before
    // more dice are taken.
    if (Execute(true, false) >= Roll::Common) return true;
    SaveRolls();
    return false;
  });
}

void VarkelUpgradeAbilityView::Release() {
  if (_hold.End()) SaveRolls();
}
