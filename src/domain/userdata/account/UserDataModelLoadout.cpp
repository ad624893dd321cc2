/*
 * Manages the skills set in each slot, the team choice and the research levels. The three skill
 * lists in _saved are shared handles: GetEquipMainSkills gives out the live list, and SetMainSkill
 * relies on that to change the save in place. EquipSkills builds a separate list instead.
 * SetTeamIndex stores the index before UpdateTeam runs.
 */
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "master/define/SkillEnums.h"

List<int32_t> UserDataModel::EquipSkills() const {
  // The copy matters: AddRange on the saved handle would push support and active skills into the
  // attack list.
  List<int32_t> skills = _saved->SkillAttack.Copy();
  skills.AddRange(_saved->SkillSupport);
  skills.AddRange(_saved->SkillActive);
  return skills;
}

List<int32_t> UserDataModel::GetEquipMainSkills(E_MainSkillSlot slotType) const {
  switch (slotType) {
    case E_MainSkillSlot::ActiveSkill: return _saved->SkillActive;
    case E_MainSkillSlot::Support: return _saved->SkillSupport;
    default: return _saved->SkillAttack;
  }
}

void UserDataModel::SetEquipMainSkills(E_MainSkillSlot slotType, List<int32_t> skills) {
  // A null list becomes an empty one, so later reads have a list to work on. The list given is
  // kept itself, not copied.
  if (!skills) skills = List<int32_t>();
  if (slotType == E_MainSkillSlot::Attack) _saved->SkillAttack = skills;
  if (slotType == E_MainSkillSlot::Support) _saved->SkillSupport = skills;
  if (slotType == E_MainSkillSlot::ActiveSkill) _saved->SkillActive = skills;
}

void UserDataModel::SetMainSkill(E_MainSkillSlot slotType, int32_t skill, int32_t slot) {
  List<int32_t> skills = GetEquipMainSkills(slotType);
  while (skills.Count() <= slot) skills.Add(0);

  // A skill sits in one slot only, so setting it elsewhere swaps the two: with 5, 7, 9, putting 9
  // in slot 0 gives 9, 7, 5. For 0 the search is skipped, as several slots may be empty and none
  // of them should be swapped.
  int32_t formerSlot = skill == 0 ? -1 : skills.IndexOf(skill);
  int32_t replaced = std::exchange(skills[slot], skill);
  if (formerSlot >= 0) skills[formerSlot] = replaced;
}

void UserDataModel::UnEquipMainSkill(E_MainSkillSlot slotType, int32_t skill) {
  int32_t slot = GetEquipMainSkills(slotType).IndexOf(skill);
  if (slot >= 0) SetMainSkill(slotType, 0, slot);
}

void UserDataModel::SetTeamIndex(int32_t index) {
  _currentTeamIndex = index;
  UpdateTeam();
}

void UserDataModel::LevelupLabAbility(int32_t id) {
  TellMove("research", 1);
  _subjectLabAbilityUp.Send(++EnsureRecord(_saved->LabAbilty, id)->Level);
}

int32_t UserDataModel::GetLabAbilityLevel(int32_t id) const {
  // Research without a record counts as level 0.
  auto record = FindRecord(_saved->LabAbilty, id);
  return record ? record->Level : 0;
}
