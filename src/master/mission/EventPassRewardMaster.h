#pragma once
#include "framework/master/MasterBase.h"

/// The steps of the event passes, by rising `Index`.
struct EventPassRewardMaster : MasterBase<int32_t, EventPassRewardMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;    ///< `EventPassMaster::Key` of the pass; a pass's steps are its rows in ascending `Index`
  int32_t Index = 0;       ///< Step number; the player's claimed steps are recorded by it, per track
  int64_t NeedPoint = 0;   ///< Pass points that reach the step
  int32_t Reward = 0;      ///< Reward group of the free track
  int32_t RewardGold = 0;  ///< Reward group of the first paid track
  /// Name of an E_EventPassRewardGoldType (`Free`, `Ads`, `Pass`, `Pass2`) of the first paid reward; unparsable means
  /// `Pass`
  std::string RewardGoldType;
  int32_t RewardGold2 = 0;      ///< Reward group of the second paid track; below 1: none
  std::string RewardGoldType2;  ///< The same for the second paid reward
  FIELDS(id, GroupKey, Index, NeedPoint, Reward, RewardGold, RewardGoldType, RewardGold2, RewardGoldType2)
};
