#pragma once
#include "engine/core/Ref.h"

class DataItem;
struct Item;
struct UserItemEntity;

/// A working copy of what the player owns of one item; `UserItemUseCase::Update` stores it.
class UserItemModel : public Object {
public:
  explicit UserItemModel(const Ref<UserItemEntity>& entity);

  int32_t ItemId() const { return _itemId; }
  int64_t Count() const { return _count; }
  const Ref<DataItem>& Data() const { return _data; }

  /// The count never falls below 0.
  void Add(int64_t count);
  void Remove(int64_t count) { Add(-count); }

  Ref<UserItemEntity> ToEntity() const;
  /// For the user log: so many were used, and the present count is left.
  Ref<Item> ToLogItem(int64_t usedCount) const;

private:
  int32_t _itemId;
  int64_t _count;
  Ref<DataItem> _data;
};
