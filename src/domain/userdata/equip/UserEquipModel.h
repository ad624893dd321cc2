#pragma once
#include "domain/userdata/equip/UserEquipEntity.h"
#include "engine/core/Subject.h"

class DataEquip;

/// A working copy of a piece of equipment or a rune: its changes count once a use case's `Update` has stored it.
class UserEquipModel : public Object {
public:
  /// `addMaxLevel` raises the level cap. Throws `DataError` where the tables no longer have the piece.
  UserEquipModel(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel);
  /// Null for such a piece instead, and for no record.
  static Ref<UserEquipModel> TryCreate(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel);
  Ref<UserEquipEntity> ToEntity();

  uint32_t Uid() const { return _uid; }
  const Ref<::DataEquip>& DataEquip() const { return _dataEquip; }
  int32_t EquipId() const;
  /// A hero wears one rune of each.
  int32_t GroupIdForRune() const { return EquipId() - EquipId() % 100; }
  int32_t Level() const { return _level; }
  int32_t MaxLevel() const;
  bool IsMaxLevel() const { return _level >= MaxLevel(); }
  int32_t OverLevel() const { return _overLevel; }
  int32_t TotalLevel() const { return _level + _overLevel; }
  int32_t OverGrade() const { return _overGrade; }
  int64_t UsedRuby() const { return _usedRuby; }
  int32_t SubSkillCount() const { return _subSkills.Count(); }
  bool IsFusionable() const;
  bool IsLock() const { return _isLock; }
  void SetLock(bool isLock) { _isLock = isLock; }
  /// The record lacked the rubies spent, and should be stored with them.
  bool IsNeedUpdate() const { return _isNeedUpdate; }
  void SetIsNeedUpdate(bool isNeeded) { _isNeedUpdate = isNeeded; }

  Observable<>& OnLevelUp() { return _subjectLevelUp; }
  /// Also when the over level falls.
  Observable<>& OnOverLevelUp() { return _subjectOverLevelUp; }
  /// Also when abilities are rolled anew.
  Observable<>& OnOverGradeUp() { return _subjectOverGrade; }

  // At their caps these two do nothing.
  void LevelUp();
  void OverLevelUp(int32_t price);
  void FailOverLevel();
  void ResetOverLevel();
  /// What selling or using it up pays back.
  int64_t GetUsedRuby();
  /// Lowers the level for the record alone: the stats stay, and no event is sent.
  void ResetForAscend();

  void OverGradeUp(Ref<UserEquipSkill> skill);
  /// The two newest over skills stay.
  void MythicGradeUp(Ref<UserEquipSkill> skill);
  void AbyssGradeUp(Ref<UserEquipSkill> skill);
  void RerollOverSkill(const List<Ref<UserEquipSkill>>& skills);
  void RerollSubSkill(const List<Ref<UserEquipSkill>>& skills);
  void SetChangeSkill(int32_t position, const Ref<UserEquipSkill>& skill);
  void ClearChangeSKill();

private:
  void ApplySkills();
  void ApplyOverLevel(int32_t overLevel);
  void ApplyOverGrade(int32_t overGrade);
  bool FillUsedRuby();
  void TakeOverSkillsFromAbilities();

  uint32_t _uid;
  int32_t _level, _overLevel, _overGrade;
  int64_t _usedRuby;
  bool _isLock, _isNeedUpdate = false;
  Ref<::DataEquip> _dataEquip;
  List<Ref<UserEquipSkill>> _mainSkills, _subSkills, _overSkills, _abyssSkills;
  List<Ref<UserEquipChangeSkill>> _changeSkills;
  Subject<> _subjectLevelUp, _subjectOverLevelUp, _subjectOverGrade;
};
