#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the raids that several players fight together.
struct RaidMaster : MasterBase<int32_t, RaidMaster> {
  int32_t Key = 0;
  int32_t TargetId = 0;        ///< `WorldMaster` key.
  int32_t Timeout = 0;         ///< Seconds until the raid closes.
  int64_t BossHp = 0;          ///< For all players together.
  int32_t BossAttackRate = 0;  ///< Thousandths.
  int32_t MaxUser = 0;
  int32_t BossUnlockCount = 0;  ///< Cleared rooms that open the way to the boss.
  int32_t RoomCount = 0;        ///< Besides the boss's.
  int32_t BossLevelMin = 0, BossLevelMax = 0;
  int32_t LevelMin = 0, LevelMax = 0;  ///< Of the enemies in the rooms.
  int32_t RubyMin = 0, RubyMax = 0, RaidClearReward = 0, RoomClearReward = 0;
  int32_t ReinforceMax = 0;              ///< Reinforced rooms at most.
  int32_t ReinforceProb = 0;             ///< Thousandths, for each room.
  std::string Reinforce, ReinforceBoss;  ///< `EnemyReinforceMaster::Key` of the rooms and of the boss; empty for none.
  int32_t ZakoAttack = 0;
  int64_t ZakoHp = 0, RecommandedPowerLevel = 0;
  int32_t ClearDrop = 0, ClearDropOwner = 0;  ///< `DropMaster::GroupKey`; the room's owner gets the second.
  FIELDS(Key, TargetId, Timeout, BossHp, BossAttackRate, MaxUser, BossUnlockCount, RoomCount, BossLevelMin,
         BossLevelMax, LevelMin, LevelMax, RubyMin, RubyMax, RaidClearReward, RoomClearReward, ReinforceMax,
         ReinforceProb, Reinforce, ReinforceBoss, ZakoAttack, ZakoHp, RecommandedPowerLevel, ClearDrop, ClearDropOwner)
};
