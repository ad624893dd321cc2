/*
 * Edits a private copy of a saved piece and keeps the domain object built from it in step. A
 * change normally goes into the record first and then into that object, and a subject is sent
 * last, so that listeners read the finished state. Changes of level and grade are also told as
 * moves of goods. Nothing is stored from here: `ToEntity` collects the abilities' state and hands
 * out another copy, which a use case has to put into the repository.
 */
#include "domain/userdata/equip/UserEquipModel.h"

#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/save/OwnCopy.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/data/DataError.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr int32_t FirstGradeBeyondFusion = 5;
constexpr int32_t MythicOverSkillCount = 2;
}  // namespace

// `_saved` is declared before `_dataEquip`, so it is filled first, and `Level()`, `Uid()` and the
// other getters used here can already read it. The entity must not be null; `TryCreate` checks
// that beforehand.
UserEquipModel::UserEquipModel(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel)
    : _saved(OwnCopy(entity)),
      _dataEquip(DataEquip::Create(entity->EquipId, Level(), Uid(), addMaxLevel, OverLevel(), OverGrade())) {
  if (!_dataEquip) throw DataError(Format("there is no equipment {0}", entity->EquipId));
  DropHoles(_saved->MainSkills, _saved->Skills, _saved->OverSkills, _saved->AbyssSkills, _saved->ChangeSkills);
  ApplySkills();
  _isNeedUpdate = FillUsedRuby();
}

Ref<UserEquipModel> UserEquipModel::TryCreate(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel) {
  return entity && DataEquip::Exists(entity->EquipId) ? New<UserEquipModel>(entity, addMaxLevel) : nullptr;
}

Ref<UserEquipEntity> UserEquipModel::ToEntity() {
  TakeOverSkillsFromAbilities();
  return OwnCopy(_saved);
}

// Windows lock over skills on the abilities. A saved one whose row has gone has no ability, and stays as it is.
void UserEquipModel::TakeOverSkillsFromAbilities() {
  // `SkillIndex` is used as the position in the saved list, so an ability overwrites the entry
  // there. `ToEntity` calls this before it copies, or locks set on the abilities would be missing
  // from the result.
  for (auto& ability : _dataEquip->OverSkills()) {
    _saved->OverSkills[ability->SkillIndex()] = ability->ToUserEquipSkill();
  }
}

uint32_t UserEquipModel::Uid() const { return _saved->Uid; }

int32_t UserEquipModel::Level() const { return _saved->Level; }

int32_t UserEquipModel::OverLevel() const { return _saved->OverLevel; }

int32_t UserEquipModel::OverGrade() const { return _saved->OverGrade; }

int64_t UserEquipModel::UsedRuby() const { return _saved->UsedR; }

int32_t UserEquipModel::SubSkillCount() const { return _saved->Skills.Count(); }

bool UserEquipModel::IsLock() const { return _saved->IsLock == 1; }

void UserEquipModel::SetLock(bool isLock) { _saved->IsLock = isLock ? 1 : 0; }

int32_t UserEquipModel::EquipId() const { return _dataEquip->Master()->id; }

int32_t UserEquipModel::MaxLevel() const { return _dataEquip->MaxLevel(); }

// An unlocked piece of grade 4 qualifies, one of grade 5 does not.
bool UserEquipModel::IsFusionable() const { return _dataEquip->Grade() < FirstGradeBeyondFusion && !IsLock(); }

void UserEquipModel::LevelUp() {
  if (IsMaxLevel()) return;
  TellMove("gear levels", 1);
  _dataEquip->UpdateLevel(++_saved->Level, _saved->OverLevel);
  _subjectLevelUp.Send();
}

void UserEquipModel::OverLevelUp(int32_t price) {
  if (_dataEquip->OverLevel() >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipRubyUpgradeLevel)) return;
  // Comes after the cap check, so a refused step adds no price to the sum.
  _saved->UsedR += price;
  ApplyOverLevel(_saved->OverLevel + 1);
}

// `UsedR` is left alone, so rubies spent on a lost level still count. At over level 0 the level
// stays 0, but the event is sent all the same.
void UserEquipModel::FailOverLevel() { ApplyOverLevel(std::max(_saved->OverLevel - 1, 0)); }

