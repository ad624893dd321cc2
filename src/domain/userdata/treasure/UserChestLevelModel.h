#pragma once
#include "engine/core/Subject.h"

class DataChestLevel;
class DataRewardGroup;
struct UserChestLevelEntity;

/// How far one kind of chest has grown. The reward of a level can be claimed once the chest has left that level.
class UserChestLevelModel : public Object {
public:
  explicit UserChestLevelModel(const Ref<UserChestLevelEntity>& entity);

  int32_t Key() const { return _key; }
  int64_t Exp() const { return _exp; }
  /// The level whose reward is claimed next.
  int32_t RewardLevel() const { return _rewardLevel; }
  /// By the experience that the model was made with: `AddExp` shows only in a new one.
  const Ref<DataChestLevel>& Data() const { return _data; }
  /// Null where all rewards had been claimed when the model was made.
  const Ref<DataRewardGroup>& RewardGroup() const { return _rewardGroup; }
  bool CanReward() const;
  Observable<>& OnUpdate() { return _subjectUpdate; }

  void AddExp(int64_t exp);
  /// Moves on to the next reward; gives nothing.
  bool Reward();
  Ref<UserChestLevelEntity> ToEntity() const;

private:
  void FindRewardGroup();

  int32_t _key;
  int64_t _exp;
  int32_t _rewardLevel;
  Ref<DataChestLevel> _data;
  Subject<> _subjectUpdate;
  Ref<DataRewardGroup> _rewardGroup;
};
