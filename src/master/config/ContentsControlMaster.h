#pragma once
#include "framework/master/MasterBase.h"

/// When each content of the game opens, and the story shown then.
struct ContentsControlMaster : MasterBase<int32_t, ContentsControlMaster> {
  int32_t Id = 0;
  std::string Contents;  ///< Name of an E_Contents of the content; unparsable means `Unknown`
  /// Above 0: the content is locked by the operator; listed super users (the remote list) see rows with exactly 1 as
  /// unlocked
  int32_t IsLock = 0;
  /// The unlock condition, a member name of `DataContentsControl.E_Condition` (`Stage`, `Ascend`, `Quest`, `World`,
  /// `UserLevel`, `ComingSoon`)
  std::string Condition;
  /// The threshold: the content unlocks when the player's count for the condition (best stage total, ascensions,
  /// quests, world, user level) is at least `Param1`; `ComingSoon` never unlocks
  int32_t Param1 = 0;
  int32_t Param2 = 0;
  std::string StartDate;   ///< Earliest unlock time in the form "yyyy/MM/dd HH:mm:ss"; empty: 1970-01-01 00:00:00
  std::string Story;       ///< Story shown when the content unlocks; "FirstAscend" also marks the ascension tutorial
  int32_t StoryStamp = 0;  ///< Number passed to the story animation with `Story`
  FIELDS(Id, Contents, IsLock, Condition, Param1, Param2, StartDate, Story, StoryStamp)
};
