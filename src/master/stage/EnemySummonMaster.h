#pragma once
#include "framework/master/MasterBase.h"

/// Whom an enemy summons, in this order.
struct EnemySummonMaster : MasterBase<std::string, EnemySummonMaster> {
  int32_t id = 0;
  /// By which enemies name it.
  std::string Key;
  std::string SpawnEffectSelfStart, SpawnEffectSelf;  ///< Effects at the summoner, first and then.
  std::string SpawnEffectTarget;                      ///< Effect where somebody appears.
  /// `EnemyMaster` keys.
  std::string Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10;
  FIELDS(id, Key, SpawnEffectSelfStart, SpawnEffectSelf, SpawnEffectTarget, Monster1, Monster2, Monster3, Monster4,
         Monster5, Monster6, Monster7, Monster8, Monster9, Monster10)
};
