#pragma once
#include "engine/core/List.h"

class DataRewardItem;
class SeedRandom;
struct CustomItem;

/// All that one reward id or one gift brings.
class DataRewardGroup : public Object {
public:
  /// With a seeded generator the boxes hold the same each time.
  explicit DataRewardGroup(int32_t rewardId, const Ref<SeedRandom>& seed = nullptr);
  /// An entry without an id counts only where it is a currency.
  explicit DataRewardGroup(const List<Ref<CustomItem>>& customItems);

  /// What is granted: each box is an entry of its own.
  const List<Ref<DataRewardItem>>& Rewards() const { return _rewards; }
  /// What is shown: the boxes come last, one entry for each kind with their number.
  const List<Ref<DataRewardItem>>& RewardsForDisplay() const { return _rewardsForDisplay; }
  void SetRewardsForDisplay(List<Ref<DataRewardItem>> rewards) { _rewardsForDisplay = std::move(rewards); }
  void InitDisplay();

private:
  List<Ref<DataRewardItem>> _rewards, _rewardsForDisplay;
};
