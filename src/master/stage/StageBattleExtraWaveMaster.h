#pragma once
#include "framework/master/MasterBase.h"

/// Extra lists of enemies, carried for makers of stages.
struct StageBattleExtraWaveMaster : MasterBase<int32_t, StageBattleExtraWaveMaster> {
  int32_t id = 0;
  std::string Key;
  int32_t Index = 0;
  std::string ConditionType;
  int32_t ConditionValue = 0;
  /// Enemy keys, read by `StageMasterExtension`
  std::string Monster1, Monster2, Monster3, Monster4, Monster5, Monster6, Monster7, Monster8, Monster9, Monster10;
  FIELDS(id, Key, Index, ConditionType, ConditionValue, Monster1, Monster2, Monster3, Monster4, Monster5, Monster6,
         Monster7, Monster8, Monster9, Monster10)
};
