#pragma once
#include "framework/master/MasterBase.h"

/// Ranges of random values: a row of the rule is drawn by weight, then a number from `Min` to `Max`, both included.
struct RandomRuleMaster : MasterBase<int32_t, RandomRuleMaster> {
  int32_t id = 0;
  std::string Key;     ///< Rule name; all rows with one name form the rule
  int32_t Weight = 0;  ///< Weight of the row in the rule
  int32_t Min = 0;     ///< Lowest value of the row
  int32_t Max = 0;     ///< Highest value of the row
  FIELDS(id, Key, Weight, Min, Max)
};
