#pragma once
#include "domain/data/ability/DataCharacterAbility.h"

/// How picks add up. An ability whose id is a multiple of 100 is the first level of a family, and the next ids are its
/// higher levels: three picks of 300 are one 302. Picks of any other id count one by one.
struct AbilityStacking {
  static bool Stacks(const DataCharacterAbility& pick) {
    return pick.EquipSkillId() % DataCharacterAbility::FamilySize == 0;
  }
  static int32_t CountSame(const AbilityList& picks, const DataCharacterAbility& pick);
  /// What so many picks of a family are, with the roll of this one. Picks beyond its last level, as a save may hold
  /// after a change of the tables, leave it at that. Null for a family that the tables lack.
  static Ref<DataCharacterAbility> AfterPicks(const DataCharacterAbility& pick, int32_t count);
  /// The abilities in force, by the first pick of each id, all marked as random ones.
  static AbilityList Stack(const AbilityList& picks);
};
