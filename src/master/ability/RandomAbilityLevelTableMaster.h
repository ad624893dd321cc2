#pragma once
#include "framework/master/MasterBase.h"

enum class E_RandomAbilityTableType : int32_t;

/// At which hero levels a choice of random abilities opens, and what it offers. With n choices made, the next one
/// follows the (n+1)-th row of its type.
struct RandomAbilityLevelTableMaster : MasterBase<int32_t, RandomAbilityLevelTableMaster> {
  int32_t Id = 0;
  int32_t Group = 0;            ///< `E_RandomAbilityTableType` by number.
  int32_t Level = 0;            ///< Hero level; for the tutorial the count of ascensions.
  int32_t EquipSkillTable = 0;  ///< `EquipSkillTableMaster::GroupKey`.
  int32_t Count = 0;            ///< How many are offered at once.
  FIELDS(Id, Group, Level, EquipSkillTable, Count)

  using MasterBase::GetList;
  static List<Ref<RandomAbilityLevelTableMaster>> GetList(E_RandomAbilityTableType type);
  /// Those that are open at this hero level.
  static List<Ref<RandomAbilityLevelTableMaster>> GetList(int32_t level, E_RandomAbilityTableType type);
  /// The tutorial's choice after so many ascensions; null where there is none.
  static Ref<RandomAbilityLevelTableMaster> GetTutorial(int32_t ascendCount);
};
