#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"

class DataEquip;
struct UserEquipEntity;
struct UserEquipSkill;

/// A working copy of a piece of equipment or a rune: its changes count once a use case's `Update` has stored it.
class UserEquipModel : public Object {
public:
  /// `addMaxLevel` raises the level cap. Throws `DataError` where the tables no longer have the piece.
  UserEquipModel(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel);
  /// Null for such a piece instead, and for no record.
  static Ref<UserEquipModel> TryCreate(const Ref<UserEquipEntity>& entity, int32_t addMaxLevel);
  Ref<UserEquipEntity> ToEntity();

  uint32_t Uid() const;
  const Ref<::DataEquip>& DataEquip() const { return _dataEquip; }
  int32_t EquipId() const;
  /// A hero wears one rune of each.
  int32_t GroupIdForRune() const { return EquipId() - EquipId() % 100; }
  int32_t Level() const;
  int32_t MaxLevel() const;
  bool IsMaxLevel() const { return Level() >= MaxLevel(); }
  int32_t OverLevel() const;
  int32_t TotalLevel() const { return Level() + OverLevel(); }
  int32_t OverGrade() const;
  int64_t UsedRuby() const;
  int32_t SubSkillCount() const;
  bool IsFusionable() const;
  bool IsLock() const;
  void SetLock(bool isLock);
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

  Ref<UserEquipEntity> _saved;
  bool _isNeedUpdate = false;
  Ref<::DataEquip> _dataEquip;
  Subject<> _subjectLevelUp, _subjectOverLevelUp, _subjectOverGrade;
};
