#pragma once
#include "framework/master/MasterBase.h"

/// Monthly passes.
struct MonthlyFeeMaster : MasterBase<int32_t, MonthlyFeeMaster> {
  int32_t Key = 0, Day = 0;
  int32_t RewardDirect = 0, RewardDaily = 0;  ///< `RewardMaster::GroupKey`, at once and on each day.
  int32_t AccountSkill = 0;                   ///< `AccountSkillMaster::GroupId`; 0 for none.
  int32_t IsShow = 0, ShopId = 0;
  FIELDS(Key, Day, RewardDirect, RewardDaily, AccountSkill, IsShow, ShopId)
};
