#pragma once
#include "framework/master/MasterBase.h"

/// What appears on the battle field to be picked up.
struct BattleFieldDropMaster : MasterBase<int32_t, BattleFieldDropMaster> {
  int32_t id = 0;
  std::string Key;                       ///< Rows with the same one belong to a stage's set.
  int32_t HpAreaMin = 0, HpAreaMax = 0;  ///< Only while the hero has this much of its hit points, in percent.
  std::string Type;                      ///< `E_BattleFieldDropType`.
  int32_t Value = 0;                     ///< The item of the type `Item`.
  int32_t Prob = 0;        ///< Weight; the sum of all is the chance in thousandths that a kill leaves any.
  int32_t LimitCount = 0;  ///< Times in a battle; 0 for no limit.
  int32_t Cooltime = 0;    ///< Seconds until it may come again.
  int32_t StartDelay = 0;  ///< Seconds before it may come first.
  FIELDS(id, Key, HpAreaMin, HpAreaMax, Type, Value, Prob, LimitCount, Cooltime, StartDelay)
};
