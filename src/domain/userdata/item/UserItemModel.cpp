/*
 * Lets an item's count be changed apart from its stored record, and turns the outcome into a new
 * record for the save or an entry for the log.
 */
#include "domain/userdata/item/UserItemModel.h"

#include "domain/data/reward/DataItem.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/log/Item.h"
#include "master/define/ItemEnums.h"

UserItemModel::UserItemModel(const Ref<UserItemEntity>& entity)
    : _itemId(entity->ItemId), _count(entity->Count), _data(New<DataItem>(_itemId, _count)) {}

void UserItemModel::Add(int64_t count) {
  _count = std::max<int64_t>(0, _count + count);
  // `Data()` hands this object out, so it has to follow the count.
  _data->Update(_count);
}

Ref<UserItemEntity> UserItemModel::ToEntity() const { return New<UserItemEntity>(_itemId, _count); }

Ref<Item> UserItemModel::ToLogItem(int64_t usedCount) const {
  return New<Item>(int32_t(E_ItemType::Item), _itemId, usedCount, _count);
}
