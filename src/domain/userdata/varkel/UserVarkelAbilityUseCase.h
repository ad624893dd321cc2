#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
struct UserVarkelAbilityEntity;
class UserVarkelAbilityModel;
class UserVarkelAbilityRepository;

/// Reads and changes the sets of rolled hero abilities.
class UserVarkelAbilityUseCase : public Object {
public:
  UserVarkelAbilityUseCase();

  List<Ref<UserVarkelAbilityModel>> GetAll() const;
  /// Never null: a set that was never rolled is empty.
  Ref<UserVarkelAbilityModel> GetModel(int32_t index) const;
  /// What this set gives a hero at the present ability level.
  List<Ref<DataCharacterAbility>> GetOpenAbilities(int32_t index) const;

  /// Rises with the total level of the hero-point upgrades; 0 where the table of its steps is empty.
  int32_t GetAbilityLevel() const;
  /// How many positions of a set are open.
  int32_t GetUnlockAbilitySlot() const;

  void Set(const Ref<UserVarkelAbilityEntity>& entity);
  void Update(const Ref<UserVarkelAbilityModel>& model);

private:
  Ref<UserVarkelAbilityRepository> _repository;
};
