#pragma once
#include "domain/userdata/mission/UserEventPassEntity.h"

class DataEventPass;
class DataRewardItem;
struct EventPassRewardMaster;

/// The player's points and claimed steps in one event pass. All models of a pass work on its one stored record, so that
/// whoever has kept one from an earlier battle undoes nothing. Tracks 1 and 2 are the paid ones; every other number
/// means the free track.
class UserEventPassModel : public Object {
public:
  explicit UserEventPassModel(const Ref<UserEventPassEntity>& entity);

  int32_t Key() const { return _saved->Key; }
  const Ref<DataEventPass>& Data() const { return _data; }

  int64_t Point() const { return _saved->Point; }
  /// The amount of the last `Add`, or the value of the last `Set`.
  int64_t LastGetPoint() const { return _lastGetPoint; }
  void Add(int32_t count);
  void Remove(int32_t count) { _saved->Point -= count; }
  void Set(int32_t point) { _saved->Point = _lastGetPoint = point; }

  const List<int32_t>& RewardFreeIds() const { return _saved->RewardFreeIds; }
  const List<int32_t>& RewardPassIds() const { return _saved->RewardPassIds; }
  const List<int32_t>& RewardPassIds2() const { return _saved->RewardPassIds2; }
  bool IsRewarded(int32_t index, int32_t track) const { return Claimed(track).Contains(index); }
  /// What the first step brings that the player hasn't claimed; nothing behind the last.
  List<Ref<DataRewardItem>> NextPrizes() const;
  /// The step of each reward that the player has reached on an open track, but not claimed.
  List<Ref<EventPassRewardMaster>> WaitingRewards() const;
  /// Marks a step as claimed; false where it was before.
  bool Reward(int32_t index, int32_t track);
  /// Whether the player holds the item of the first paid track (1), or of the second (any other number).
  bool IsHavePassItem(int32_t track) const;

  /// The record itself.
  const Ref<UserEventPassEntity>& ToEntity() const { return _saved; }

private:
  const List<int32_t>& Claimed(int32_t track) const;

  Ref<UserEventPassEntity> _saved;
  int64_t _lastGetPoint = 0;
  Ref<DataEventPass> _data;
};