void UserEquipModel::ResetOverLevel() {
  _saved->UsedR = 0;
  ApplyOverLevel(0);
}

void UserEquipModel::ApplyOverLevel(int32_t overLevel) {
  // Told before the field is overwritten, because the move is the difference from the old level: a
  // reset from 3 tells -3.
  TellMove("gear over levels", overLevel - _saved->OverLevel);
  _saved->OverLevel = overLevel;
  _dataEquip->UpdateLevel(_saved->Level, _saved->OverLevel);
  _subjectOverLevelUp.Send();
}

int64_t UserEquipModel::GetUsedRuby() {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::RubyUpgradeResetUsedPoint) != 1) return _dataEquip->GetUsedRuby();
  FillUsedRuby();
  return _saved->UsedR;
}

// A sum of 0 on a piece with over levels counts as not recorded, and is then worked out from the
// domain object, which must exist by now. True makes the constructor flag the record for storing;
// a second call finds the sum filled and returns false.
bool UserEquipModel::FillUsedRuby() {
  if (_saved->UsedR != 0 || _saved->OverLevel < 1) return false;
  _saved->UsedR = _dataEquip->GetUsedRuby();
  return true;
}

void UserEquipModel::ResetForAscend() {
  float rate = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendResetRate);
  // `std::exchange` returns the old level, so the move comes out negative. With a rate of 0.25,
  // level 40 becomes 10 and -30 is told; level 1 would round to 0 and is held at 1.
  const int32_t before = std::exchange(_saved->Level, std::max(1, RoundEven(float(_saved->Level) * rate)));
  TellMove("gear levels", _saved->Level - before);
}

void UserEquipModel::OverGradeUp(Ref<UserEquipSkill> skill) {
  _saved->OverSkills = List<Ref<UserEquipSkill>>{std::move(skill)};
  ApplyOverGrade(1);
}

void UserEquipModel::MythicGradeUp(Ref<UserEquipSkill> skill) {
  // The new skill goes to the end and the oldest leave from the front: A, B and a new C become B,
  // C.
  _saved->OverSkills.Add(std::move(skill));
  while (_saved->OverSkills.Count() > MythicOverSkillCount) _saved->OverSkills.RemoveAt(0);
  ApplyOverGrade(2);
}

void UserEquipModel::AbyssGradeUp(Ref<UserEquipSkill> skill) {
  _saved->AbyssSkills = List<Ref<UserEquipSkill>>{std::move(skill)};
  ApplyOverGrade(3);
}

void UserEquipModel::ApplyOverGrade(int32_t overGrade) {
  TellMove("gear grades", overGrade - _saved->OverGrade);
  _saved->OverGrade = overGrade;
  // The callers have already changed the skill lists, so the skills go over first, then the grade,
  // and listeners come last.
  ApplySkills();
  _dataEquip->UpdateOverGrade(overGrade);
  _subjectOverGrade.Send();
}

void UserEquipModel::RerollOverSkill(const List<Ref<UserEquipSkill>>& skills) {
  _saved->OverSkills = skills.Copy();
  ApplySkills();
  _subjectOverGrade.Send();
}

void UserEquipModel::RerollSubSkill(const List<Ref<UserEquipSkill>>& skills) {
  _saved->Skills = skills.Copy();
  ApplySkills();
  _subjectOverGrade.Send();
}

void UserEquipModel::SetChangeSkill(int32_t position, const Ref<UserEquipSkill>& skill) {
  auto change = New<UserEquipChangeSkill>();
  change->Index = position;
  change->SkillId = skill->SkillId;
  change->SkillValue = skill->SkillValue;
  _saved->ChangeSkills.RemoveIf([&](auto& each) { return each->Index == position; });
  _saved->ChangeSkills.Add(change);
  ApplySkills();
}

void UserEquipModel::ClearChangeSKill() {
  _saved->ChangeSkills.Clear();
  ApplySkills();
}

void UserEquipModel::ApplySkills() {
  _dataEquip->SetUserSkill(_saved->MainSkills, _saved->Skills, _saved->OverSkills, _saved->ChangeSkills,
                           _saved->AbyssSkills);
}
