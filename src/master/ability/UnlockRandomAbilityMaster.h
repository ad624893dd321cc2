#pragma once
#include "framework/master/MasterBase.h"

/// On what condition an ability joins the deck of random choices.
struct UnlockRandomAbilityMaster : MasterBase<int32_t, UnlockRandomAbilityMaster> {
  int32_t id = 0;
  int32_t GroupId = 0;        ///< The deck: `E_RandomAbilityTableType` by number.
  std::string ConditionType;  ///< `E_UnlockCondition`.
  /// What the condition asks for: a level, a stage, a world, a count, or an ability.
  int32_t ConditionValue = 0;
  int32_t ConditionValue2 = 0;  ///< 0 for none.
  int32_t EquipSkill = 0;       ///< `EquipSkillMaster` key.
  FIELDS(id, GroupId, ConditionType, ConditionValue, ConditionValue2, EquipSkill)
};
