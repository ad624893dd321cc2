#pragma once
#include "framework/master/MasterBase.h"

/// What appears on the battle field to be picked up.
struct BattleFieldDropMaster : MasterBase<int32_t, BattleFieldDropMaster> {
  int32_t id = 0;   ///< Row id; pick counts and cool-downs are kept per id
  std::string Key;  ///< Drop set that the row belongs to
  /// Lowest hit-point percentage of the hero that the pick is made for (0 to 100, rounded half to even) at which the
  /// row can be picked
  int32_t HpAreaMin = 0;
  int32_t HpAreaMax = 0;   ///< Highest such percentage, inclusive
  std::string Type;        ///< Name of an E_BattleFieldDropType
  int32_t Value = 0;       ///< Item id for the type `Item`
  int32_t Prob = 0;        ///< Weight of the row in the pick; 0: never picked
  int32_t LimitCount = 0;  ///< Above 0: the row is picked at most this many times by one drop set
  int32_t Cooltime = 0;    ///< Seconds of play time after a pick before the row can be picked again
  /// Above 0: seconds of play time after the drop set is made before the row can be picked first
  int32_t StartDelay = 0;
  FIELDS(id, Key, HpAreaMin, HpAreaMax, Type, Value, Prob, LimitCount, Cooltime, StartDelay)
};
