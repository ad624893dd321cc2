#pragma once
#include "engine/core/List.h"

class DataAscendStatus;
class DataAscendUpgrade;
class DataBuffAds;
class DataCharacterAbility;
class DataCharacterHero;
class DataCharacterPet;
class DataEquip;
class DataMainSkill;
class DataVarkelUpgrade;
struct UserAscendCharacterEntity;
struct UserCharacterRandomAbility;
struct UserEquipEntity;
struct UserEquipSkill;
struct UserPetEntity;

/// A hero rebuilt from a snapshot: one of the player's own from an ascension, or another player's. It carries the
/// bonuses of the account that it is given, and is never stored back. Whatever has no row any more is left out.
class UserAscendCharacterModel : public Object {
public:
  UserAscendCharacterModel(const Ref<UserAscendCharacterEntity>& entity, const List<Ref<DataAscendUpgrade>>& upgrades,
                           const List<Ref<DataAscendStatus>>& ascendStatus,
                           const List<Ref<DataVarkelUpgrade>>& varkelUpgrades,
                           const List<Ref<UserEquipSkill>>& varkelAbilities, const List<Ref<DataBuffAds>>& buffs,
                           const List<Ref<DataMainSkill>>& haveSkills);

  const Ref<DataCharacterHero>& Data() const { return _data; }
  const List<Ref<UserCharacterRandomAbility>>& SelectAbilitySkills() const { return _selectAbilitySkills; }
  const List<Ref<DataCharacterAbility>>& VarkelAbilties() const { return _varkelAbilities; }
  const List<Ref<DataCharacterPet>>& Pets() const { return _pets; }
  const List<Ref<UserPetEntity>>& PetEntities() const { return _petEntities; }
  const List<Ref<DataEquip>>& Runes() const { return _runes; }
  const List<Ref<UserEquipEntity>>& RuneEntities() const { return _runeEntities; }
  /// The ids of all heroes that the player owned.
  const List<int32_t>& HasCharacters() const { return _hasCharacters; }
  /// Of the snapshot, in Unix milliseconds.
  int64_t TimeStamp() const { return _timeStamp; }

private:
  void ReadCompanions(const UserAscendCharacterEntity& entity);

  Ref<DataCharacterHero> _data;
  List<Ref<UserCharacterRandomAbility>> _selectAbilitySkills;
  List<Ref<DataCharacterAbility>> _varkelAbilities;
  List<Ref<DataCharacterPet>> _pets;
  List<Ref<UserPetEntity>> _petEntities;
  List<Ref<DataEquip>> _runes;
  List<Ref<UserEquipEntity>> _runeEntities;
  List<int32_t> _hasCharacters;
  int64_t _timeStamp;
};
