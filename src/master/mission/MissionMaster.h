#pragma once
#include "framework/master/MasterBase.h"

/// The missions of all categories.
struct MissionMaster : MasterBase<int32_t, MissionMaster> {
  int32_t MissionId = 0;
  std::string Category;  ///< `E_MissionCategory`.
  int32_t Group = 0;     ///< Missions of a group follow each other by `index`.
  int32_t index = 0;
  std::string MissionType;        ///< `E_Mission`.
  int32_t TargetValue = 0;        ///< The count to reach.
  int32_t Reward = 0;             ///< `RewardMaster::GroupKey`.
  int32_t Param = 0, Param2 = 0;  ///< By the kind of the mission.
  int32_t Param3 = 0;             ///< The same; of other quests 1: a hand points at the card until it is done.
  int32_t Order = 0;
  /// Unix milliseconds; both 0 for no limit. One with a start has an end, too. Of `CreateTime` nobody gets it later.
  int64_t Start = 0, End = 0;
  /// Of `CreateTime` the seconds that each player has. Else the mission can't be completed before this moment, in Unix
  /// milliseconds; 0 for no such limit.
  int64_t CheckTime = 0;
  FIELDS(MissionId, Category, Group, index, MissionType, TargetValue, Reward, Param, Param2, Param3, Order, Start, End,
         CheckTime)
};
