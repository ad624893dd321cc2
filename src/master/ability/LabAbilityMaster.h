#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the lab. A group at level n grants all its rows up to n.
struct LabAbilityMaster : MasterBase<int32_t, LabAbilityMaster> {
  /// Row id; the shown name and description are the text keys "LabName_" and "LabDesc_" followed by it, and when
  /// either key is missing the ability's `Name` or `DescKey` text stands in its place
  int32_t id = 0;
  int32_t GroupId = 0;  ///< Lab group; the user's lab record holds the group and its level
  int32_t Level = 0;    ///< Level of the group at which the row takes effect; rows of a group are ordered by it
  std::string Icon;
  /// Name of an E_LabApplyType (the field name is spelled so): `UnlockAbility` (the ability joins the default random-
  /// ability deck), `UnlockSpecialAbility` (it joins the special deck), `Character` (the hero carries the ability)
  std::string AppyType;
  int32_t EquipSkillId = 0;  ///< `EquipSkillMaster` id of the ability
  int32_t NeedLevel = 0;
  int32_t PayId = 0;  ///< Pay id of the price of the level
  FIELDS(id, GroupId, Level, Icon, AppyType, EquipSkillId, NeedLevel, PayId)
};
