/*
 * Fills a grid with the player's items, one cell for each, and shows the two gem counts as
 * buttons. A press on a cell or a gem opens the detail window. When that window answers that the
 * player has left for the shop, this one closes too, by a click on its own close button.
 */
#include "ui/items/ItemInventoryPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/item/ItemMaster.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/kit/OpenWindow.h"

List<Ref<UserItemModel>> ItemInventoryPopup::Items() {
  auto items = New<UserItemUseCase>()->GetAll();
  items.AddRange(PlaySession::CurrentUser()->GetItemForInventory());
  return items.Where([](auto& item) { return !item->Data()->IsHideInventory(); });
}

Task<> ItemInventoryPopup::ShowAsync() {
  ShowGems();
  // Items without a master or with grade 0 get no cell. The master is tested first because the
  // grade is read through it.
  auto shown = Items().Where([](auto& item) { return item->Data()->Master() && item->Data()->Master()->Grade != 0; });
  // The minus sign puts high ParamInt values first, and the id settles ties: (2, id 7) becomes
  // (-2, 7) and comes before (0, id 3).
  shown.SortBy([](auto& item) { return std::pair(-item->Data()->Master()->ParamInt, item->ItemId()); });
  _empty->SetActive(shown.empty());
  // Resize answers as many cells as there are items, so the index stays within the list.
  for (size_t index = 0; auto cell : _caches.Resize(_template, shown.size())) {
    auto item = shown[index++];
    co_await cell->InitializeAsync(item);
    cell->OnClick().Subscribe(this, [this, cell, item] { return LookAtAsync(cell, item); });
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void ItemInventoryPopup::ShowGems() {
  const auto user = PlaySession::CurrentUser();
  const bool showsGems = GlobalConfigMaster::GetInt(E_GlobalConfig::ShowInventoryGem) == 1;
  // Paid gems show only above zero, whereas free gems show even at 0; the setting hides both.
  UIExtension::SetActive(_gemPay, showsGems && user->PayGem() > 0);
  UIExtension::SetActive(_gemFree, showsGems);
  UIExtension::Set(_txtGemPay, user->PayGem());
  UIExtension::Set(_txtGemFree, user->FreeGem());
  ButtonClickEventHelper::OnClickEvent(_gemPay).Subscribe(
      this, [user] { return OpenWindow<ItemDetailPopup>(New<DataItem>(Const::ITEM_ID_PAY_GEM, user->PayGem())); });
  ButtonClickEventHelper::OnClickEvent(_gemFree).Subscribe(
      this, [user] { return OpenWindow<ItemDetailPopup>(New<DataItem>(Const::ITEM_ID_GEM, user->FreeGem())); });
}

Task<> ItemInventoryPopup::LookAtAsync(Handle<ItemIconView> cell, Ref<UserItemModel> item) {
  const bool leaves = co_await OpenWindow<ItemDetailPopup>(item);
  // The cell may have gone while the detail window was open.
  if (!cell) co_return;
  // A usable item may have been spent meanwhile, so its cell is filled again from the store.
  if (item->Data()->Master()->ParamInt >= 1)
    cell->InitializeAsync(New<UserItemUseCase>()->GetModel(item->ItemId())).Forget();
  if (leaves) _btn_close->Click();
}
