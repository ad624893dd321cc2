/*
 * Runs the tab from the loaded models to the hero's abilities. `OpenAsync` fetches the models,
 * wires the views the first time, and fills the group on view; `_skills` and `_group` are what
 * most helpers work from, so both must be set before the slots are drawn. A tap leads to the
 * detail window, whose answer may change a slot. The user's data is changed first, then the hero's
 * abilities are computed from it, and after that the subscribers hear of it and the views are
 * drawn again.
 */
#include "ui/skill/SkillPanel.h"

#include "base/screen/LookTables.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "ui/kit/OpenWindow.h"
#include "ui/skill/ActiveSkillSelectSlotPopup.h"
#include "ui/skill/SkillDetailPopup.h"

Task<> SkillPanel::OpenAsync() {
  auto skills = New<UserMainSkillUseCase>()->GetAll(PlaySession::CurrentHero(), true);
  if (!IsInitialized()) co_await InitializeAsync(skills);
  _skills = skills;
  co_await ShowGroupAsync(_group);  // anew: what cards have unlocked since moves up
  co_await ShowAsync();
}

// Leaves the node inactive and the list unfilled; `OpenAsync` does the rest.
Task<> SkillPanel::InitializeAsync(Skills skills) {
  _skills = skills;
  _useCase = New<UserMainSkillUseCase>();
  SetIsInitialized(true);
  _root->SetAlpha(0);

  for (auto& skill : skills) MarkIfNew(skill);
  App::Repository()->Skill()->OnAdd().Subscribe(this, [this](int32_t id, int32_t) { FollowCards(id); });
  _listView->OnClick().Subscribe(this, [this](Skill skill) { return OpenFromListAsync(skill); });
  _equipView->OnClick().Subscribe(this, [this](Skill skill) { return ShowDetailPopup(skill); });
  // Tabs count from 0 and the groups from 1, so tab 2 stands for group 3. The marks in `_newMarks`
  // are shifted by one in the same way.
  _tabs->OnTab().Subscribe(this, [this](int32_t tab) { return ShowGroupAsync(E_MainSkillSlot(tab + 1)); });
  _tabs->ToggleWithoutSendEvent(0);
  GetNode().SetActive(false);
  co_return;
}

Task<> SkillPanel::UpdateAsync(Skills skills) {
  _skills = skills;
  co_await InitEquipSkillView();
  _listView->UpdateView(skills, EquippedIds());
}

Task<> SkillPanel::ShowGroupAsync(E_MainSkillSlot group) {
  _group = group;
  _slotType->SetSprite(SkillSlotTypeIconTable::Get()[group]);
  co_await InitEquipSkillView();
  auto listed = _skills.Where([group](auto& skill) { return skill->Data()->SlotType() == group; });
  // False sorts before true: a skill of level 0 that its cards can awaken gives false and stays
  // with the learned ones in front.
  listed.SortBy([](auto& skill) { return skill->Level() == 0 && !skill->CanAwakening(); });  // these can't be used yet
  co_await _listView->InitializeAsync(listed, EquippedIds(), true);
}

Task<> SkillPanel::InitEquipSkillView() {
  // Drawing the slots of a group counts as having seen it, so its mark goes out. `at` throws where
  // a group has no mark.
  _newMarks.at(size_t(_group) - 1)->SetActive(false);
  auto& hero = *PlaySession::CurrentHero()->DataCharacter();
  return _equipView->InitializeAsync(Slots(), hero.GetMainSkillSlotCount(_group),
                                     hero.GetMainSkillSlotMaxCount(_group));
}

// The panel's model and the stored one count their cards separately. If the store has 12 and the
// panel's model 9, 3 are added, and the level or other changes of the panel's model stay
// untouched.
void SkillPanel::FollowCards(int32_t id) {
  auto stored = _useCase->GetModel(id), own = SkillListView::FindSkill(_skills, id);
  MarkIfNew(stored);
  if (stored && own) own->Add(stored->CardCount() - own->CardCount());  // else storing it would take the new ones away
}

void SkillPanel::MarkIfNew(const Skill& skill) {
  if (!skill || !skill->CanAwakening()) return;
  // A slot type of 0 wraps around to a huge number here, so the size check below passes over it as
  // over one that is too high.
  const size_t tab = size_t(skill->Data()->SlotType()) - 1;
  if (tab < _newMarks.size()) _newMarks[tab]->SetActive(true);
}

Task<> SkillPanel::OpenFromListAsync(Skill skill) {
  const Handle<SkillPanel> self = this;
  if (skill->Level() == 0 && skill->CanAwakening()) {
    skill->Awakening();
    // Must come before `ApplyToHero`, which asks the use case for the owned skills and not
    // `_skills`.
    _useCase->Update(skill);
    ApplyToHero(EquippedInListOrder());  // what owning it gives counts from now on
    co_await IBattleProgress::Current().SaveWhenDue();
    self->_listView->UpdateView(skill, false);
  }
  co_await ShowDetailPopup(skill);
}

