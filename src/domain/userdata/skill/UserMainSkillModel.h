#pragma once
#include "engine/core/List.h"

class DataMainSkill;
class DataRewardItem;
class DataUnionLevelTable;
struct MainSkillMaster;
struct UserMainSkillEntity;

/// A working copy of one main skill. Cards awaken it: the first awakening learns it, each further one raises its cap.
/// Levels are paid for by the caller.
class UserMainSkillModel : public Object {
public:
  /// The skill must have a row.
  explicit UserMainSkillModel(const Ref<UserMainSkillEntity>& entity);

  int32_t Id() const;
  const Ref<DataMainSkill>& Data() const { return _data; }
  Ref<MainSkillMaster> Master() const;

  /// 0 while the skill isn't learned.
  int32_t Level() const;
  int32_t MaxLevel() const;
  bool IsMaxLevel() const { return Level() >= MaxLevel(); }
  /// Does nothing at the cap.
  void LevelUp();
  void ResetLevel();
  /// What the levels above 1 have cost.
  List<Ref<DataRewardItem>> GetUsedItem() const;
  void AddLevelByHeroSkill(int32_t level);

  int32_t CardCount() const;
  /// For the next awakening.
  int32_t NeedCount() const;
  /// Those held and those spent.
  int32_t TotalCardCount() const;
  void Add(int32_t count);
  void Remove(int32_t count) { Add(-count); }

  int32_t AwakenLevel() const;
  bool IsMaxAwakenLevel() const;
  bool CanAwakening() const { return !IsMaxAwakenLevel() && CardCount() >= NeedCount(); }
  /// Does nothing unless `CanAwakening`.
  void Awakening();

  Ref<UserMainSkillEntity> ToEntity() const;

private:
  Ref<UserMainSkillEntity> _saved;
  Ref<DataMainSkill> _data;
  Ref<DataUnionLevelTable> _tableAwakening;
};
