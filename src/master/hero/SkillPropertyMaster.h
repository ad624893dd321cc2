#pragma once
#include "framework/master/MasterBase.h"

/// The properties of skills, such as their elements. A skill has all those of its group.
struct SkillPropertyMaster : MasterBase<int32_t, SkillPropertyMaster> {
  int32_t id = 0;
  int32_t GroupId = 0;    ///< Tag group; a skill's `Property` selects every row of its group
  std::string SkillType;  ///< The property name; its shown text is the text key "SkillProperty_" followed by it
  FIELDS(id, GroupId, SkillType)
};
