/*
 * Tracks the points and claimed steps of one event pass directly on its stored record. A change
 * therefore takes effect in the record at once, but the store isn't marked as changed and nobody
 * is notified until the use case sets the record.
 */
#include "domain/userdata/mission/UserEventPassModel.h"

#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "master/mission/EventPassRewardMaster.h"

UserEventPassModel::UserEventPassModel(const Ref<UserEventPassEntity>& entity)
    : _saved(entity), _data(New<DataEventPass>(entity->Key)) {
  // Contains and Add are called on these lists later, so a null list becomes an empty one, in the
  // record itself.
  for (auto ids : {&_saved->RewardFreeIds, &_saved->RewardPassIds, &_saved->RewardPassIds2}) {
    if (!*ids) *ids = {};
  }
}

void UserEventPassModel::Add(int32_t count) {
  _lastGetPoint = count;
  _saved->Point += count;
}

List<Ref<DataRewardItem>> UserEventPassModel::NextPrizes() const {
  // Looks at the free track only and ignores points, so the step found may not be reached yet.
  const auto next = _data->RewardMasters().Find([this](auto& step) { return !IsRewarded(step->Index, 0); });
  return next ? New<DataRewardGroup>(next->Reward)->RewardsForDisplay() : List<Ref<DataRewardItem>>();
}

List<Ref<EventPassRewardMaster>> UserEventPassModel::WaitingRewards() const {
  const bool isOpen[] = {true, IsHavePassItem(1), IsHavePassItem(2)};
  List<Ref<EventPassRewardMaster>> waiting;
  for (auto& step : _data->RewardMasters()) {
    if (Point() < step->NeedPoint) continue;
    for (int32_t track : {0, 1, 2}) {
      // A step is added once per open track: with only the first pass item held and nothing
      // claimed, a reached step appears twice.
      if (isOpen[track] && !IsRewarded(step->Index, track)) waiting.Add(step);
    }
  }
  return waiting;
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

const List<int32_t>& UserEventPassModel::Claimed(int32_t track) const {
  return track == 2 ? _saved->RewardPassIds2 : track == 1 ? _saved->RewardPassIds : _saved->RewardFreeIds;
}
