#pragma once
#include "framework/master/MasterBase.h"

/// How often each timed action may happen. A row of the remote settings with the same type goes first; a type found in
/// neither never gets due.
struct TimeStampMaster : MasterBase<std::string, TimeStampMaster> {
  std::string StampType;  ///< `E_TIMESTAMP`.
  int32_t Time = 0;       ///< Seconds; hours where it is `Daily`.
  int32_t DevTime = 0;
  std::string LogicType;  ///< `E_TIME_LOGIC`: after that time, or with the next day in UTC.
  FIELDS(StampType, Time, DevTime, LogicType)
};
