#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
class IRepository;
struct UserCharacterEntity;
class UserCharacterModel;
class UserEquipModel;
class UserPetModel;

/// The player's heroes. `GetModel` gathers from all stores what makes a hero's stats; keep its answer rather than ask
/// again. A stored hero without a row gives no model, and stays in the save.
class UserCharacterUseCase : public Object {
public:
  UserCharacterUseCase();

  /// These three are null where the player hasn't such a hero.
  Ref<UserCharacterModel> GetModel(uint32_t uid) const;
  /// The group of a hero is its id / 10.
  Ref<UserCharacterModel> GetModelWithGroupKey(int32_t groupKey) const;
  Ref<UserCharacterModel> GetModelByHeroId(int32_t id) const;
  List<Ref<UserCharacterModel>> GetAll() const;

  List<Ref<UserCharacterEntity>> GetAllEntity() const;
  bool IsExistCharacter(int32_t heroId) const;
  /// The equipment slots of all heroes, one after the other; 0 for an empty one.
  List<uint32_t> GetEquipedList() const;
  /// What the owned heroes and pets give to every hero.
  List<Ref<DataCharacterAbility>> GetAllCharacterAbilities() const;

  /// Gives the record its uid, which is the answer.
  uint32_t AddCharacter(const Ref<UserCharacterEntity>& entity);
  void Update(const Ref<UserCharacterModel>& model);
  /// Where the save or the tables no longer have the hero in play, another owned one takes its place, with what moves
  /// on to it; where there is none, a new player's first.
  void ReplaceLostHero();

private:
  Ref<UserCharacterEntity> AddFirstHero();
  List<Ref<UserEquipModel>> EquipsOf(const UserCharacterEntity& hero) const;
  List<Ref<UserPetModel>> PetsOf(const UserCharacterEntity& hero) const;
  List<Ref<UserEquipModel>> RunesOf(const UserCharacterEntity& hero) const;
  List<Ref<DataCharacterAbility>> AccountAbilities() const;

  Ref<IRepository> _stores;
  int32_t _abilitySlot;  // as it was when the use case was made
};
