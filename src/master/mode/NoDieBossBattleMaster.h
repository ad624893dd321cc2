#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the dungeon whose boss can't die. Beyond the last row its values stay.
struct NoDieBossBattleMaster : MasterBase<int32_t, NoDieBossBattleMaster> {
  int32_t Key = 0;         ///< `WorldMaster::Index`.
  int64_t ClearScore = 0;  ///< Opens the next level; 0 for never.
  int64_t BossHp = 0;
  int32_t BossAttackRate = 0;  ///< Thousandths.
  int32_t ZakoAttack = 0;
  int64_t ZakoHp = 0;
  int32_t RewardTime = 0;  ///< Seconds to last for a reward.
  int32_t RewardCountMin = 0, RewardCountMax = 0;
  int32_t ClearDrop = 0;  ///< `DropMaster::GroupKey`.
  float ScoreFactor = 0;  ///< Bonus of the level on the score.
  int32_t HpBarCount = 0;
  FIELDS(Key, ClearScore, BossHp, BossAttackRate, ZakoAttack, ZakoHp, RewardTime, RewardCountMin, RewardCountMax,
         ClearDrop, ScoreFactor, HpBarCount)
};
