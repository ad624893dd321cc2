#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "engine/ui/lists/ScrollView.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/odds/TreasureGroupProbPopup.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"
#include "ui/shop/PackageListPopup.h"
#include "ui/shop/ShopPanel.h"
#include "ui/shop/SpecialShopPopup.h"
#include "ui/shop/passes/BuffAdsPopup.h"
#include "ui/shop/passes/EventPassPanel.h"
#include "ui/shop/passes/MonthlyFeePopup.h"

namespace {
void ShowShopAt(Driver& game, float position) {
  const auto shop = PanelManager::Instance()->GetPanel<ShopPanel>();
  game.Await(shop->InitializeAsync());
  game.Await(shop->ShowAsync());
  game.Find("main")->Get<ScrollView>()->SetVerticalPosition(position);
  game.Wait(0.1);
}

void ShowEventPass(Driver& game, int32_t key, int32_t points) {
  const auto pass = New<UserEventPassUseCase>()->GetAll().Find([key](auto& any) { return any->Key() == key; });
  pass->Set(points);
  pass->Reward(2, 0);
  game.Await(EventPassPanel::Open(pass));
}

List<Ref<DataShop>> ShopRowsOf(E_ShopItemType type) {
  return ShopMaster::GetList().Select([](auto& row) { return New<DataShop>(row); }).Where([type](auto& row) {
    return row->ShopItemType() == type;
  });
}
}  // namespace

void AddShopShows(Gallery& gallery) {
  gallery.Add("ShopPanel", [](Driver& game) { ShowShopAt(game, 1); });
  gallery.Add("ShopPanel-Chests", [](Driver& game) { ShowShopAt(game, 0.5f); });
  gallery.Add("ShopPanel-Poor", [](Driver& game) {
    auto user = PlaySession::CurrentUser();
    user->RemoveGem(user->Gem());
    ShowShopAt(game, 0.5f);
  });
  gallery.Add("ShopPanel-Doors", [](Driver& game) { ShowShopAt(game, 0); });
  gallery.Add("ShopPanel-Packages", [](Driver& game) {
    ShowShopAt(game, 1);
    game.Tap("packTab");
  });
  gallery.Add("ShopPackageListPopup", [](Driver& game) {
    const auto pack = New<DataShop>(4005);
    game.Open<PackageListPopup>(pack->Name(), pack->Desc(), New<DataRewardGroup>(pack->TargetId())->RewardsForDisplay(),
                                pack->LocalizePrice());
  });
  gallery.Add("MileageShopPopup",
              [](Driver& game) { game.Open<MileageShopPopup>(ShopRowsOf(E_ShopItemType::Mileage)); });
  gallery.Add("SpecialShopPopup", [](Driver& game) {
    ShopPanel::ShowMistrelShopPopup().Forget();
    game.Wait(1);
  });
  gallery.Add("ShopTreasureGroupProbPopup",
              [](Driver& game) { game.Open<TreasureGroupProbPopup>(List<int32_t>{1001, 1002, 1003}, 1); });
  gallery.Add("ShopTreasureProbDetailPopup", [](Driver& game) {
    game.Open<TreasureProbDetailPopup>("", 2101);
    game.Wait(1);
  });
  gallery.Add("ShopMonthlyFeePopup", [](Driver& game) {
    New<UserMonthlyFeeUseCase>()->Add(1);
    game.Open<MonthlyFeePopup>();
  });
  gallery.Add("ShopEventPassPanel", [](Driver& game) { ShowEventPass(game, 1, 340); });
  gallery.Add("ShopEventPassPanel-Adverts", [](Driver& game) { ShowEventPass(game, 4, 11000); });
  gallery.Add(
      "ShopBuffAdsPopup",
      [](Driver& game) {
        Starts::SkipStory(game);
        const auto buffs = BattleManager::Instance()->BuffManager();
        buffs->Models()[0]->Activate(App::Ntp()->UnixTime());
        buffs->Models()[0]->AddExp(100000);
        buffs->Models()[1]->AddExp(12);
        game.Open<BuffAdsPopup>(buffs);
      },
      Starts::LateBattle);
}
