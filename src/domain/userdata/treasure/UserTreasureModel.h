/*
 * Gives read access to one box through a copy of its record, beside data built from the item's id.
 * `ToEntity` copies again, so changes to its result reach neither this model nor the store.
 */
#pragma once
#include "domain/userdata/treasure/UserTreasureEntity.h"

class DataItem;

/// A held box with the name and icon of the item inside it.
class UserTreasureModel : public Object {
public:
  explicit UserTreasureModel(const Ref<UserTreasureEntity>& entity);

  uint32_t Uid() const { return _entity.Uid; }
  int32_t TreasureId() const { return _entity.TreasureId; }
  int32_t ItemType() const { return _entity.ItemType; }
  int32_t ItemId() const { return _entity.ItemId; }
  int32_t Seed() const { return _entity.Seed; }
  int32_t ItemValue() const { return _entity.ItemValue; }
  const Ref<DataItem>& Data() const { return _data; }

  Ref<UserTreasureEntity> ToEntity() const { return New<UserTreasureEntity>(_entity); }

private:
  UserTreasureEntity _entity;
  Ref<DataItem> _data;
};
