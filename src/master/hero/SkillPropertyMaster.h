#pragma once
#include "framework/master/MasterBase.h"

/// The properties of skills, such as their elements. A skill has all those of its group.
struct SkillPropertyMaster : MasterBase<int32_t, SkillPropertyMaster> {
  int32_t id = 0;
  int32_t GroupId = 0;    ///< By which skills name all of its rows.
  std::string SkillType;  ///< Named to the player by the text "SkillProperty_" with it.
  FIELDS(id, GroupId, SkillType)
};
