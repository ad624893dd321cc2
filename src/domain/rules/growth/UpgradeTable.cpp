/*
 * Turns the price columns of one master row into a list of materials, with the coins kept apart.
 */
#include "domain/rules/growth/UpgradeTable.h"

#include "domain/data/reward/DataItem.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"

UpgradeTable::UpgradeTable(const Ref<UnionLevelMaster>& master) : _needCoin(master->NeedCoin) {
  auto add = [this](int32_t itemId, int32_t count) {
    // Unused pairs leave no gap: with only pairs 1 and 3 filled, the list has two entries, in
    // column order.
    if (itemId != 0) _needItems.Add({New<DataItem>(itemId, 0), count});
  };
  add(master->NeedItem1, master->NeedItemCount1);
  add(master->NeedItem2, master->NeedItemCount2);
  add(master->NeedItem3, master->NeedItemCount3);
  add(master->NeedItem4, master->NeedItemCount4);
  add(master->NeedItem5, master->NeedItemCount5);
}

bool UpgradeTable::IsHaveItem(const Ref<UserItemUseCase>& use) const {
  return std::ranges::all_of(_needItems.Items(), [&](const NeedItem& need) {
    int32_t id = need.Item->ItemId();
    // A price may list coins among its materials too; that entry passes here whatever the player
    // holds. A price without materials is always met.
    return id == ConstExtension::ConvertItemId(E_ItemType::Coin) || use->GetModel(id)->Count() >= need.NeedCount;
  });
}

List<NeedItem> UpgradeTable::GetNeedItemsForUI(const Ref<UserDataModel>&) const {
  List<NeedItem> items;
  // With 500 coins and two materials the list has three entries, coins first; with 0 coins it has
  // just the two.
  if (_needCoin > 0) items.Add({New<DataItem>(ConstExtension::ConvertItemId(E_ItemType::Coin), 0), _needCoin});
  items.AddRange(_needItems);
  return items;
}
