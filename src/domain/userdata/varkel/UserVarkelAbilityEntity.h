#pragma once
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/save/StoredRecord.h"

/// One set of rolled hero abilities as it is saved.
struct UserVarkelAbilityEntity : StoredRecord {
  int32_t Index = 0;  ///< From 0.
  List<Ref<UserEquipSkill>> Abilities;
  FIELDS(Index, Abilities)
};
