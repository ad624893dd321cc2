#pragma once
#include "engine/core/List.h"

enum class E_ItemType : int32_t;
class DataRewardGroup;
class DataRewardItem;
class UserCharacterModel;
class UserDataModel;
class UserDataUseCase;
class UserEquipModel;
class UserEquipRuneUseCase;
class UserEquipUseCase;
struct UserTreasureEntity;

/// Puts rewards into the stores that own their kind, and with experience also the rewards of the levels that it brings.
/// Showing them is the caller's business. It is made for one reward or one batch.
class RewardUseCase : public Object {
public:
  /// In a battle both models are the battle's.
  RewardUseCase(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel);

  /// Gems of a purchase count as paid.
  enum class Origin { Earned, Bought };

  /// Each gives the uid of a new piece, hero or subscription, the id of an item, and 0 for the rest.
  uint32_t Apply(E_ItemType itemType, int32_t itemId, int64_t itemValue, int32_t seed = 0,
                 Origin origin = Origin::Earned);
  uint32_t Apply(const Ref<UserTreasureEntity>& treasure);
  uint32_t Apply(const Ref<DataRewardItem>& data, Origin origin = Origin::Earned);
  void Apply(const List<Ref<DataRewardItem>>& datas, Origin origin = Origin::Earned);

  /// These write the device's save afterwards, not the cloud's.
  void ApplyAndSave(const Ref<DataRewardItem>& data);
  void ApplyAndSave(const Ref<DataRewardGroup>& dataGroup, Origin origin = Origin::Earned);

private:
  uint32_t GiveEquip(int32_t equipId, int32_t seed);
  void PutOnWhereFree(const Ref<UserEquipModel>& equip);
  uint32_t GiveItem(int32_t itemId, int64_t count);
  uint32_t GiveHero(int32_t heroId);
  void GiveCards(int32_t skillId, int32_t count);
  void GiveEnergy(int32_t points);
  void GiveUserExp(int64_t amount);
  /// Grants what each of the account's levels above `preLevel` brings.
  void ProcessUserLevelUp(int32_t preLevel, int32_t currentLevel);
  void GiveToAccount(E_ItemType type, int64_t amount, Origin origin);

  List<uint32_t> _putOn;  // by this batch
  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _userCharacterModel;
  Ref<UserEquipUseCase> _equipUseCase;
  Ref<UserEquipRuneUseCase> _runeUseCase;
  Ref<UserDataUseCase> _userDataUseCase;
};
