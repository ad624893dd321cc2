#pragma once
#include "engine/core/List.h"

class DataItem;
class UserItemModel;
class UserItemRepository;
struct UserItemEntity;
struct UserItemRefillEntity;

/// Reads and changes the player's items.
class UserItemUseCase : public Object {
public:
  UserItemUseCase();

  /// Those of which any are left.
  List<Ref<UserItemModel>> GetAll() const;
  /// Never null: an item that the player never had has count 0.
  Ref<UserItemModel> GetModel(int32_t itemId) const;
  /// What the player holds of whatever the item stands for, be it a currency or energy; 0 outside a battle.
  int64_t GetHasCount(const Ref<DataItem>& item) const;

  void Add(int32_t itemId, int64_t count);
  void Set(const Ref<UserItemEntity>& entity);
  void Update(const Ref<UserItemModel>& model);

  /// Never null; a new record isn't stored until it is set.
  Ref<UserItemRefillEntity> GetRefill(int32_t itemId) const;
  void Set(const Ref<UserItemRefillEntity>& entity);
  void Update(const Ref<UserItemRefillEntity>& entity) { Set(entity); }

private:
  Ref<UserItemRepository> _repository;
};
