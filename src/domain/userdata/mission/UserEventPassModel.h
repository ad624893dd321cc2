#pragma once
#include "engine/core/List.h"

class DataEventPass;
class DataRewardItem;
struct UserEventPassEntity;

/// A working copy of the player's points and claimed steps in one event pass. Tracks 1 and 2 are the paid ones; every
/// other number means the free track.
class UserEventPassModel : public Object {
public:
  explicit UserEventPassModel(const Ref<UserEventPassEntity>& entity);

  int32_t Key() const { return _key; }
  const Ref<DataEventPass>& Data() const { return _data; }

  int64_t Point() const { return _point; }
  /// The amount of the last `Add`, or the value of the last `Set`.
  int64_t LastGetPoint() const { return _lastGetPoint; }
  void Add(int32_t count);
  void Remove(int32_t count) { _point -= count; }
  void Set(int32_t point) { _point = _lastGetPoint = point; }

  const List<int32_t>& RewardFreeIds() const { return _rewardFreeIds; }
  const List<int32_t>& RewardPassIds() const { return _rewardPassIds; }
  const List<int32_t>& RewardPassIds2() const { return _rewardPassIds2; }
  bool IsRewarded(int32_t index, int32_t track) const { return Claimed(track).Contains(index); }
  /// What the first step brings that the player hasn't claimed; nothing behind the last.
  List<Ref<DataRewardItem>> NextPrizes() const;
  /// Marks a step as claimed; false where it was before.
  bool Reward(int32_t index, int32_t track);
  /// Whether the player holds the item of the first paid track (1), or of the second (any other number).
  bool IsHavePassItem(int32_t track) const;

  Ref<UserEventPassEntity> ToEntity() const;

private:
  const List<int32_t>& Claimed(int32_t track) const;

  int32_t _key;
  int64_t _point, _lastGetPoint = 0;
  Ref<DataEventPass> _data;
  List<int32_t> _rewardFreeIds, _rewardPassIds, _rewardPassIds2;
};
