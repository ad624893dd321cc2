#pragma once
#include "framework/master/MasterBase.h"

/// Monthly passes.
struct MonthlyFeeMaster : MasterBase<int32_t, MonthlyFeeMaster> {
  int32_t Key = 0;           ///< Pass id; its name is the text key "MonthlyFeeName_" followed by the id
  int32_t Day = 0;           ///< Length of the pass in days from its purchase
  int32_t RewardDirect = 0;  ///< Reward group granted at purchase
  int32_t RewardDaily = 0;   ///< Reward group granted each day of the pass
  int32_t AccountSkill = 0;  ///< Account-skill group active while the pass lasts; below 1: none
  int32_t IsShow = 0;        ///< 0: the pass is not listed in the monthly-pass window
  int32_t ShopId = 0;        ///< `ShopMaster` item through which the pass is bought
  FIELDS(Key, Day, RewardDirect, RewardDaily, AccountSkill, IsShow, ShopId)
};
