#pragma once
#include "framework/master/MasterBase.h"

/// The missions of all categories.
struct MissionMaster : MasterBase<int32_t, MissionMaster> {
  int32_t MissionId = 0;  ///< Mission id; the user's mission records name missions by it
  /// Name of an E_MissionCategory (`Daily`, `Weekly`, `Challenge`, `Period`, `CreateTime`, `Quest`)
  std::string Category;
  /// Mission chain: the next mission of a chain is the one with the same `Group` and category whose `index` is one
  /// higher
  int32_t Group = 0;
  /// Place in the chain; in the `Quest` category the next quest is the row whose `index` is one higher
  int32_t index = 0;
  /// Name of an E_Mission: what is counted. The description is the text key "Mission" followed by the member name
  /// (some types add the parameter or "WithParam"; the text takes the target and parameters as arguments)
  std::string MissionType;
  int32_t TargetValue = 0;  ///< Count to reach
  int32_t Reward = 0;       ///< Reward group of the mission; its first item is the mission's headline reward
  /// Parameters of the mission type (an item id, a challenge id, a world difficulty and the like)
  int32_t Param = 0, Param2 = 0, Param3 = 0;
  int32_t Order = 0;
  int64_t Start = 0;  ///< Start of the mission's period, Unix ms; the mission is timed when `Start` or `End` is above 0
  int64_t End = 0;    ///< End of the period, Unix ms
  /// In the `CreateTime` category: seconds from the creation of the player's mission record to its end; in other
  /// categories, 1 or more is a Unix-millisecond deadline, shown with the text of the text key "MissionCheckTime"
  /// followed by the type
  int64_t CheckTime = 0;
  FIELDS(MissionId, Category, Group, index, MissionType, TargetValue, Reward, Param, Param2, Param3, Order, Start, End,
         CheckTime)
};
