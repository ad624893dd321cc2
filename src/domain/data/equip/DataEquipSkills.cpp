/*
 * Turns the skill records of a piece of equipment into abilities. `SetUserSkill` fills one list
 * for each kind through `TryAddSkill` and then joins them in `_abilitySkills`, which refers to the
 * same ability objects rather than to copies. `UpdateLevelForRune` later changes those objects in
 * place, while `DefaultSkillForDisplay` fills the main list from the master row alone.
 */
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/EquipEnums.h"

void DataEquip::SetUserSkill(const List<Ref<UserEquipSkill>>& mainSkills, const List<Ref<UserEquipSkill>>& skills,
                             const List<Ref<UserEquipSkill>>& overSkills,
                             const List<Ref<UserEquipChangeSkill>>& changeSkills,
                             const List<Ref<UserEquipSkill>>& abyssSkills) {
  // `TryAddSkill` only appends, so without this a second call would double the abilities.
  for (auto* list : {&_abilitySkills, &_mainSkills, &_subSkills, &_overSkills, &_abyssSkills, &_hiddenSkills}) {
    list->Clear();
  }
  auto add = [this](const Abilities& list, const UserEquipSkill& skill, bool isOverSkill, int32_t index) {
    TryAddSkill(list, skill.SkillId, isOverSkill, skill.SkillValue, skill.IsLock == 1, index, false);
  };
  for (auto& skill : skills) add(_subSkills, *skill, false, 0);
  AddMainSkills(mainSkills, changeSkills);
  // Over skills and abyss skills share one running index: after two over skills the first abyss
  // skill has index 2. A record that yields no ability still uses up its number.
  int32_t overIndex = 0;
  for (auto& skill : overSkills) add(_overSkills, *skill, true, overIndex++);
  for (auto& skill : abyssSkills) add(_abyssSkills, *skill, true, overIndex++);
  TryAddSkill(_hiddenSkills, _master->HiddenEquipSkill1, true, 0, false, 0, false);
  TryAddSkill(_hiddenSkills, _master->HiddenEquipSkill2, true, 0, false, 1, false);

  _abilitySkills.AddRange(_mainSkills);
  // The abyss list is filled whatever the setting says; the setting only decides whether it joins
  // the combined list.
  if (!_abyssSkills.empty() && GlobalConfigMaster::GetInt(E_GlobalConfig::AbyssSystem) == 1) {
    _abilitySkills.AddRange(_abyssSkills);
  }
  for (auto* list : {&_subSkills, &_overSkills, &_hiddenSkills}) _abilitySkills.AddRange(*list);
}

void DataEquip::AddMainSkills(const List<Ref<UserEquipSkill>>& mainSkills,
                              const List<Ref<UserEquipChangeSkill>>& changeSkills) {
  for (int32_t i = 0; i < mainSkills.Count(); ++i) {
    // A change skill replaces the main skill at the same position, whatever its id, and counts as
    // locked. The list of changes may be null.
    if (auto change = changeSkills ? changeSkills.Find([&](auto& each) { return each->Index == i; }) : nullptr) {
      TryAddSkill(_mainSkills, change->SkillId, false, change->SkillValue, true, i, true);
    } else {
      const UserEquipSkill& skill = *mainSkills[i];
      TryAddSkill(_mainSkills, skill.SkillId, false, skill.SkillValue, skill.IsLock == 1, i, false);
    }
  }
}

void DataEquip::TryAddSkill(const Abilities& list, int32_t key, bool isOverSkill, int32_t userValue, bool isLock,
                            int32_t skillIndex, bool isChangeSkill) {
  // Key 0 and ids without a row add nothing. A list can therefore be shorter than its records, and
  // an ability's place in it need not equal `skillIndex`.
  auto row = key == 0 ? nullptr : EquipSkillMaster::Get(key);
  if (!row) return;
  // Only the abilities of a rune take the level of the piece; those of other equipment stay at
  // skill level 1.
  int32_t skillLevel = _equipType == E_EquipType::Rune ? _level : 1;
  auto ability = New<DataCharacterAbility>(row, userValue, skillLevel, _overLevel, _level, 1);
  ability->SetLinkEquip(Ref(this), isOverSkill, skillIndex);
  ability->SetLock(isLock);
  ability->SetChangeSkill(isChangeSkill);
  list.Add(std::move(ability));
}

void DataEquip::UpdateLevelForRune(int32_t level) {
  if (_equipType != E_EquipType::Rune) return;
  _level = level;
  // Over and hidden abilities are reached through the combined list, whose entries are the same
  // objects.
  for (auto* list : {&_mainSkills, &_subSkills, &_abilitySkills}) {
    for (auto& ability : *list) {
      ability->UpdateLevel(Level());
      ability->SetEquipLevel(Level());
    }
  }
}

void DataEquip::DefaultSkillForDisplay() {
  const EquipMaster& row = *_master;
  for (int32_t id : {row.StartEquipSkill1, row.StartEquipSkill2, row.StartEquipSkill3, row.StartEquipSkill4}) {
    // Goes into the main list only, so `_abilitySkills` doesn't show these.
    TryAddSkill(_mainSkills, id, false, 0, false, 0, false);
  }
  for (auto& ability : _mainSkills) ability->ClearDescPointForDisplay();
}
