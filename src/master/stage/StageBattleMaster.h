#pragma once
#include "framework/master/MasterBase.h"

/// The stages. `World` and `GroupId` name their `WorldMaster` rows; a stage without a row of its own takes one of its
/// group.
struct StageBattleMaster : MasterBase<int32_t, StageBattleMaster> {
  /// `WorldMaster::World`.
  int32_t id = 0, World = 0;
  int32_t GroupId = 0;              ///< `WorldMaster::Index`.
  int32_t Index = 0;                ///< 1 to 10 in the group; 0 is where the squad waits between battles.
  int32_t CustomValue = 0;          ///< 1: waves come at the field's places in turn, else near the hero.
  int32_t Timeout = 0;              ///< Seconds.
  int32_t TargetMonsterKill = 0;    ///< Kills that end the fight; 0 for none.
  std::string StagePrefab;          ///< The scene of the stage.
  std::string EnvKey;               ///< `StageEnvMaster` key; empty for no fog.
  int32_t FocusCameraDistance = 0;  ///< Hundredths of a unit.
  /// How many enemies stand there at once, without a boss and beside one.
  int32_t MaxSpawnCount = 0, MaxSpawnCountBoss = 0;
  std::string StageWaveKey;        ///< `StageWaveMaster::Key`.
  std::string BattleFieldDropKey;  ///< `BattleFieldDropMaster::Key`.
  /// Nothing reads it.
  int32_t BattleFieldDropProb = 0;
  std::string SpMon;   ///< Special enemies, separated by "/".
  std::string SpMonR;  ///< Their `EnemyReinforceMaster::Key`, in the same order; "None" for none.
  /// `EnemyMaster` keys. Of several with "/" between, the stages take one each in turn.
  std::string Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10;
  /// Of its boss, in thousandths of what that has elsewhere; 0 for as much.
  int32_t BossHp = 0, BossAttack = 0;
  FIELDS(id, World, GroupId, Index, CustomValue, Timeout, TargetMonsterKill, StagePrefab, EnvKey, FocusCameraDistance,
         MaxSpawnCount, MaxSpawnCountBoss, StageWaveKey, BattleFieldDropKey, BattleFieldDropProb, SpMon, SpMonR,
         Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10, BossHp,
         BossAttack)
};
