#pragma once
#include "engine/core/List.h"
#include "master/define/ItemEnums.h"

class DataRewardGroup;
class DataRewardItem;
class UserCharacterModel;
class UserDataModel;
class UserDataUseCase;
class UserEquipRuneUseCase;
class UserEquipUseCase;
struct UserTreasureEntity;

/// Puts rewards into the stores that own their kind; showing them is the caller's business. It is made for one reward
/// or one batch. `autoSave` writes the device's save afterwards, never the cloud's.
class RewardUseCase : public Object {
public:
  /// In a battle both models are the battle's.
  RewardUseCase(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel);

  /// Each gives the uid of a new piece, hero or subscription, the id of an item, and 0 for the rest. Gems count as paid
  /// where `isPurchase` is set.
  uint32_t Apply(E_ItemType itemType, int32_t itemId, int64_t itemValue, int32_t seed = 0, bool isPurchase = false);
  uint32_t Apply(const Ref<UserTreasureEntity>& treasure, bool autoSave);
  uint32_t Apply(const Ref<DataRewardItem>& data, bool autoSave, bool isPurchase = false);

  /// Mind the order of the flags, which isn't that of a single reward.
  void Apply(const List<Ref<DataRewardItem>>& datas, bool isPurchase, bool autoSave);
  /// Always saves.
  void Apply(const Ref<DataRewardGroup>& dataGroup, bool isPurchase = false);

private:
  uint32_t GiveEquip(int32_t equipId, int32_t seed);
  uint32_t GiveItem(int32_t itemId, int64_t count);
  uint32_t GiveHero(int32_t heroId);
  void GiveCards(int32_t skillId, int32_t count);
  void GiveEnergy(int32_t points);
  void GiveToAccount(E_ItemType type, int64_t amount, bool isPurchase);
  void Save();

  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _userCharacterModel;
  Ref<UserEquipUseCase> _equipUseCase;
  Ref<UserEquipRuneUseCase> _runeUseCase;
  Ref<UserDataUseCase> _userDataUseCase;
};
