/*
 * Sells ascend upgrades for items and can take them all back for gems. A click on a row goes
 * through `OfferAsync`, which asks how many levels, to `Upgrade`, which checks again, takes the
 * payment and raises the level. `AskResetAsync` goes the other way: it takes gems, sets the levels
 * back and hands out what they cost. Both then pass the new levels to the hero through
 * `UpdateHero` and rebuild the rows with `InitializeShop`, since prices and order may have
 * changed.
 */
#include "ui/ascension/AscendPopupShopView.h"

#include "base/App.h"
#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/ui/InterfaceTweens.h"
#include "framework/popup/PopupManager.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/GrowthEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/ascension/AscendUpgradeInfoPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"
#include "ui/kit/dialogs/BuyConfirmPaySlidePopup.h"
#include "ui/main/PanelManager.h"

void AscendShopPopupItem::Initialize(Ref<DataAscendUpgrade> data) {
  _data = std::move(data);
  _icon->SetSprite(AscendUpgradeTypeTable::Get()[_data->Type()]);
  UIExtension::Set(_name, _data->UpgradeInfo());
  _max->SetActive(_data->IsMaxLevel());
  // Without `PayInfo` there is no price to show, and the price view is left as it is.
  if (auto price = _data->PayInfo()) _payView->InitializeAsync(PlaySession::CurrentUser(), price).Forget();
}

Task<> AscendPopupShopView::InitializeAsync() {
  auto user = PlaySession::CurrentUser();
  UIExtension::LoadIcon(_clover_icon, New<DataItem>(ConstExtension::ConvertItemId(E_ItemType::AscendPoint), 0));
  UIExtension::Set(_txt_current_clover, user->AscendPoint());
  // A new total can change which prices are affordable, so the shown rows are filled again with
  // the data they already hold.
  user->OnUpdateAscendPoint().Subscribe(this, [this](int32_t total) {
    UIExtension::Set(_txt_current_clover, total);
    for (auto& row : _caches.Shown()) row->Initialize(row->Data());  // which prices are out of reach
  });

  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [] { return OpenWindow<AscendUpgradeInfoPopup>(New<UserAscendUpgradeUseCase>()->GetAll()); });
  UIExtension::SetActive(_btn_reset,
                         !_standsAlone && GlobalConfigMaster::GetInt(E_GlobalConfig::AscendUpgradeReset) == 1);
  ButtonClickEventHelper::OnClickEvent(_btn_reset).Subscribe(this, [this] { return AskResetAsync(); });
  return InitializeShop();
}

void AscendPopupShopView::OfferReset() {
  // One level above 0, in an upgrade or in a status, is enough to make a reset worthwhile.
  const auto upgrades = New<UserAscendUpgradeUseCase>();
  const auto isBought = [](auto& each) { return each->Level() > 0; };
  _btn_reset->SetInteractable(upgrades->GetAll().Find(isBought) || upgrades->GetAllStatus().Find(isBought));
}

Task<> AscendPopupShopView::InitializeShop() {
  OfferReset();
  int32_t places = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendUpgradeDisplayCount);
  auto upgrades = New<UserAscendUpgradeUseCase>()->GetAll().Select([](auto& upgrade) { return upgrade->Data(); });
  upgrades.SortBy([](auto& upgrade) { return upgrade->Order(); });
  // `places` goes down just for upgrades that can still be bought, because `&&` stops at a maxed
  // one. With 3 places and A, B (maxed), C, D, E in order, the offer is A, C, D, and B follows at
  // the end with the other maxed ones. The test changes `places`, so it has to run once for each
  // upgrade and in order.
  auto offer = upgrades.Where([&](auto& upgrade) { return !upgrade->IsMaxLevel() && places-- > 0; });
  offer.AddRange(upgrades.Where([](auto& upgrade) { return upgrade->IsMaxLevel(); }));

  auto rows = _caches.Resize(_template, offer.size());
  for (size_t i = 0; i < rows.size(); ++i) rows[i]->Initialize(offer[i]);
  // Rows are reused when the shop is rebuilt, and their subscriptions stay. With 3 rows at first
  // and 5 later, just the last two are wired; wiring all again would open several windows for one
  // click.
  for (; _wiredRows < rows.size(); ++_wiredRows) {
    rows[_wiredRows]->OnClick().Subscribe(this, [this, row = rows[_wiredRows]] { return OfferAsync(row); });
  }

  // A rebuild can come while the last fade is still running; two fades would both set the alpha.
  if (_fade) _fade->Kill();
  _canvasGroup->SetAlpha(0);
  _fade = FadeTo(_canvasGroup, 1, 0.2f).On(Clock::Real);
  return _fade->End();
}

Task<> AscendPopupShopView::OfferAsync(Handle<AscendShopPopupItem> row) {
  const Ref<DataAscendUpgrade> data = row->Data();
  if (data->IsMaxLevel()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::MaxAscendUpgrade).Forget();
  // Stays 0 if the player backs out of either window, and then nothing is bought.
  int32_t count = 0;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AscendUpgradeSelectCount) == 1) {
    count = co_await OpenWindow<BuyConfirmPaySlidePopup>(data, data);
  } else if (co_await OpenWindow<BuyConfirmPayPopup>(data, data->PayInfo())) {
    count = 1;
  }
  if (count > 0) co_await Upgrade(row, count);
}

