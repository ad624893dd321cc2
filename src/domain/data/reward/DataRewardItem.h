#pragma once
#include <string>

#include "engine/core/Ref.h"

enum class E_ItemType : int32_t;
class DataItem;
class SeedRandom;
class UserItemUseCase;
class UserMainSkillUseCase;
struct Item;
struct RewardMaster;
struct UserTreasureEntity;

/// One thing that the player can be given: a kind, what of that kind, and how much. A `Treasure` is a closed chest: it
/// is drawn when it is opened, which the grant does. From then on the reward is its content, with the chest beside it.
class DataRewardItem : public Object {
public:
  DataRewardItem(int32_t id, E_ItemType type, int64_t value, int32_t seed = 0);
  explicit DataRewardItem(const Ref<RewardMaster>& reward);
  DataRewardItem(const Ref<UserTreasureEntity>& treasure, bool showTreasure);
  DataRewardItem(E_ItemType type, int64_t value) : _itemType(type), _itemValue(value) {}
  DataRewardItem(E_ItemType type, int32_t itemId, int64_t value) : DataRewardItem(itemId, type, value) {}

  int32_t ItemId() const { return _itemId; }
  E_ItemType ItemType() const { return _itemType; }
  int64_t ItemValue() const { return _itemValue; }
  /// From which the thing is generated when it is granted.
  int32_t Seed() const { return _seed; }
  /// Of what the grant has made.
  uint32_t UidForRewarded() const { return _uidForRewarded; }
  /// The chest in which it lies or came, or null.
  const Ref<UserTreasureEntity>& TreasureData() const { return _treasureData; }
  /// Whether its cell shows the box instead of the content.
  bool IsShowTreasure() const { return _isShowTreasure; }

  void SetItemValue(int64_t count) { _itemValue = count; }
  void SetCountForDisplay(int64_t count) { _itemValue = count; }
  void SetRewardedUid(uint32_t uid) { _uidForRewarded = uid; }
  void ShowTreasure() { _isShowTreasure = true; }
  void HideTreasure() { _isShowTreasure = false; }
  bool IsClosedChest() const;
  /// Nothing happens to other rewards. Without a `random` the draw is unseeded.
  void OpenChest(const Ref<SeedRandom>& random = nullptr);
  /// Becomes the chest's content. Without a chest it stays as it is, and a `Treasure` grants nothing.
  void InitTreasure(const Ref<UserTreasureEntity>& treasure);

  /// Whether the present tables have what the grant would make. Cards and items wait in the save until theirs do.
  bool IsInTables() const;

  /// Of the box or the item. Pieces, skills, heroes, pets and subscriptions are named by their own descriptors.
  std::string Name() const;
  std::string Desc() const;
  /// Null for kinds that are neither item nor currency.
  Ref<DataItem> ConvertDataItem() const;
  bool IsItemForIcon() const;

  /// For the user log, with what the player holds afterwards as far as the use cases given can tell.
  Ref<Item> ToLogItem(const Ref<UserItemUseCase>& usecase, const Ref<UserMainSkillUseCase>& skillUseCase) const;

private:
  int32_t _itemId = 0;
  E_ItemType _itemType{};
  int64_t _itemValue = 0;
  int32_t _seed = 0;
  uint32_t _uidForRewarded = 0;
  Ref<UserTreasureEntity> _treasureData;
  bool _isShowTreasure = false;
};
