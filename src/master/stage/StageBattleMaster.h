#pragma once
#include "framework/master/MasterBase.h"

/// The stages. `World` and `GroupId` name their `WorldMaster` rows; a stage without a row of its own takes one of its
/// group.
struct StageBattleMaster : MasterBase<int32_t, StageBattleMaster> {
  int32_t id = 0;
  int32_t World = 0;
  int32_t GroupId = 0;  ///< Stage group, matched against `WorldMaster::Index`
  int32_t Index = 0;    ///< Stage within the group, 1 to 10; 0 is the parking stage of the group
  /// 1: waves appear at the field's wave positions in wave order; otherwise at a wave position near the controlled
  /// hero
  int32_t CustomValue = 0;
  /// Time limit in seconds of play time; where the battle needs a limit and the value is below 1, it takes 60
  int32_t Timeout = 0;
  int32_t TargetMonsterKill = 0;    ///< Kills that clear the stage's fighting part; 0 for none
  std::string StagePrefab;          ///< Asset name of the stage's field
  std::string EnvKey;               ///< `StageEnvMaster` key; empty turns the fog off
  int32_t FocusCameraDistance = 0;  ///< Camera distance in hundredths
  int32_t MaxSpawnCount = 0;
  int32_t MaxSpawnCountBoss = 0;
  std::string StageWaveKey;        ///< `StageWaveMaster::Key` of the stage's waves
  std::string BattleFieldDropKey;  ///< Key of the stage's battle-field pick-ups
  int32_t BattleFieldDropProb = 0;
  std::string SpMon;  ///< The stage's special enemies: enemy keys separated by "/"
  /// Reinforcement groups of the special enemies, separated by "/" and paired with `SpMon` by position; "None" or a
  /// missing entry means no reinforcement
  std::string SpMonR;
  /// The stage's ten enemy slots. A slot may hold several enemy keys separated by "/"; the stage then takes the key
  /// at position (stage index - 1) modulo their number, counting from 0
  std::string Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10;
  FIELDS(id, World, GroupId, Index, CustomValue, Timeout, TargetMonsterKill, StagePrefab, EnvKey, FocusCameraDistance,
         MaxSpawnCount, MaxSpawnCountBoss, StageWaveKey, BattleFieldDropKey, BattleFieldDropProb, SpMon, SpMonR,
         Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10)
};
