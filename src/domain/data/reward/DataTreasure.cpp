/*
 * Chooses the icon for a treasure and loads it on demand. The group id decides both where the icon
 * name comes from and which kind of icon is loaded: 0 means the item's own, anything else the
 * box's.
 */
#include "domain/data/reward/DataTreasure.h"

#include "base/util/IconLoader.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/item/ItemMaster.h"
#include "master/item/TreasureGroupMaster.h"

DataTreasure::DataTreasure(int32_t treasureGroupId) : _treasureGroupId(treasureGroupId) {
  auto rows = TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(treasureGroupId);
  // Group 0 may pass through here as well; the other constructor then replaces the borrowed icon
  // with the item's.
  if (rows.empty()) rows = TreasureGroupMaster::GetList();  // found before the tables lost its kind
  if (!rows.empty()) _icon = rows.First()->Icon;
}

DataTreasure::DataTreasure(const Ref<UserTreasureEntity>& treasure) : DataTreasure(treasure->TreasureId) {
  if (_treasureGroupId != 0) return;
  auto item = ItemMaster::Get(treasure->ItemId);
  _icon = item ? item->Icon : "";
}

const Ref<IconLoader>& DataTreasure::IconLoader() {
  // The leading `::` is needed because the method of the same name hides the class in this scope.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

Task<> DataTreasure::LoadIconAsync() {
  return IconLoader()->LoadAsync(_treasureGroupId != 0 ? "TreasureIcon" : "ItemIcon", _icon);
}
