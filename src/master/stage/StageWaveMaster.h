#pragma once
#include "framework/master/MasterBase.h"

/// The waves of a stage: when they come, whom they bring and how many.
struct StageWaveMaster : MasterBase<int32_t, StageWaveMaster> {
  int32_t id = 0;
  std::string Key;  ///< Wave set, named by `StageBattleMaster::StageWaveKey`
  /// Window of play time in seconds: the wave is live from `Start`, until `End` unless the two are equal (then it
  /// stays live)
  int32_t Start = 0, End = 0;
  int32_t Group = 0;           ///< The waves of a set with the same `Group` form one wave group
  int32_t Prob = 0;            ///< Weight of the wave within its group
  std::string ConditionType;   ///< Name of an E_StageWaveConditionType: when the wave may spawn
  std::string Reinforce;       ///< `EnemyReinforceMaster` group applied to the wave's enemies; empty for none
  int32_t AddLevel = 0;        ///< Levels added to the wave's enemies
  int32_t ConditionValue = 0;  ///< Value that the condition tests
  int32_t StartDelay = 0;      ///< Delay in ms before the first spawn
  int32_t Cooltime = 0;        ///< Time in ms between spawns
  /// Most spawns; 0 for no limit. A wave of condition `NotClearGroup` or `NotStartGroup` with `Cooltime` and
  /// `LimitCount` both 0 spawns once
  int32_t LimitCount = 0;
  int32_t SpawnDelay = 0;  ///< Spacing of the wave's enemies; below 1 they come 120 ms apart
  /// Which enemy: 1 to 10 is the stage's enemy slot (an empty slot spawns nothing); 11 is one of the stage's special
  /// enemies; 99 or more, in a wave of condition `TimeOver`, is the death reaper, the enemy named by the
  /// configuration value "DathReaper_" followed by the world number, else by `DeathReaperEnemyId` (default
  /// "DeathReaper"), at level 1. 0 or less spawns nothing
  int32_t Monster1 = 0;
  int32_t Count1 = 0;  ///< How many of that enemy; 0 or less spawns nothing
  /// Which enemy: 1 to 10 is the stage's enemy slot (an empty slot spawns nothing); 11 is one of the stage's special
  /// enemies; 99 or more, in a wave of condition `TimeOver`, is the death reaper, the enemy named by the
  /// configuration value "DathReaper_" followed by the world number, else by `DeathReaperEnemyId` (default
  /// "DeathReaper"), at level 1. 0 or less spawns nothing
  int32_t Monster2 = 0;
  int32_t Count2 = 0;  ///< How many of that enemy; 0 or less spawns nothing
  /// Which enemy: 1 to 10 is the stage's enemy slot (an empty slot spawns nothing); 11 is one of the stage's special
  /// enemies; 99 or more, in a wave of condition `TimeOver`, is the death reaper, the enemy named by the
  /// configuration value "DathReaper_" followed by the world number, else by `DeathReaperEnemyId` (default
  /// "DeathReaper"), at level 1. 0 or less spawns nothing
  int32_t Monster3 = 0;
  int32_t Count3 = 0;  ///< How many of that enemy; 0 or less spawns nothing
  FIELDS(id, Key, Start, End, Group, Prob, ConditionType, Reinforce, AddLevel, ConditionValue, StartDelay, Cooltime,
         LimitCount, SpawnDelay, Monster1, Count1, Monster2, Count2, Monster3, Count3)
};
