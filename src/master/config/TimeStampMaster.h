#pragma once
#include "framework/master/MasterBase.h"

/// How often each timed action may happen. A row of the remote settings with the same type goes first; a type found in
/// neither never gets due.
struct TimeStampMaster : MasterBase<std::string, TimeStampMaster> {
  std::string StampType;  ///< Name of an E_TIMESTAMP of the timed action; the user's stamp records name rows by it
  int32_t Time = 0;  ///< With the logic `ElapsedSec`: seconds that must pass since the stamp (callers may scale it)
  int32_t DevTime = 0;
  /// Name of an E_TIME_LOGIC: `ElapsedSec` counts `Time` seconds from the stamp; `Daily` completes at the next 00:00
  /// UTC after the stamp
  std::string LogicType;
  FIELDS(StampType, Time, DevTime, LogicType)
};
