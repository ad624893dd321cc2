#pragma once
#include "domain/userdata/save/StoredRecord.h"
#include "engine/core/List.h"

struct UserCharacterEntity;
struct UserEquipEntity;
struct UserEquipSkill;
struct UserLabAbility;
struct UserMainSkillEntity;
struct UserPetEntity;
struct UserVarkelUpgradeEntity;

/// A hero with its loadout as it stood at one moment: at an ascension, or when it was shown to other players. Only the
/// latter fills pets, runes, laboratory and hero-point growth.
struct UserAscendCharacterEntity : StoredRecord {
  int32_t Uid = 0;  ///< From 1 in the store. For other players 0 is the hero in play, 1 the last ascended one.
  Ref<UserCharacterEntity> Character;
  List<Ref<UserEquipEntity>> Equips;
  List<Ref<UserMainSkillEntity>> Skills;
  List<Ref<UserPetEntity>> Pets;
  List<Ref<UserEquipEntity>> Runes;
  List<int32_t> HasCharacters;  ///< The ids of all owned heroes.
  List<Ref<UserLabAbility>> LabAbility;
  List<Ref<UserEquipSkill>> VarkelAbility;
  List<Ref<UserVarkelUpgradeEntity>> VarkelUpgrades;
  int64_t TimeStamp = 0;  ///< Unix milliseconds.

  void VisitFields(FieldVisitor& visitor) override;
};
