#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the dungeons. Rewards grow from Min to Max with the progress from `RewardCheckMin` to
/// `RewardCheckMax`.
struct DungeonBattleMaster : MasterBase<int32_t, DungeonBattleMaster> {
  int32_t Key = 0;
  /// The dungeon: the rows of one `GroupKey` are its levels; the dungeon selection lists one button per `GroupKey`
  int32_t GroupKey = 0;
  int32_t Index = 0;     ///< Level of the dungeon, in ascending order; also the stage index of the dungeon's world
  int32_t WorldKey = 0;  ///< `WorldMaster::World` of the dungeon's world rows
  std::string Icon;      ///< Icon sprite name of the dungeon
  int32_t LevelMin = 0, LevelMax = 0;  ///< Enemy level range of the level's stage
  int32_t EntryItem = 0;  ///< `ItemMaster` id of the entry ticket; the player's count of that item is shown and spent
  /// Reward group shown as the level's rewards; below 1: the items `RewardItemId` and (when above 0) `RewardItemId2`
  /// are shown instead
  int32_t RewardDisplay = 0;
  int32_t RewardItemId = 0;                ///< Item id of the main reward
  int32_t RewardMin = 0, RewardMax = 0;    ///< Range of the main reward's count
  int32_t RewardItemId2 = 0;               ///< Item id of the second reward; 0 or less for none
  int32_t RewardMin2 = 0, RewardMax2 = 0;  ///< Range of the second reward's count
  /// Not 0: rewards scale with the number of kills; 0: a clear pays the maximum and a defeat scales with the share of
  /// the boss's hit points taken
  int32_t CheckRewardType = 0;
  /// The progress range: kills, or, when `CheckRewardType` is 0, thousandths of the boss's hit points
  int32_t RewardCheckMin = 0, RewardCheckMax = 0;
  int32_t ClearDropKey = 0;  ///< Drop group added to a clear
  int32_t FailDropKey = 0;   ///< Drop group added to a defeat
  FIELDS(Key, GroupKey, Index, WorldKey, Icon, LevelMin, LevelMax, EntryItem, RewardDisplay, RewardItemId, RewardMin,
         RewardMax, RewardItemId2, RewardMin2, RewardMax2, CheckRewardType, RewardCheckMin, RewardCheckMax,
         ClearDropKey, FailDropKey)
};
