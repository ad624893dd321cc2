#include "domain/userdata/mission/UserEventPassModel.h"

#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserEventPassEntity.h"
#include "master/mission/EventPassRewardMaster.h"

UserEventPassModel::UserEventPassModel(const Ref<UserEventPassEntity>& entity)
    : _key(entity->Key),
      _point(entity->Point),
      _data(New<DataEventPass>(_key)),
      _rewardFreeIds(entity->RewardFreeIds.Copy()),
      _rewardPassIds(entity->RewardPassIds.Copy()),
      _rewardPassIds2(entity->RewardPassIds2.Copy()) {}

void UserEventPassModel::Add(int32_t count) {
  _lastGetPoint = count;
  _point += count;
}

List<Ref<DataRewardItem>> UserEventPassModel::NextPrizes() const {
  const auto next = _data->RewardMasters().Find([this](auto& step) { return !IsRewarded(step->Index, 0); });
  return next ? New<DataRewardGroup>(next->Reward)->RewardsForDisplay() : List<Ref<DataRewardItem>>();
}

bool UserEventPassModel::Reward(int32_t index, int32_t track) {
  if (IsRewarded(index, track)) return false;
  Claimed(track).Add(index);
  return true;
}

bool UserEventPassModel::IsHavePassItem(int32_t track) const {
  int32_t itemId = track == 1 ? _data->PassItemId() : _data->PassItemId2();
  return itemId > 0 && New<UserItemUseCase>()->GetModel(itemId)->Count() > 0;
}

Ref<UserEventPassEntity> UserEventPassModel::ToEntity() const {
  auto entity = New<UserEventPassEntity>();
  entity->Point = _point;
  entity->Key = _key;
  entity->RewardFreeIds = _rewardFreeIds.Copy();
  entity->RewardPassIds = _rewardPassIds.Copy();
  entity->RewardPassIds2 = _rewardPassIds2.Copy();
  return entity;
}

const List<int32_t>& UserEventPassModel::Claimed(int32_t track) const {
  return track == 2 ? _rewardPassIds2 : track == 1 ? _rewardPassIds : _rewardFreeIds;
}
