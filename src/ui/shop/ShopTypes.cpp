/*
 * Registers the shop's components with the shared type registry and connects the shop to the
 * battle screen. The tab opens the shop panel, while the side buttons for buffs, monthly passes
 * and growth passes are added to their nodes as components.
 */
#include "ui/shop/ShopTypes.h"

#include "battle/root/BattleManager.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/AppEnums.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"
#include "ui/shop/PackageListPopup.h"
#include "ui/shop/ShopPackagePage.h"
#include "ui/shop/ShopPanel.h"
#include "ui/shop/ShopPanelItem.h"
#include "ui/shop/ShopPanelItemChild.h"
#include "ui/shop/ShopPanelPackageCarousel.h"
#include "ui/shop/SpecialShopPopup.h"
#include "ui/shop/passes/AdsBuffButton.h"
#include "ui/shop/passes/BuffAdsPopup.h"
#include "ui/shop/passes/EventPassListView.h"
#include "ui/shop/passes/EventPassPanel.h"
#include "ui/shop/passes/MonthlyFeePopup.h"
#include "ui/shop/passes/PassButtons.h"

void RegisterShopTypes() {
  auto& types = TypeRegistry::Shared();
  // A component class that is new to this folder needs its place in one of these lists to be
  // registered here.
  types.Add<ShopPanel, ShopPanelItem, ShopPanelItemGacha, ShopPanelItemChild, ShopPanelItemChildPayGacha,
            ShopPanelItemChildTimeSale>();
  types.Add<ShopPackagePage, ShopPackageSection, ShopPanelPackageCarousel, ShopPanelPackageCarouselItem,
            PackageListPopup, PackageListPopupItem>();
  types.Add<MileageShopPopup, SpecialShopPopup, SpecialShopPopupItem>();
  types.Add<BuffAdsPopup, BuffAdsPopupItem, AdsBuffButton, MonthlyFeePopup, MonthlyFeePopupItem,
            MonthlyFeePopupItemSkill>();
  types.Add<EventPassPanel, EventPassListView, EventPassListViewItem, EventPassListViewItemChild>();
}

void WireShop(BattleUI& ui) {
  // Initialisation is awaited before the first showing; once the panel reports itself initialised,
  // later visits go straight to ShowAsync.
  ui.Tabs().Wire<ShopPanel>(E_CommonMenu::Shop, [](Handle<ShopPanel> panel) -> Task<> {
    if (!panel->IsInitialized()) co_await panel->InitializeAsync();
    co_await panel->ShowAsync();
  });

  ui.Side("buffs").GetNode().Add<BuffAdsButton>()->Initialize(ui.Battle()->BuffManager());
  ui.Side("monthly").GetNode().Add<SideMonthlyButtonView>()->InitializeAsync().Forget();
  // Kept in a handle because the subscription below calls it again after a battle posts. The other
  // two buttons need nothing further from here.
  const Handle<SideGrowEventPassButtonView> growth = ui.Side("growth").GetNode().Add<SideGrowEventPassButtonView>();
  growth->InitializeAsync().Forget();
  ui.OnBattlePost().Subscribe(&ui, [growth] { growth->CheckNew(); });
}
