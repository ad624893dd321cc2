/*
 * Ties an item id and count to its row, and builds the text keys from the id at each call.
 */
#include "domain/data/reward/DataItem.h"

#include "base/util/IconLoader.h"
#include "master/item/ItemMaster.h"
#include "master/text/Localize.h"

DataItem::DataItem(int32_t itemId, int64_t count) : _master(ItemMaster::Get(itemId)), _itemId(itemId), _count(count) {}

std::string DataItem::Name() const { return _master ? Localize::Get("ItemName_" + std::to_string(_itemId)) : ""; }

std::string DataItem::Desc() const { return _master ? Localize::Get("ItemDesc_" + std::to_string(_itemId)) : ""; }

std::string DataItem::Icon() const { return _master ? _master->Icon : ""; }

bool DataItem::IsHideInventory() const { return _master && _master->HideInventory == 1; }

const Ref<IconLoader>& DataItem::IconLoader() {
  // The method hides the class name here, hence the `::`.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

// Creates the loader if need be, so it may run before anybody asks for `IconLoader`.
Task<> DataItem::LoadIconAsync() { return IconLoader()->LoadAsync("ItemIcon", Icon()); }
