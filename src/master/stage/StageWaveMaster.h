#pragma once
#include "framework/master/MasterBase.h"

/// The waves of a stage: when they come, whom they bring and how many.
struct StageWaveMaster : MasterBase<int32_t, StageWaveMaster> {
  int32_t id = 0;
  /// By which stages name their waves.
  std::string Key;
  int32_t Start = 0, End = 0;  ///< Seconds of the battle; equal ones mean that it never ends.
  int32_t Group = 0;           ///< Those of a group take turns.
  /// Where all of a group have 0 they take turns. Else the sum is the chance in thousandths that any comes, and each is
  /// a weight.
  int32_t Prob = 0;
  std::string ConditionType;   ///< `E_StageWaveConditionType`.
  std::string Reinforce;       ///< `EnemyReinforceMaster::Key`.
  int32_t AddLevel = 0;        ///< Levels above the stage's.
  int32_t ConditionValue = 0;  ///< What the condition compares with: a count of enemies or kills, or a group.
  int32_t StartDelay = 0;      ///< Milliseconds before it comes first.
  int32_t Cooltime = 0;        ///< Milliseconds until it comes again.
  int32_t LimitCount = 0;      ///< 0 for no limit.
  int32_t SpawnDelay = 0;      ///< Milliseconds between its enemies; 0 means 120.
  /// 1 to 10: the stage's enemies; 11: a special one; from 99 on, when time is over: the death reaper.
  int32_t Monster1 = 0, Count1 = 0, Monster2 = 0, Count2 = 0, Monster3 = 0, Count3 = 0;
  FIELDS(id, Key, Start, End, Group, Prob, ConditionType, Reinforce, AddLevel, ConditionValue, StartDelay, Cooltime,
         LimitCount, SpawnDelay, Monster1, Count1, Monster2, Count2, Monster3, Count3)
};
