#include "domain/userdata/equip/UserEquipModel.h"

#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/data/DataError.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr int32_t FirstGradeBeyondFusion = 5;
constexpr int32_t MythicOverSkillCount = 2;

/// A damaged save may lack the list, or have holes in it.
template <class Skill>
List<Ref<Skill>> CopySkills(const List<Ref<Skill>>& skills) {
  return skills ? skills.Where([](auto& skill) { return bool(skill); }) : List<Ref<Skill>>();
}
}  // namespace

UserEquipModel::UserEquipModel(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel)
    : _uid(entity->Uid),
      _level(entity->Level),
      _overLevel(entity->OverLevel),
      _overGrade(entity->OverGrade),
      _usedRuby(entity->UsedR),
      _isLock(entity->IsLock == 1),
      _dataEquip(DataEquip::Create(entity->EquipId, _level, _uid, addMaxLevel, _overLevel, _overGrade)),
      _mainSkills(CopySkills(entity->MainSkills)),
      _subSkills(CopySkills(entity->Skills)),
      _overSkills(CopySkills(entity->OverSkills)),
      _abyssSkills(CopySkills(entity->AbyssSkills)),
      _changeSkills(CopySkills(entity->ChangeSkills)) {
  if (!_dataEquip) throw DataError(Format("there is no equipment {0}", entity->EquipId));
  ApplySkills();
  _isNeedUpdate = FillUsedRuby();
}

Ref<UserEquipModel> UserEquipModel::TryCreate(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel) {
  return entity && DataEquip::Exists(entity->EquipId) ? New<UserEquipModel>(entity, addMaxLevel) : nullptr;
}

Ref<UserEquipEntity> UserEquipModel::ToEntity() {
  TakeOverSkillsFromAbilities();
  auto entity = New<UserEquipEntity>();
  entity->Uid = _uid;
  entity->EquipId = EquipId();
  entity->Level = _level;
  entity->OverLevel = _overLevel;
  entity->IsLock = _isLock ? 1 : 0;
  entity->OverGrade = _overGrade;
  entity->UsedR = _usedRuby;
  entity->MainSkills = _mainSkills.Copy();
  entity->Skills = _subSkills.Copy();
  entity->OverSkills = _overSkills.Copy();
  entity->ChangeSkills = _changeSkills.Copy();
  entity->AbyssSkills = _abyssSkills.Copy();
  return entity;
}

// Windows lock over skills on the abilities. A saved one whose row has gone has no ability, and stays as it is.
void UserEquipModel::TakeOverSkillsFromAbilities() {
  for (auto& ability : _dataEquip->OverSkills()) _overSkills[ability->SkillIndex()] = ability->ToUserEquipSkill();
}

int32_t UserEquipModel::EquipId() const { return _dataEquip->Master()->id; }

int32_t UserEquipModel::MaxLevel() const { return _dataEquip->MaxLevel(); }

bool UserEquipModel::IsFusionable() const { return _dataEquip->Grade() < FirstGradeBeyondFusion && !_isLock; }

void UserEquipModel::LevelUp() {
  if (IsMaxLevel()) return;
  TellMove("gear levels", 1);
  _dataEquip->UpdateLevel(++_level, _overLevel);
  _subjectLevelUp.Send();
}

void UserEquipModel::OverLevelUp(int32_t price) {
  if (_dataEquip->OverLevel() >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipRubyUpgradeLevel)) return;
  _usedRuby += price;
  ApplyOverLevel(_overLevel + 1);
}

void UserEquipModel::FailOverLevel() { ApplyOverLevel(std::max(_overLevel - 1, 0)); }

void UserEquipModel::ResetOverLevel() {
  _usedRuby = 0;
  ApplyOverLevel(0);
}

void UserEquipModel::ApplyOverLevel(int32_t overLevel) {
  TellMove("gear over levels", overLevel - _overLevel);
  _overLevel = overLevel;
  _dataEquip->UpdateLevel(_level, _overLevel);
  _subjectOverLevelUp.Send();
}

int64_t UserEquipModel::GetUsedRuby() {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::RubyUpgradeResetUsedPoint) != 1) return _dataEquip->GetUsedRuby();
  FillUsedRuby();
  return _usedRuby;
}

bool UserEquipModel::FillUsedRuby() {
  if (_usedRuby != 0 || _overLevel < 1) return false;
  _usedRuby = _dataEquip->GetUsedRuby();
  return true;
}

void UserEquipModel::ResetForAscend() {
  float rate = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendResetRate);
  const int32_t before = std::exchange(_level, std::max(1, RoundEven(float(_level) * rate)));
  TellMove("gear levels", _level - before);
}

void UserEquipModel::OverGradeUp(Ref<UserEquipSkill> skill) {
  _overSkills = List<Ref<UserEquipSkill>>{std::move(skill)};
  ApplyOverGrade(1);
}

void UserEquipModel::MythicGradeUp(Ref<UserEquipSkill> skill) {
  _overSkills.Add(std::move(skill));
  while (_overSkills.Count() > MythicOverSkillCount) _overSkills.RemoveAt(0);
  ApplyOverGrade(2);
}

void UserEquipModel::AbyssGradeUp(Ref<UserEquipSkill> skill) {
  _abyssSkills = List<Ref<UserEquipSkill>>{std::move(skill)};
  ApplyOverGrade(3);
}

void UserEquipModel::ApplyOverGrade(int32_t overGrade) {
  TellMove("gear grades", overGrade - _overGrade);
  _overGrade = overGrade;
  ApplySkills();
  _dataEquip->UpdateOverGrade(overGrade);
  _subjectOverGrade.Send();
}

void UserEquipModel::RerollOverSkill(const List<Ref<UserEquipSkill>>& skills) {
  _overSkills = skills.Copy();
  ApplySkills();
  _subjectOverGrade.Send();
}

void UserEquipModel::RerollSubSkill(const List<Ref<UserEquipSkill>>& skills) {
  _subSkills = skills.Copy();
  ApplySkills();
  _subjectOverGrade.Send();
}

void UserEquipModel::SetChangeSkill(int32_t position, const Ref<UserEquipSkill>& skill) {
  auto change = New<UserEquipChangeSkill>();
  change->Index = position;
  change->SkillId = skill->SkillId;
  change->SkillValue = skill->SkillValue;
  _changeSkills.RemoveIf([&](auto& each) { return each->Index == position; });
  _changeSkills.Add(change);
  ApplySkills();
}

void UserEquipModel::ClearChangeSKill() {
  _changeSkills.Clear();
  ApplySkills();
}

void UserEquipModel::ApplySkills() {
  _dataEquip->SetUserSkill(_mainSkills, _subSkills, _overSkills, _changeSkills, _abyssSkills);
}
