#pragma once
#include "engine/core/List.h"

class DataRewardItem;
class SeedRandom;
struct CustomItem;

/// All that one reward id or one gift brings. Its chests are closed.
class DataRewardGroup : public Object {
public:
  explicit DataRewardGroup(int32_t rewardId);
  /// Its chests are open, to show what they hold: the same for each generator of one seed.
  DataRewardGroup(int32_t rewardId, const Ref<SeedRandom>& seed);
  /// An entry without an id counts only where it is a currency.
  explicit DataRewardGroup(const List<Ref<CustomItem>>& customItems);

  /// What is granted: each chest and each piece is an entry of its own.
  const List<Ref<DataRewardItem>>& Rewards() const { return _rewards; }
  /// What is shown: equal things are one entry with their number.
  const List<Ref<DataRewardItem>>& RewardsForDisplay() const { return _rewardsForDisplay; }

private:
  void Add(const Ref<DataRewardItem>& reward);

  List<Ref<DataRewardItem>> _rewards, _rewardsForDisplay;
};
