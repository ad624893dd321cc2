#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the dungeons. Rewards grow from Min to Max with the progress from `RewardCheckMin` to
/// `RewardCheckMax`.
struct DungeonBattleMaster : MasterBase<int32_t, DungeonBattleMaster> {
  int32_t Key = 0;
  int32_t GroupKey = 0;  ///< The dungeon.
  int32_t Index = 0;     ///< Its level, and the stage in its world.
  int32_t WorldKey = 0;  ///< `WorldMaster::World`.
  std::string Icon;
  int32_t LevelMin = 0, LevelMax = 0;  ///< Of the enemies.
  int32_t EntryItem = 0;               ///< The ticket.
  int32_t RewardDisplay = 0;           ///< `RewardMaster::GroupKey` to show; 0 shows the items below.
  int32_t RewardItemId = 0, RewardMin = 0, RewardMax = 0, RewardItemId2 = 0, RewardMin2 = 0;
  int32_t RewardMax2 = 0;
  /// 0: a clear pays the most, a defeat by the damage to the boss. Else both pay by kills.
  int32_t CheckRewardType = 0;
  int32_t RewardCheckMin = 0, RewardCheckMax = 0;  ///< Kills, or thousandths of the boss's hit points.
  int32_t ClearDropKey = 0;                        ///< `DropMaster::GroupKey`, on top.
  int32_t FailDropKey = 0;
  FIELDS(Key, GroupKey, Index, WorldKey, Icon, LevelMin, LevelMax, EntryItem, RewardDisplay, RewardItemId, RewardMin,
         RewardMax, RewardItemId2, RewardMin2, RewardMax2, CheckRewardType, RewardCheckMin, RewardCheckMax,
         ClearDropKey, FailDropKey)
};
