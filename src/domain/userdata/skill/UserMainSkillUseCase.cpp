/*
 * Turns stored skill records into models for the game and writes changed models back. Each read
 * makes new models from copies, so a change to one counts only after `Update` or `Set`. Lists for
 * a hero are built first and then given the hero's extra levels. The equipped skills come from the
 * player's slot lists, cut to what the hero has open, and `ApplyTo` passes them to the hero
 * together with all owned ones.
 */
#include "domain/userdata/skill/UserMainSkillUseCase.h"

#include "base/App.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"

namespace {

bool HasSkillRow(int32_t id) { return !MainSkillMaster::By<&MainSkillMaster::Key>(id).empty(); }

// A model with level, cards and awakenings at 0, which isn't entered in the store. The id must
// have a row, because the model's constructor reads it.
Ref<UserMainSkillModel> UnownedSkill(int32_t id) {
  auto entity = New<UserMainSkillEntity>();
  entity->Id = id;
  return New<UserMainSkillModel>(entity);
}

void AddLevelsOfHero(const UserMainSkillUseCase::Models& skills, const UserCharacterModel& hero) {
  for (auto& skill : skills) {
    // An unlearned skill gets no extra levels.
    if (skill->Level() > 0) skill->AddLevelByHeroSkill(hero.DataCharacter()->GetMainSkillLevelByHeroSkill(skill->Id()));
  }
}

}  // namespace

UserMainSkillUseCase::UserMainSkillUseCase() : _repository(App::Repository()->Skill()) {}

Ref<UserMainSkillModel> UserMainSkillUseCase::GetModel(int32_t id) const {
  auto entity = _repository->Get(id);
  // A stored skill without a row gives null as well, as no model can be made of it.
  return entity && HasSkillRow(id) ? New<UserMainSkillModel>(entity) : nullptr;
}

UserMainSkillUseCase::Models UserMainSkillUseCase::GetAll(bool all) const {
  Models skills;
  for (auto& entity : _repository->GetAll()) {
    if (HasSkillRow(entity->Id)) skills.Add(New<UserMainSkillModel>(entity));
  }
  if (!all) return skills;

  // Only skills without a stored record are added here, so an owned one isn't listed a second
  // time.
  for (auto& row : MainSkillMaster::By<&MainSkillMaster::Index>(0)) {
    if (!_repository->Get(row->Key)) skills.Add(UnownedSkill(row->Key));
  }
  skills.SortBy([](auto& skill) { return skill->Id(); });
  return skills;
}

UserMainSkillUseCase::Models UserMainSkillUseCase::GetAll(const Ref<UserCharacterModel>& hero, bool all) const {
  Models skills = GetAll(all);
  AddLevelsOfHero(skills, *hero);
  return skills;
}

List<int32_t> UserMainSkillUseCase::OpenSlots(const UserDataModel& user, const UserCharacterModel& hero,
                                              E_MainSkillSlot slot) {
  // The cut is made on a copy, so the player's list keeps the skills behind closed slots. Of 4
  // entries with 3 slots open, the first 3 remain; a list shorter than the open slots isn't filled
  // up.
  List<int32_t> equipped = user.GetEquipMainSkills(slot).Copy();
  const auto open = size_t(hero.DataCharacter()->GetMainSkillSlotCount(slot));
  if (equipped.size() > open) equipped.Items().resize(open);
  return equipped;
}

List<int32_t> UserMainSkillUseCase::OpenSlots(const UserDataModel& user, const UserCharacterModel& hero) {
  List<int32_t> equipped;
  for (auto slot : {E_MainSkillSlot::Attack, E_MainSkillSlot::Support, E_MainSkillSlot::ActiveSkill}) {
    equipped.AddRange(OpenSlots(user, hero, slot));
  }
  return equipped;
}

bool UserMainSkillUseCase::IsEquipMainSkill(const UserDataModel& user, const UserCharacterModel& hero,
                                            const UserMainSkillModel& skill) {
  return OpenSlots(user, hero, skill.Data()->SlotType()).Contains(skill.Id());
}

UserMainSkillUseCase::Models UserMainSkillUseCase::GetEquipSkills(const Ref<UserDataModel>& user,
                                                                  const Ref<UserCharacterModel>& hero) const {
  List<int32_t> ids;
  for (int32_t id : OpenSlots(*user, *hero)) {
    // Drops ids without a row and repeated ones, so a skill that stands in two slots counts once.
    if (HasSkillRow(id) && !ids.Contains(id)) ids.Add(id);
  }
  ids.Sort(std::less());

  Models skills;
  for (int32_t id : ids) {
    auto owned = GetModel(id);
    // An equipped skill that isn't owned still appears, at level 0, so the list covers each id
    // found above.
    skills.Add(owned ? owned : UnownedSkill(id));
  }
  AddLevelsOfHero(skills, *hero);
  return skills;
}

void UserMainSkillUseCase::ApplyTo(const Ref<UserCharacterModel>& hero, const Ref<UserDataModel>& user) const {
  // The two lists are built separately: a skill that is both equipped and owned is represented by
  // a different `DataMainSkill` in each.
  hero->UpdateMainAbility(DataOf(GetEquipSkills(user, hero)), DataOf(GetHaveSkills(hero)));
}

List<Ref<DataMainSkill>> UserMainSkillUseCase::DataOf(const Models& models) {
  List<Ref<DataMainSkill>> skills;
  for (auto& model : models) skills.Add(model->Data());
  return skills;
}

void UserMainSkillUseCase::Set(const Ref<UserMainSkillEntity>& entity) { _repository->Set(entity); }

void UserMainSkillUseCase::Add(int32_t id, int32_t count) { _repository->Add(id, count); }

/// Cards come in through the store alone, and may have done so since this copy was made. It only knows what was spent.
void UserMainSkillUseCase::Update(const Ref<UserMainSkillModel>& model) {
  auto entity = model->ToEntity();
  if (auto stored = GetModel(model->Id())) {
    // What remains is the cards that the model's awakenings have cost. Say the first two cost 2
    // and 4, and a copy with 10 cards is awakened from 1 to 2, so 6 are spent. If the store has
    // got 3 more meanwhile, it has 2 + 13 = 15 in total, and 15 - 6 = 9 are kept. Writing the
    // model's own count of 6 would lose those 3.
    const int32_t spent = model->TotalCardCount() - model->CardCount();
    entity->Count = std::max(0, stored->TotalCardCount() - spent);
  }
  // Level and awakenings go in just as the model has them; only the card count is reconciled with
  // the store.
  Set(entity);
}
