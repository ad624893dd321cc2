#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the dungeon whose boss can't die. Beyond the last row its values stay.
struct NoDieBossBattleMaster : MasterBase<int32_t, NoDieBossBattleMaster> {
  /// The level: the row whose `Key` equals the `WorldMaster::Index` of the world; when no row matches, the last row.
  /// The next level is `Key` + 1
  int32_t Key = 0;
  int64_t ClearScore = 0;      ///< Score that clears the level and opens the next; 0 or less: no clear
  int64_t BossHp = 0;          ///< The boss's hit points
  int32_t BossAttackRate = 0;  ///< The boss's attack factor in thousandths
  int32_t ZakoAttack = 0;
  int64_t ZakoHp = 0;
  /// Play time in seconds that the player must reach for the clear drop and, outside reward mode 1 (below), for the
  /// reward count
  int32_t RewardTime = 0;
  /// Reward count. With `NoDieBossRewardMode` at 1: scaled between these by the result score from 0 to `ClearScore`
  /// (a `ClearScore` of 0 or less takes the table's largest `ClearScore` times `NoDieBossRewardScoreMax`, default
  /// 10). Otherwise a random count from `RewardCountMin` up to but not including `RewardCountMax`, once `RewardTime`
  /// is reached
  int32_t RewardCountMin = 0, RewardCountMax = 0;
  int32_t ClearDrop = 0;   ///< Drop group granted once `RewardTime` is reached
  float ScoreFactor = 0;   ///< Level bonus that the result score formula takes and the result panel shows
  int32_t HpBarCount = 0;  ///< Number of hit-point bars of the undying boss
  FIELDS(Key, ClearScore, BossHp, BossAttackRate, ZakoAttack, ZakoHp, RewardTime, RewardCountMin, RewardCountMax,
         ClearDrop, ScoreFactor, HpBarCount)
};
