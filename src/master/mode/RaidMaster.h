#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the raids that several players fight together.
struct RaidMaster : MasterBase<int32_t, RaidMaster> {
  int32_t Key = 0;  ///< Raid level; a raid room record stores it and names the row by it
  /// `WorldMaster::Key` of the raid's world; the battle rooms use that world's stage rows with `Index` above 0
  int32_t TargetId = 0;
  /// Seconds from the raid's start to its close. The room list drops a room `RaidRoomListRemainTime` (default 60)
  /// seconds before its close; for entering, a room counts as closed once its creation time plus half of
  /// `RaidAutoStartTimeSec` (default 60) plus `Timeout` seconds has passed
  int32_t Timeout = 0;
  int64_t BossHp = 0;  ///< The raid boss's hit points; the raid is clear when the boss room's total damage reaches them
  int32_t BossAttackRate = 0;                  ///< The boss's attack factor in thousandths
  int32_t MaxUser = 0;                         ///< Most players in a room; written into the room record at creation
  int32_t BossUnlockCount = 0;                 ///< Number of cleared rooms that unlocks the boss; capped at `RoomCount`
  int32_t RoomCount = 0;                       ///< Number of battle rooms besides the boss room
  int32_t BossLevelMin = 0, BossLevelMax = 0;  ///< Range of the boss's level
  int32_t LevelMin = 0, LevelMax = 0;          ///< Range of the battle rooms' enemy levels
  int32_t RubyMin = 0;
  int32_t RubyMax = 0;
  int32_t RaidClearReward = 0;
  int32_t RoomClearReward = 0;
  int32_t ReinforceMax = 0;  ///< Most reinforced battle rooms
  /// Chance in thousandths that a battle room is reinforced; a room whose stage has a kill target never is
  int32_t ReinforceProb = 0;
  std::string Reinforce;      ///< `EnemyReinforceMaster` group of the battle rooms
  std::string ReinforceBoss;  ///< `EnemyReinforceMaster` group of the boss; empty: the boss is not reinforced
  int32_t ZakoAttack = 0;
  int64_t ZakoHp = 0;
  int64_t RecommandedPowerLevel = 0;
  int32_t ClearDrop = 0;       ///< Drop group of the raid's clear
  int32_t ClearDropOwner = 0;  ///< Drop group of the clear for the room's owner
  FIELDS(Key, TargetId, Timeout, BossHp, BossAttackRate, MaxUser, BossUnlockCount, RoomCount, BossLevelMin,
         BossLevelMax, LevelMin, LevelMax, RubyMin, RubyMax, RaidClearReward, RoomClearReward, ReinforceMax,
         ReinforceProb, Reinforce, ReinforceBoss, ZakoAttack, ZakoHp, RecommandedPowerLevel, ClearDrop, ClearDropOwner)
};
