#pragma once
#include "framework/master/MasterBase.h"

/// When each content of the game opens, and the story shown then.
struct ContentsControlMaster : MasterBase<int32_t, ContentsControlMaster> {
  int32_t Id = 0;
  std::string Contents;   ///< `E_Contents`; unknown ones mean `Unknown`.
  int32_t IsLock = 0;     ///< Above 0 it is closed; 1 leaves it open for testers.
  std::string Condition;  ///< "Stage", "Ascend", "Quest", "World", "UserLevel" or "ComingSoon".
  int32_t Param1 = 0;     ///< What the condition needs.
  int32_t Param2 = 0;
  std::string StartDate;  ///< Not before: "yyyy/MM/dd HH:mm:ss".
  std::string Story;      ///< `CharacterTextMaster::GroupKey`.
  int32_t StoryStamp = 0;
  FIELDS(Id, Contents, IsLock, Condition, Param1, Param2, StartDate, Story, StoryStamp)
};
