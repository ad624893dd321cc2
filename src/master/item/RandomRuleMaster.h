#pragma once
#include "framework/master/MasterBase.h"

/// Ranges of random values: a row of the rule is drawn by weight, then a number from `Min` to `Max`, both included.
struct RandomRuleMaster : MasterBase<int32_t, RandomRuleMaster> {
  int32_t id = 0;
  std::string Key;  ///< "EquipSkill", "Drop", "BossTreasure" …
  int32_t Weight = 0, Min = 0, Max = 0;
  FIELDS(id, Key, Weight, Min, Max)
};
