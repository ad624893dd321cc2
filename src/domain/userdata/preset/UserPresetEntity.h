#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// A saved loadout. In the lists of slots 0 is an empty one.
struct UserPresetEntity : StoredRecord {
  int32_t Index = 0;
  uint32_t Character = 0;   ///< The hero's uid.
  int32_t AbilitySlot = 0;  ///< The chosen set of hero abilities.
  List<uint32_t> Equips;
  List<int32_t> Pets;
  List<int32_t> Skills;  ///< Main skills: attack, support, then active ones.
  List<uint32_t> Runes;
  FIELDS(Index, Character, AbilitySlot, Equips, Pets, Skills, Runes)
};
