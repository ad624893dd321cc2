/*
 * Passes the eleven fields of a hero snapshot to a visitor; a field that is missing from this list
 * would not be visited.
 */
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"

#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/pet/UserPetEntity.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"

void UserAscendCharacterEntity::VisitFields(FieldVisitor& visitor) {
  EACH(FIELDS_ONE, Uid, Character, Equips, Skills, Pets, Runes, HasCharacters, LabAbility, VarkelAbility,
       VarkelUpgrades, TimeStamp)
}
