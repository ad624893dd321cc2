#pragma once
#include "framework/master/MasterBase.h"

/// Event passes: a ladder of points with a free track and up to two paid ones. Times are Unix milliseconds.
struct EventPassMaster : MasterBase<int32_t, EventPassMaster> {
  /// Pass id; its texts are the text keys "EventPassName_", "EventPassDesc_" and "EventPassInfo_" followed by the id
  int32_t Key = 0;
  std::string EventType;  ///< Name of an E_EventPassType: what earns pass points
  /// Item id of the pass's points: rewards of this item add pass points; 0: the pass shows no point count
  int32_t EventItemId = 0;
  int32_t PassItemId = 0;   ///< Item id that marks the first paid track as owned
  int64_t Start = 0;        ///< Start of the event, Unix ms
  int64_t End = 0;          ///< End of the event, Unix ms
  int32_t ShopId = 0;       ///< `ShopMaster` item that sells the first paid track
  int32_t Param1 = 0;       ///< Value of the event type
  int32_t PassItemId2 = 0;  ///< Item id of the second paid track; 0: the pass has no second track
  int32_t ShopId2 = 0;      ///< `ShopMaster` item that sells the second paid track
  FIELDS(Key, EventType, EventItemId, PassItemId, Start, End, ShopId, Param1, PassItemId2, ShopId2)
};
