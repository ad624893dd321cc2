#pragma once
#include "framework/master/MasterBase.h"

/// Ten stages of a world at one difficulty. Stage n belongs to the row whose `Index` is n / 10, rounded up.
struct WorldMaster : MasterBase<int32_t, WorldMaster> {
  /// Its number; rows with one `World` are the parts of a world.
  int32_t Key = 0, World = 0;
  std::string WorldType;  ///< `E_WorldType`.
  /// Which ten stages of the world.
  int32_t Index = 0;
  int32_t Difficulty = 0;              ///< 0 normal, 1 hard, 2 very hard.
  int32_t LevelMin = 0, LevelMax = 0;  ///< Of the enemies.
  /// The experience for a clear of `FarmingDungeon` and `Challenge`; the other worlds pay by other tables.
  int32_t ExpMin = 0, ExpMax = 0;
  /// Nobody asks for it: stages take no energy.
  int32_t NeedEnergy = 0;
  int32_t HpRate = 0, AttackRate = 0;          ///< Thousandths; 0 leaves the enemies as they are.
  int32_t BossHpRate = 0, BossAttackRate = 0;  ///< The same for bosses.
  /// `EnemyReinforceMaster::Key` of the world's own elites. They come in place of those that waves draw by weight.
  std::string ReinforceId;
  int32_t ReinforceProb = 0;              ///< How often they do, in thousandths.
  int32_t ReinforceTreasureGroupKey = 0;  ///< `TreasureGroupMaster::GroupKey`.
  /// What ordinary enemies leave, by a chance in thousandths; in `FarmingDungeon` what the bosses before the last do.
  int32_t BaseTreasureGroupKey = 0, BaseTreasureProb = 0;
  /// What the last boss leaves, and how many.
  int32_t BossTreasureGroupKey = 0, BossTreasureMin = 0, BossTreasureMax = 0;
  /// Names with "/" between: music of the stages and of the boss; of three names the last is that of the parking
  /// stage.
  std::string Bgm;
  /// `DropMaster::GroupKey`.
  int32_t DropGroupKey = 0, LastDropGroupKey = 0, ClearReward = 0, GameOverReward1 = 0, GameOverReward2 = 0,
          GameOverReward3 = 0;
  int32_t FirstClearReward = 0;  ///< `RewardMaster::GroupKey`.
  int32_t TreasureCoinProb = 0;  ///< Thousandths.
  /// `TreasureGroupMaster::GroupKey` of coins left by that chance. In NoDieBoss and Dungeon thousandths off each heal.
  int32_t TreasureCoinGroupKey = 0;
  int32_t OfflineDrop = 0;  ///< `DropMaster::GroupKey`. In NoDieBoss and Dungeon thousandths off the recovery of HP.
  FIELDS(Key, World, WorldType, Index, Difficulty, LevelMin, LevelMax, ExpMin, ExpMax, NeedEnergy, HpRate, AttackRate,
         BossHpRate, BossAttackRate, ReinforceId, ReinforceProb, ReinforceTreasureGroupKey, BaseTreasureGroupKey,
         BaseTreasureProb, BossTreasureGroupKey, BossTreasureMin, BossTreasureMax, Bgm, DropGroupKey, LastDropGroupKey,
         ClearReward, GameOverReward1, GameOverReward2, GameOverReward3, FirstClearReward, TreasureCoinProb,
         TreasureCoinGroupKey, OfflineDrop)
};
