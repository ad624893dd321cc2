/*
 * Edits one set of rolled abilities apart from the store and turns its skills into ability data.
 * The list is copied on the way in and on the way out, but the skills in it are shared with the
 * stored record, so a skill is replaced and not changed in place.
 */
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/userdata/varkel/UserVarkelAbilityEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

UserVarkelAbilityModel::UserVarkelAbilityModel(const Ref<UserVarkelAbilityEntity>& entity) : _index(entity->Index) {
  if (entity->Abilities) _abilities = entity->Abilities.Copy();
}

void UserVarkelAbilityModel::SetAbilities(int32_t position, Ref<UserEquipSkill> skill) {
  // With 2 entries, position 1 replaces the second; positions 2 and 5 both append a third.
  if (position < _abilities.Count()) {
    _abilities[position] = std::move(skill);
  } else {
    _abilities.Add(std::move(skill));
  }
}

void UserVarkelAbilityModel::SetLock(int32_t position, bool isLock) {
  // The position must be in the list and hold a skill, since that skill is read here.
  auto changed = New<UserEquipSkill>(*_abilities[position]);  // the old one is the store's
  changed->IsLock = isLock ? 1 : 0;
  _abilities[position] = changed;
}

List<Ref<DataCharacterAbility>> UserVarkelAbilityModel::GetAbilities() const {
  List<Ref<DataCharacterAbility>> abilities;
  for (auto& skill : _abilities) {
    // Empty places are left out, so an index in the result may differ from the position.
    if (skill) abilities.Add(New<DataCharacterAbility>(skill));
  }
  return abilities;
}

List<Ref<DataCharacterAbility>> UserVarkelAbilityModel::GetAbilities(int32_t abilityLevel) const {
  List<Ref<DataCharacterAbility>> abilities;
  // Entries beyond the configured number of positions are kept in the list but don't count here.
  for (int32_t position = 0; position < std::min(_abilities.Count(), SlotCount()); ++position) {
    if (!_abilities[position] || !IsPositionOpen(position, abilityLevel)) continue;
    // A skill without a master row gives no ability.
    if (auto ability = New<DataCharacterAbility>(_abilities[position]); ability->Master()) abilities.Add(ability);
  }
  return abilities;
}

int32_t UserVarkelAbilityModel::SetCount() {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilityPresetSlotCount);
}

int32_t UserVarkelAbilityModel::SlotCount() {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelAbilitySlotCount);
}

bool UserVarkelAbilityModel::IsPositionOpen(int32_t position, int32_t abilityLevel) {
  // The settings count from 1: position 0 reads `VarkelAbilitySlotLevel_1`. A position without a
  // setting stays closed.
  auto need = GlobalConfigMaster::Get("VarkelAbilitySlotLevel_" + std::to_string(position + 1));
  return need && abilityLevel >= need->ValueInt;
}

Ref<UserVarkelAbilityEntity> UserVarkelAbilityModel::ToEntity() const {
  auto entity = New<UserVarkelAbilityEntity>();
  entity->Index = _index;
  entity->Abilities = _abilities.Copy();
  return entity;
}
