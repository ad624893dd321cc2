/*
 * Lists what an upgrade needs, one row for each item, with the amount held beside the amount
 * needed. The rows are copies of a hidden pattern and are used again at the next call.
 */
#include "ui/kit/price/UpgradeMaterialView.h"

#include "domain/data/reward/DataItem.h"
#include "domain/rules/growth/UpgradeTable.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "engine/core/Format.h"
#include "master/define/Const.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> UpgradeMaterialViewItem::InitializeAsync(Ref<DataItem> item, int32_t needCount, int64_t currentCount) {
  UIExtension::LoadIcon(_icon, item);
  UIExtension::Set(_text, item->Name());
  // Held comes first: 30 of 50 needed reads 30/50.
  UIExtension::Set(_count, Format("{0}/{1}", currentCount, needCount));
  co_return;
}

Task<> UpgradeMaterialView::InitializeAsync(Ref<UserDataModel> user, Ref<UserItemUseCase> items,
                                            Ref<UpgradeTable> table) {
  const auto needs = table->GetNeedItemsForUI(user);
  for (size_t i = 0; auto& row : _materialCaches.Resize(_materialPrefab, needs.size())) {
    const NeedItem need = needs[i++];
    const int32_t id = need.Item->ItemId();
    // Coins are counted in the user model, all other materials among the items.
    co_await row->InitializeAsync(need.Item, need.NeedCount,
                                  id == Const::ITEM_ID_COIN ? user->Coin() : items->GetModel(id)->Count());
  }
}
