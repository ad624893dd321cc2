#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
struct UserPetEntity;
class UserPetModel;
class UserPetRepository;

/// Reads and changes the player's pets. Stored pets without a row are passed over and stay in the save.
class UserPetUseCase : public Object {
public:
  UserPetUseCase();

  /// Null for an empty slot (0) and for a pet of which the player never had a card.
  Ref<UserPetModel> GetModel(int32_t petId) const;
  /// Every pet of the game, by id.
  List<Ref<UserPetModel>> GetAll() const;
  /// What the obtained pets give to every hero.
  List<Ref<DataCharacterAbility>> GetAllCharacterAbilities() const;

  void Set(const Ref<UserPetEntity>& entity);
  /// Adds cards.
  void Add(int32_t petId, int32_t count);
  void Update(const Ref<UserPetModel>& model);

private:
  Ref<UserPetRepository> _repository;
};
