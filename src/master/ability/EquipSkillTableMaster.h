#pragma once
#include "framework/master/MasterBase.h"

/// Weighted tables that abilities are drawn from, for new equipment and for random choices.
struct EquipSkillTableMaster : MasterBase<int32_t, EquipSkillTableMaster> {
  /// Rows with one `GroupKey` are a table.
  int32_t id = 0, GroupKey = 0;
  int32_t TargetId = 0;    ///< `EquipSkillMaster` key.
  int32_t Prob = 0;        ///< Weight; 0 is never drawn.
  int32_t OverlapKey = 0;  ///< Not 0: of rows with the same one only one is drawn.
  FIELDS(id, GroupKey, TargetId, Prob, OverlapKey)
};
