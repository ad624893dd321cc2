/*
 * Makes the item or the equipment of a planned drop; each getter first checks the type, so a
 * caller may try both.
 */
#include "domain/data/drop/DropInfo.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "master/define/ItemEnums.h"

Ref<DataItem> DropInfo::GetDataItem() const {
  return E_ItemType(ItemType) == E_ItemType::Item ? New<DataItem>(ItemId, 0) : nullptr;
}

Ref<DataEquip> DropInfo::GetDataEquip() const {
  return E_ItemType(ItemType) == E_ItemType::Equip ? DataEquip::Create(ItemId, ItemValue) : nullptr;
}
