#pragma once
#include "framework/master/MasterBase.h"
#include "master/define/SkillEnums.h"

/// At which hero levels a choice of random abilities opens, and what it offers. With n choices made, the next one
/// follows the (n+1)-th row of its type.
struct RandomAbilityLevelTableMaster : MasterBase<int32_t, RandomAbilityLevelTableMaster> {
  int32_t Id = 0;
  /// `E_RandomAbilityTableType` value of the choice: `Default` 0, `Special` 1, `Bonus` 2, `AttackOnly` 11,
  /// `ActiveSkillOnly` 12, `SupportOnly` 13, `Tutorial` 99
  int32_t Group = 0;
  int32_t Level = 0;            ///< Hero level at which the choice opens
  int32_t EquipSkillTable = 0;  ///< `EquipSkillTableMaster::GroupKey` from which the offered abilities are drawn
  int32_t Count = 0;            ///< Number of abilities offered by one draw
  FIELDS(Id, Group, Level, EquipSkillTable, Count)

  using MasterBase::GetList;
  static List<Ref<RandomAbilityLevelTableMaster>> GetList(E_RandomAbilityTableType type);
  /// Those that are open at this hero level.
  static List<Ref<RandomAbilityLevelTableMaster>> GetList(int32_t level, E_RandomAbilityTableType type);
  /// The tutorial's choice after so many ascensions; null where there is none.
  static Ref<RandomAbilityLevelTableMaster> GetTutorial(int32_t ascendCount);
};
