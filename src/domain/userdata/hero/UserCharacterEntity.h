#pragma once
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/save/StoredRecord.h"

/// An ability picked during a run.
struct UserCharacterRandomAbility : StoredRecord {
  Ref<UserEquipSkill> Ability;
  ::List<int32_t> List;     ///< The ids that were on offer.
  int32_t RerollCount = 0;  ///< All of them.
  int32_t PaidRerolls = 0;  ///< Those of them that used up no free one.
  int32_t Group = 0;        ///< An `E_RandomAbilityTableType`.
  FIELDS(Ability, List, RerollCount, PaidRerolls, Group)
};

/// How often an open offer of abilities has been dealt anew: what was paid for its cards brings them back.
struct UserAbilityRerolls : StoredRecord {
  int32_t Group = 0;  ///< An `E_RandomAbilityTableType`.
  int32_t Free = 0, Paid = 0;
  int32_t Count() const { return Free + Paid; }
  FIELDS(Group, Free, Paid)
};

/// An owned hero as it is saved. In the lists of slots 0 is an empty one. Level, experience and loadout move on to the
/// hero in play; the others keep what they had when they were left.
struct UserCharacterEntity : StoredRecord {
  uint32_t Uid = 0;
  int32_t HeroId = 0;
  int32_t Level = 0;  ///< For the record only: `Exp` decides.
  int32_t GrowLevel = 0;
  uint32_t Exp = 0;       ///< Since level 1.
  int64_t AscendTs = 0;   ///< Unix milliseconds of the last ascension, in whole seconds.
  List<uint32_t> Equips;  ///< In the order of `E_EquipSlot`.
  List<uint32_t> Pets;
  List<uint32_t> Runes;
  List<Ref<UserCharacterRandomAbility>> SelectAbilitySkills;
  List<Ref<UserAbilityRerolls>> OpenRerolls;
  FIELDS(Uid, HeroId, Level, GrowLevel, Exp, AscendTs, Equips, Pets, Runes, SelectAbilitySkills, OpenRerolls)
};