Task<> SkillPanel::ShowDetailPopup(Skill skill) {
  // A second tap while the detail window is open is dropped.
  if (_isDetailOpen) co_return;
  std::optional<FlagScope> open(std::in_place, _isDetailOpen);
  const auto [isChanged, wish] = co_await OpenWindow<SkillDetailPopup>(skill);
  // Ends the guard as soon as the window has closed, so it doesn't cover the choice of a slot or
  // the saving that may follow.
  open.reset();

  // The hero gets it also where the panel has gone with its battle.
  if (wish == SkillDetailPopup::Wish::Equip) co_await SelectSlotAsync(skill);
  if (wish == SkillDetailPopup::Wish::UnEquip) UnEquip(skill);
  if (isChanged) {
    ApplyToHero(EquippedInListOrder());
    _subjectSkillUpdate.Send(skill);
    if (auto battle = BattleManager::Instance()) battle->SendSkillUpdate();
  }
  // The ids are read anew, as the wish handled above may have put the skill into a slot or taken
  // it out.
  _listView->UpdateView(skill, EquippedIds().Contains(skill->Id()));
  co_await _equipView->UpdateView(skill);
}

Task<> SkillPanel::SelectSlotAsync(Skill skill) {
  auto hero = PlaySession::CurrentHero()->DataCharacter();
  // Taken before anything is stored, because afterwards the skill that was in the chosen slot
  // could no longer be found there.
  const Skills before = Slots();
  const int32_t slot = co_await OpenWindow<ActiveSkillSelectSlotPopup>(before, hero->GetMainSkillSlotCount(_group),
                                                                       hero->GetMainSkillSlotMaxCount(_group));
  if (slot < 0) co_return;
  // `_group` is read after the windows have closed and may be another tab's by then. A skill of a
  // different kind gets the error message, and nothing is stored.
  if (skill->Data()->SlotType() != _group) {
    co_return PopupExtension::ShowOk(App::Popup(), E_Localize::SYSTEM_ERROR_UNKNOWN).Forget();
  }
  PlaySession::CurrentUser()->SetMainSkill(_group, skill->Id(), slot);
  ApplyToHero(Slots().Where([](auto& taken) { return bool(taken); }));
  // With 2 slots in `before`, slot 1 gives the skill that stood there, or null if it was empty,
  // and slot 2 gives null.
  FinishSlotChange(skill, slot < before.Count() ? before[slot] : nullptr);
}

void SkillPanel::UnEquip(const Skill& skill) {
  PlaySession::CurrentUser()->UnEquipMainSkill(_group, skill->Id());
  ApplyToHero(EquippedInListOrder());
  FinishSlotChange(nullptr, skill);
}

void SkillPanel::FinishSlotChange(const Skill& added, const Skill& removed) {
  _subjectChangeSkill.Send(added, removed);
  // Draws slots and list from the ids stored just before. It isn't awaited, and neither is the
  // saving.
  UpdateAsync(_skills).Forget();
  IBattleProgress::Current().SaveInPassing().Forget();

  // The meter shall compare the sources of damage that the hero has now.
  auto battle = BattleManager::Instance();
  if (battle && battle->DataWorld()->IsParkingStage() && _group != E_MainSkillSlot::Support) {
    battle->PlayerManager()->ControlHero()->ClearDamageMeter();
  }
}

// The hero gets two sets: the equipped skills of the current group, and all those the use case
// counts as owned, whatever their group.
void SkillPanel::ApplyToHero(const Skills& equipped) const {
  PlaySession::CurrentHero()->UpdateMainAbility(
      _group, UserMainSkillUseCase::DataOf(equipped),
      UserMainSkillUseCase::DataOf(_useCase->GetHaveSkills(PlaySession::CurrentHero())));
}

List<int32_t> SkillPanel::EquippedIds() const {
  return UserMainSkillUseCase::OpenSlots(*PlaySession::CurrentUser(), *PlaySession::CurrentHero(), _group);
}

// Index and slot number agree: an id without a model becomes null and isn't left out. Callers that
// need skills alone must filter the nulls.
SkillPanel::Skills SkillPanel::Slots() const {
  return EquippedIds().Select([this](int32_t id) { return SkillListView::FindSkill(_skills, id); });
}

// Ordered as in `_skills`, not by slot: with ids 7 and 3 in the slots and 3 listed first, the
// result is 3, 7.
SkillPanel::Skills SkillPanel::EquippedInListOrder() const {
  return _skills.Where([ids = EquippedIds()](auto& skill) { return ids.Contains(skill->Id()); });
}