Task<> AscendPopupShopView::Upgrade(Handle<AscendShopPopupItem> comp, int32_t count) {
  auto refuse = [](E_Localize reason) { PopupExtension::ShowOk(App::Popup(), reason).Forget(); };
  auto upgrades = New<UserAscendUpgradeUseCase>();
  // The model is fetched anew and all conditions are tested again, because time has passed in the
  // confirmation window and the row may show older data.
  auto upgrade = upgrades->GetModel(comp->Data()->Id());
  const Ref<DataAscendUpgrade> data = upgrade->Data();
  if (data->IsMaxLevel()) co_return refuse(E_Localize::MaxAscendUpgrade);
  // At level 7 of 10 a count of 3 passes and a count of 4 is refused.
  if (count < 1 || data->Level() + count > data->MaxLevel() || !data->PayInfo()) {
    co_return refuse(E_Localize::SYSTEM_ERROR_UNKNOWN);
  }
  // The range includes both ends: three levels from level 7 take the prices of 7, 8 and 9, hence
  // the - 1.
  auto price = count == 1 ? data->PayInfo()->PayItems()
                          : data->PayGroup()->GetPayItems(data->Level(), data->Level() + count - 1);
  // An empty price is refused, or the levels would be given away for nothing.
  if (price.empty()) co_return refuse(E_Localize::SYSTEM_ERROR_UNKNOWN);
  auto pay = New<PayUseCase>(PlaySession::CurrentUser(), false);
  if (Shortage::Stops(price, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_MATERIAL)) co_return;
  // The payment comes before the level is raised, so a failed one leaves the upgrade as it was.
  if (!co_await pay->PayAsync(price)) co_return refuse(E_Localize::SYSTEM_ERROR_UNKNOWN);

  upgrade->Upgrade(count);
  upgrades->Update(upgrade);
  UpdateHero();
  if (!_standsAlone) App::Sound()->PlaySe("se_upgrade");
  if (auto& battle = BattleManager::Instance()) battle->SendUpgradeAscend(upgrade->Level());
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseAscendShop, price, {upgrade->Id(), upgrade->Level()});
  // Saved after both the payment and the new level are in place, so that the save holds the two
  // together.
  New<RepositoryStoreLocal>()->UpdateWithSave();
  App::Firebase()->Event()->AscendUpgrade(data);
  InitializeShop().Forget();
}

void AscendPopupShopView::UpdateHero() {
  auto upgrades = New<UserAscendUpgradeUseCase>();
  PlaySession::CurrentHero()->UpdateAscendUpgrade(upgrades->GetAll(), upgrades->GetAllStatus());
}

Task<> AscendPopupShopView::AskResetAsync() {
  if (_isLock) co_return;
  // Holds the lock until the coroutine ends, through every early return and wait, so a second
  // press can't start another reset.
  const FlagScope asking(_isLock);
  auto user = PlaySession::CurrentUser();
  const auto points = SpentOnUpgrades().Find([](auto& spent) { return spent->ItemType() == E_ItemType::AscendPoint; });
  // Compares the refund with the room left under the cap. With a cap of 1000 and 900 in hand, a
  // refund of 150 exceeds the room of 100, and the reset is refused before any gems are taken.
  if (points && points->ItemValue() > GlobalConfigMaster::GetInt(E_GlobalConfig::MaxAscendPoint) - user->AscendPoint())
    co_return co_await PopupExtension::ShowOk(App::Popup(), "AscendResetTooManyPoints");
  const int32_t price = GlobalConfigMaster::GetInt(E_GlobalConfig::ResetAscendPointGem);
  if (Shortage::StopsGems(price)) co_return;
  // `&&` keeps the order: the gems are taken after a yes, and the levels are touched once the
  // payment has gone through.
  if (co_await PopupExtension::ShowYesNoText(App::Popup(),
                                             Localize::GetWithArgs(E_Localize::AskResetAscendUpgrade, price)) &&
      co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, price)) {
    auto refund = TakeLevelsBack();
    New<RewardUseCase>(user, PlaySession::CurrentHero())->Apply(refund);
    UpdateHero();
    New<UserLogUseCase>()->GetItem(E_LogEvent::AscendUpgradeReset, refund);
    InitializeShop().Forget();  // before the save: the old rows would sell at the old levels' prices meanwhile

    // The save follows the refund and the lowered levels, and the rewards are shown after it.
    co_await IBattleProgress::Current().SaveToCloud();
    co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), refund,
                                                       Localize::Get(E_Localize::ResetAscendUpgradeComplete), true);
  }
}

List<Ref<DataRewardItem>> AscendPopupShopView::SpentOnUpgrades() {
  List<Ref<DataRewardItem>> spent;
  for (auto& upgrade : New<UserAscendUpgradeUseCase>()->GetAll()) spent.AddRange(upgrade->GetUsedItems());
  // Several upgrades may have cost the same item. `AskResetAsync` looks at the first `AscendPoint`
  // entry alone, so the amounts have to be added up here.
  return ProjectUtil::Summed(spent);
}

List<Ref<DataRewardItem>> AscendPopupShopView::TakeLevelsBack() {
  auto upgrades = New<UserAscendUpgradeUseCase>();
  // Both refunds are read before the loops below, since they depend on levels that the resets take
  // away.
  auto refund = SpentOnUpgrades();
  if (const int64_t points = upgrades->GetReturnStatusPoint(); points > 0)
    refund.Add(New<DataRewardItem>(E_ItemType::Item, Ascension::StatusPointItem(), points));
  for (auto& upgrade : upgrades->GetAll()) {
    upgrade->Reset();
    upgrades->Update(upgrade);
  }
  for (auto& status : upgrades->GetAllStatus()) {
    status->Reset(1);
    upgrades->Update(status);
  }
  return refund;
}

Task<> AscendShopPopup::ShowAsync() {
  // Not awaited, so the window opens while the shop is still fading in.
  _shopView->InitializeAsync().Forget();
  return ShowUntilClosed(this, _btn_close);
}
