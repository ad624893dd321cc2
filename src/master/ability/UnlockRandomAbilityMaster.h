#pragma once
#include "framework/master/MasterBase.h"

/// On what condition an ability joins the deck of random choices.
struct UnlockRandomAbilityMaster : MasterBase<int32_t, UnlockRandomAbilityMaster> {
  int32_t id = 0;
  int32_t GroupId = 0;          ///< `E_RandomAbilityTableType` value of the deck that the ability joins
  std::string ConditionType;    ///< Name of an E_UnlockCondition
  int32_t ConditionValue = 0;   ///< First value of the condition
  int32_t ConditionValue2 = 0;  ///< Second value of the condition; 0 for none
  int32_t EquipSkill = 0;       ///< `EquipSkillMaster` id of the ability that joins the deck while the condition holds
  FIELDS(id, GroupId, ConditionType, ConditionValue, ConditionValue2, EquipSkill)
};
