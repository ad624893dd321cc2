#pragma once
#include "framework/master/MasterBase.h"

/// Whom an enemy summons, in this order.
struct EnemySummonMaster : MasterBase<std::string, EnemySummonMaster> {
  int32_t id = 0;
  std::string Key;                   ///< Summon key, named by `EnemyMaster::SummonKey`
  std::string SpawnEffectSelfStart;  ///< Effect asset of the summoner when the summon starts
  std::string SpawnEffectSelf;       ///< Effect asset of the summoner
  std::string SpawnEffectTarget;     ///< Effect asset at the summoned enemy
  /// Enemy keys of the summoned enemies, in order; empty keys and keys that name no enemy are skipped. The summoned
  /// enemies take the summoner's level and follow its level changes
  std::string Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10;
  FIELDS(id, Key, SpawnEffectSelfStart, SpawnEffectSelf, SpawnEffectTarget, Monster1, Monster2, Monster3, Monster4,
         Monster5, Monster6, Monster7, Monster8, Monster9, Monster10)
};
