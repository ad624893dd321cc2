#pragma once
#include "framework/master/MasterBase.h"

/// Ten stages of a world at one difficulty. Stage n belongs to the row whose `Index` is n / 10, rounded up.
struct WorldMaster : MasterBase<int32_t, WorldMaster> {
  int32_t Key = 0;
  int32_t World = 0;
  /// Name of an E_WorldType (the normal ladder, league, dungeons, raid, defence, no-die boss, coin, challenge);
  /// unparsable means `Normal`
  std::string WorldType;
  /// Stage group: stage n of the world (n from 1) belongs to the row whose `Index` is n divided by 10, rounded up
  int32_t Index = 0;
  int32_t Difficulty = 0;              ///< 0 normal, 1 hard, 2 very hard
  int32_t LevelMin = 0, LevelMax = 0;  ///< Enemy level range of the group's stages
  /// Outside the `Normal` type, the clear reward is drawn from `ExpMin` up to but not including `ExpMax`: as coins in
  /// a `Coin` world, as experience otherwise (0 when both are 0); normal worlds take their clear rewards from level
  /// tables
  int32_t ExpMin = 0, ExpMax = 0;
  int32_t NeedEnergy = 0;  ///< Energy that entering costs
  /// Hit-point and attack factors in thousandths of the group's ordinary enemies; 0 or less means 1
  int32_t HpRate = 0, AttackRate = 0;
  int32_t BossHpRate = 0, BossAttackRate = 0;        ///< The same for bosses
  std::string ReinforceId;                           ///< `EnemyReinforceMaster` group of the world's reinforcements
  int32_t ReinforceProb = 0;                         ///< Chance of reinforcements
  int32_t ReinforceTreasureGroupKey = 0;             ///< Treasure group of a reinforced enemy's treasure
  int32_t BaseTreasureGroupKey = 0;                  ///< Treasure group of the ordinary treasure drop
  int32_t BaseTreasureProb = 0;                      ///< Chance in thousandths of the ordinary treasure drop
  int32_t BossTreasureGroupKey = 0;                  ///< Treasure group of the boss treasure
  int32_t BossTreasureMin = 0, BossTreasureMax = 0;  ///< Range of the number of boss treasures
  /// Music names separated by "/". The first is the stage music. With exactly two names the second is the boss music;
  /// with three or more the third is the parking-stage music and the boss music stays "bgm_boss". The boss music is
  /// "bgm_boss" and the parking-stage music `BgmParkingStage` (default "bgm_parking") unless a name replaces them
  std::string Bgm;
  int32_t DropGroupKey = 0;      ///< `DropMaster` group of the stages' drops; 0 for none
  int32_t LastDropGroupKey = 0;  ///< Drop group of the last stage; 0 for none
  int32_t ClearReward = 0;       ///< Drop group of the clear reward; 0 for none
  /// Drop groups of the three game-over rewards; below 1 leaves that place empty
  int32_t GameOverReward1 = 0, GameOverReward2 = 0, GameOverReward3 = 0;
  int32_t FirstClearReward = 0;      ///< `RewardMaster` group of the first clear; 0 for none
  int32_t TreasureCoinProb = 0;      ///< Chance in thousandths of a coin treasure
  int32_t TreasureCoinGroupKey = 0;  ///< Treasure group of the coin treasure
  int32_t OfflineDrop = 0;           ///< Drop group of the offline reward; 0 for none
  FIELDS(Key, World, WorldType, Index, Difficulty, LevelMin, LevelMax, ExpMin, ExpMax, NeedEnergy, HpRate, AttackRate,
         BossHpRate, BossAttackRate, ReinforceId, ReinforceProb, ReinforceTreasureGroupKey, BaseTreasureGroupKey,
         BaseTreasureProb, BossTreasureGroupKey, BossTreasureMin, BossTreasureMax, Bgm, DropGroupKey, LastDropGroupKey,
         ClearReward, GameOverReward1, GameOverReward2, GameOverReward3, FirstClearReward, TreasureCoinProb,
         TreasureCoinGroupKey, OfflineDrop)
};
