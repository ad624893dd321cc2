#pragma once
#include "engine/core/List.h"

class DataAscendStatus;
class DataAscendUpgrade;
class DataBuffAds;
class DataMainSkill;
class DataVarkelUpgrade;
struct UserAscendCharacterEntity;
class UserAscendCharacterModel;
class UserAscendCharacterRepository;
class UserCharacterModel;
struct UserEquipSkill;
class UserMainSkillModel;

/// Keeps the hero as it stood at each of the last ascensions, and rebuilds it with the account's present bonuses.
/// A snapshot of a hero without a row gives no model, and stays in the save.
class UserAscendCharacterUseCase : public Object {
public:
  UserAscendCharacterUseCase();

  List<Ref<UserAscendCharacterModel>> GetAll() const;
  /// Null before the first ascension.
  Ref<UserAscendCharacterModel> GetLast() const;
  Ref<UserAscendCharacterModel> GetModel(int32_t uid) const;
  /// With the bonuses of another player's account.
  static Ref<UserAscendCharacterModel> GetModel(const Ref<UserAscendCharacterEntity>& entity,
                                                const List<Ref<DataAscendUpgrade>>& upgrades,
                                                const List<Ref<DataAscendStatus>>& ascendStatus,
                                                const List<Ref<DataVarkelUpgrade>>& varkelUpgrades,
                                                const List<Ref<UserEquipSkill>>& varkelAbilities,
                                                const List<Ref<DataBuffAds>>& buffs,
                                                const List<Ref<DataMainSkill>>& haveSkills);

  /// Takes a snapshot with the equipped main skills and the ids of all owned heroes. Besides it the newest
  /// `AscendCharacterRepositoryMaxCount` are kept.
  void Add(const Ref<UserCharacterModel>& characterModel, const List<Ref<UserMainSkillModel>>& skills,
           const List<int32_t>& hasCharacters);

private:
  void DropOldest();

  Ref<UserAscendCharacterRepository> _repository;
};
