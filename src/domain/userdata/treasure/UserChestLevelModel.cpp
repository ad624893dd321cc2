/*
 * Tracks a chest's total experience and the next reward to claim, and signals changes to both. The
 * level is worked out once, at construction, so claims are measured against a fixed level.
 */
#include "domain/userdata/treasure/UserChestLevelModel.h"

#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/treasure/UserChestLevelEntity.h"
#include "master/item/ChestLevelMaster.h"

UserChestLevelModel::UserChestLevelModel(const Ref<UserChestLevelEntity>& entity)
    : _key(entity->Key),
      _exp(entity->Exp),
      _rewardLevel(std::max(entity->RewardLevel, 1)),
      _data(New<DataChestLevel>(_key, _exp)) {
  FindRewardGroup();
}

void UserChestLevelModel::FindRewardGroup() {
  // At the top level no further reward is sought, and a group found earlier stays in place.
  if (_rewardLevel >= _data->MaxLevel()) return;
  auto row = ChestLevelMaster::By<&ChestLevelMaster::GroupKey>(_key).Find(
      [this](auto& row) { return row->Level == _rewardLevel; });
  _rewardGroup = New<DataRewardGroup>(row ? row->RewardId : 0);
}

// At level 3 the rewards of levels 1 and 2 can be claimed: 2 < 3 holds, 3 < 3 doesn't.
bool UserChestLevelModel::CanReward() const { return _rewardLevel < _data->Level(); }

void UserChestLevelModel::AddExp(int64_t exp) {
  _exp += exp;
  _subjectUpdate.Send();
}

bool UserChestLevelModel::Reward() {
  if (!CanReward()) return false;
  ++_rewardLevel;
  FindRewardGroup();
  _subjectUpdate.Send();
  return true;
}

Ref<UserChestLevelEntity> UserChestLevelModel::ToEntity() const {
  auto entity = New<UserChestLevelEntity>();
  entity->Key = _key;
  entity->Exp = _exp;
  entity->RewardLevel = _rewardLevel;
  return entity;
}
