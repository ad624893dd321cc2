#pragma once
#include "domain/data/hero/HeroAbilitySources.h"
#include "engine/core/List.h"

class DataCharacterAbility;
class IRepository;
struct UserCharacterEntity;
class UserCharacterModel;
class UserEquipModel;
class UserPetModel;

/// The player's heroes. A stored hero without a row gives no model, and stays in the save.
class UserCharacterUseCase : public Object {
public:
  UserCharacterUseCase();

  /// The one hero in play, which everybody reads and changes until another save is loaded; null before the login.
  Ref<UserCharacterModel> GetCurrent() const;
  /// Takes it from the stores anew, as after an ascension.
  void Renew(const Ref<UserCharacterModel>& hero) const;

  /// These gather from all stores what makes the stats of a hero that isn't in play. They are null where the player
  /// hasn't such a hero.
  Ref<UserCharacterModel> GetModel(uint32_t uid) const;
  /// The group of a hero is its id / 10.
  Ref<UserCharacterModel> GetModelWithGroupKey(int32_t groupKey) const;
  Ref<UserCharacterModel> GetModelByHeroId(int32_t id) const;
  List<Ref<UserCharacterModel>> GetAll() const;
  /// The same for a fight in which the hero shall feel none of the player's changes. It can't be stored.
  Ref<UserCharacterModel> GetCopy(uint32_t uid) const;

  List<Ref<UserCharacterEntity>> GetAllEntity() const;
  /// Without the copies of one hero that older saves may hold.
  List<Ref<UserCharacterEntity>> GetEachOnce() const;
  bool IsExistCharacter(int32_t heroId) const;
  /// The equipment slots of all heroes, one after the other; 0 for an empty one.
  List<uint32_t> GetEquipedList() const;
  /// What the owned heroes and pets give to every hero.
  List<Ref<DataCharacterAbility>> GetAllCharacterAbilities() const;

  /// What lies in slots as they are saved, of which there may be more by now. A piece of equipment that is missing is
  /// replaced by the best there is; runes and pets leave their slots empty.
  List<Ref<UserEquipModel>> EquipsIn(const List<uint32_t>& slots) const;
  List<Ref<UserPetModel>> PetsIn(const List<uint32_t>& slots) const;
  List<Ref<UserEquipModel>> RunesIn(const List<uint32_t>& slots) const;

  /// Gives the record its uid, which is the answer.
  uint32_t AddCharacter(const Ref<UserCharacterEntity>& entity);
  /// Stores it. A copy of the hero in play is refused.
  void Update(const Ref<UserCharacterModel>& model);
  /// Where the save or the tables no longer have the hero in play, another owned one takes its place, with what moves
  /// on to it; where there is none, a new player's first.
  void ReplaceLostHero();

private:
  Ref<UserCharacterEntity> AddFirstHero();
  HeroAbilitySources CollectAbilities() const;
  void Equip(const Ref<UserCharacterModel>& hero) const;

  Ref<IRepository> _stores;
};
