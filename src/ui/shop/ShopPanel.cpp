/*
 * Runs the shop's panel. InitializeAsync builds the rows once, shares them with ShopPurchases and
 * TimeSales, and connects tabs, sections and doors. Each opening passes through OnShowAsync, which
 * refills the packages and calls Renew. Renew also runs every second and is where a finished time
 * sale gives way to the next. Prices are redrawn there and when the gems change, both only while
 * the panel is shown.
 */
#include "ui/shop/ShopPanel.h"

#include "base/App.h"
#include "base/motion/ProjectUtilScene.h"
#include "base/screen/TutorialBox.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/ui/Box.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/TabButtonController.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/shop/ShopPackagePage.h"
#include "ui/shop/ShopPanelItem.h"
#include "ui/shop/ShopPanelItemChild.h"
#include "ui/shop/ShopPurchases.h"
#include "ui/shop/SpecialShopPopup.h"
#include "ui/shop/TimeSales.h"

namespace {
constexpr int32_t packagesTab = 1;

// Makes a new DataShop for each master row at each call, so the lists of two calls share no
// objects.
List<Ref<DataShop>> AllShopRows() {
  return ShopMaster::GetList().Select([](auto& row) { return New<DataShop>(row); });
}

Task<> OpenSpecialShop(E_Localize title, E_Localize desc, E_Localize tip, List<Ref<DataShop>> rows,
                       int32_t mainItemId) {
  return OpenWindow<SpecialShopPopup>(Localize::Get(title), Localize::Get(desc), Localize::Get(tip), rows, mainItemId);
}
}  // namespace

// The header only declares types such as TimeSales and ShopPurchases. Here they are complete,
// which creating and destroying their owners may need.
ShopPanel::ShopPanel() = default;
ShopPanel::~ShopPanel() = default;

void ShopPanel::VisitFields(FieldVisitor& visitor) {
  BattlePanelBase::VisitFields(visitor);
  // A field that is added to the header has to be added here too, or the visitor won't meet it.
  EACH(FIELDS_ONE, _free, _equip, _payEquip, _paySkill, _special, _pickupSkill, _gem, _coin, _timeSaleTime, _packages,
       _tabPackageNew, _characterIconView, _characterButton, _mileageButton, _payGemShopButton, _mistrelShopButton,
       _tradeshopButton, _mileageIcon, _tradeShopIcon, _tabController, _mainScrollRect, _tutorialBoxEquip,
       _tutorialBoxSkill, _toMistrelShopButton)
}

List<Ref<DataShop>> ShopPanel::RowsOf(E_ShopItemType type) const {
  return _datas.Where([type](auto& row) { return row->ShopItemType() == type; });
}

Task<> ShopPanel::InitializeAsync() {
  SetIsInitialized(true);
  _datas = AllShopRows();
  _purchases = New<ShopPurchases>(_datas);
  _timeSales = New<TimeSales>(_datas);
  // Settles which offers are current before anything reads the remaining time or fills the
  // section.
  _timeSales->TurnIfOver();

  InitializeTabs();
  _timeSaleTime->SetText(_timeSales->RemainTime());
  // Renew uses both _purchases and _timeSales, so the clock starts only after they exist. It may
  // already tick while the steps below are awaited.
  Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Renew(); });
  co_await UpdateTimeSales();
  co_await InitializeSectionsAsync();
  co_await InitializeDoorsAsync();
  GetNode().SetActive(false);
}

void ShopPanel::InitializeTabs() {
  _tabController->Toggle(0);
  _tabController->OnTab().Subscribe(this, [this](int32_t tab) {
    if (tab == packagesTab) _tabPackageNew->SetActive(false);
  });
  const auto isNew = [](auto& row) { return row->IsNew(); };
  // Worked out once, from limited and step packages; a new row of the plain Package type doesn't
  // light the mark. The first visit to the tab puts it out.
  _tabPackageNew->SetActive(RowsOf(E_ShopItemType::Limited).Find(isNew) || RowsOf(E_ShopItemType::Step).Find(isNew));
}

Task<> ShopPanel::InitializeSectionsAsync() {
  struct Section {
    Handle<ShopPanelItem> View;
    E_Localize Title;
    E_ShopItemType Type;
  };
  const Section sections[] = {{_equip, E_Localize::ShopEquipPack, E_ShopItemType::EquipPack},
                              {_payEquip, E_Localize::ShopPayEquipPack, E_ShopItemType::PayEquipPack},
                              {_paySkill, E_Localize::ShopPaySkillPack, E_ShopItemType::PaySkillPack},
                              {_special, E_Localize::ShopSpecialPack, E_ShopItemType::SkillPack},
                              {_pickupSkill, E_Localize::ShopPickupSkillPack, E_ShopItemType::PickupSkillPack},
                              {_gem, E_Localize::ShopGemPack, E_ShopItemType::Gem},
                              {_coin, E_Localize::ShopCoinPack, E_ShopItemType::Coin}};
  // The time sale joins the list so that it shares the click handler and the price updates below.
  // Its rows come from UpdateTimeSales, which is why the table of sections leaves it out.
  _items = {_free};
  for (auto& section : sections) {
    // IsShow is asked here, once. A row that is hidden now doesn't enter its section later.
    co_await section.View->InitializeAsync(section.Title,
                                           RowsOf(section.Type).Where([](auto& row) { return row->IsShow(); }));
    _items.Add(section.View);
  }
  for (auto& section : _items) {
    section->OnClick().Subscribe(this, [this](Handle<ShopPanelItemChild> view) {
      // Tickets have no other use: one touch opens what they pay for.
      return _purchases->BuyItem(view, view->Data(), ShopProcessBase::PriceOf(*view->Data()).IsTicket);
    });
  }
  PlaySession::CurrentUser()->OnUpdateGem().Subscribe(this, [this](int32_t) {
    // A hidden panel can skip this, since Renew redraws the prices once it is shown.
    if (IsShow()) UpdatePrices();
  });
}

Task<> ShopPanel::InitializeDoorsAsync() {
  // Whether a door is there is settled once, here. The lambdas that call RowsOf do so at each
  // touch, so they hand over a freshly filtered list.
  const auto door = [this](const Handle<Button>& button, bool isThere, std::function<Task<>()> open) {
    button->GetNode().SetActive(isThere);
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, std::move(open));
  };
  using enum E_ShopItemType;
  door(_characterButton, true, []() -> Task<> { co_await OpenWindow<CharacterSelectPopup>(); });
  door(_mileageButton, true, [this] { return OpenWindow<MileageShopPopup>(RowsOf(Mileage)); });
  door(_payGemShopButton, !RowsOf(PayGemShop).empty(), [this] {
    return OpenSpecialShop(E_Localize::PayGemShopTitle, E_Localize::PayGemShopDesc, E_Localize::PayGemShopTip,
                           RowsOf(PayGemShop), Const::ITEM_ID_PAY_GEM);
  });
  door(_tradeshopButton, !RowsOf(TradeShop).empty(), [this] {
    return OpenSpecialShop(E_Localize::TradeShopTitle, E_Localize::TradeShopDesc, E_Localize::TradeShopTip,
                           RowsOf(TradeShop), 0);
  });
  // Two buttons lead to the same shop, so they share one condition and one handler.
  door(_mistrelShopButton, !RowsOf(MistrelShop).empty(), ShowMistrelShopPopup);
  door(_toMistrelShopButton, !RowsOf(MistrelShop).empty(), ShowMistrelShopPopup);

  UIExtension::LoadIcon(_mileageIcon, New<DataItem>(Const::ITEM_ID_MILEAGE, 0));
  // The text "None" leaves the image as the layout has it.
  if (std::string icon = GlobalConfigMaster::GetString(E_GlobalConfig::TradeShopIcon); icon != "None") {
    UIExtension::LoadItemIcon(_tradeShopIcon, icon);
  }
  co_await _characterIconView->FollowAsync(PlaySession::CurrentHero());
}

Task<> ShopPanel::ShowMistrelShopPopup() {
  // A static method has no _datas to filter, so the rows are built anew from the master list.
  return OpenSpecialShop(
      E_Localize::MistrelShopTitle, E_Localize::MistrelShopDesc, E_Localize::MistrelShopTip,
      AllShopRows().Where([](auto& row) { return row->ShopItemType() == E_ShopItemType::MistrelShop; }),
      GlobalConfigMaster::GetInt(E_GlobalConfig::MistrelShopItemId));
}

Task<> ShopPanel::OnShowAsync() {
  _packages->Fill(_datas, _purchases);
  Renew();
  _tabController->Toggle(0);
  co_await BattlePanelBase::OnShowAsync();
  // The buttons depend on the content's size and scroll range, so they are judged again after the
  // base has shown the panel.
  _packages->CheckPackageScroll();
  // The shop can also be open where no battle exists, and then there is nobody to tell.
  if (BattleManager::IsExist()) BattleManager::Instance()->SendShopOpen();
}

void ShopPanel::MoveToMistrelShop() { ProjectUtil::ScrollToItem(_mistrelShopButton->GetNode(), *_mainScrollRect); }
void ShopPanel::MoveToTradeShop() { ProjectUtil::ScrollToItem(_tradeshopButton->GetNode(), *_mainScrollRect); }

void ShopPanel::PointAt(const Handle<ShopPanelItem>& section, const Handle<TutorialBox>& box,
                        Subscription& firstClick) {
  // With the setting at 1 the list returns to its start first, so Reveal begins from the same
  // place however far the player had scrolled. Otherwise the list stays where it is.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::TutorialShopScrollReset) == 1) {
    _mainScrollRect->ScrollTo({0, 0});
    _mainScrollRect->Reveal(*Box::Of(section->GetNode()), 24);
  }
  box->Play(3).Forget();
  // A click on any item of the section hides the box, since the handler doesn't look at which one
  // it was. The subscription is kept in a member of the panel and so outlasts this call.
  firstClick = section->OnClick().Subscribe(this, [box](Handle<ShopPanelItemChild>) { box->Hide(); });
}

void ShopPanel::UpdatePrices() const {
  for (auto& section : _items) {
    for (auto& row : section->Items()) row->UpdatePayIcon();
  }
}

// The order of the test matters: TurnIfOver changes the offers, so it may be called only when
// nothing is being bought. If a sale ends during a purchase, the first call of Renew after that
// purchase turns it.
void ShopPanel::Renew() {
  // An offer that the player is being asked about, or watches an advert for, must not turn into another.
  if (!_purchases->IsBuying() && _timeSales->TurnIfOver()) {
    // Raised here and lowered again below if the panel is shown. So the flag stays up only for a
    // sale that turned while the shop was hidden.
    App::NewFlag()->SetTimeSaleNew(true);
    // Renew is a plain callback and can't wait. Nothing is lost by that, as UpdateTimeSales
    // handles its own errors.
    UpdateTimeSales().Forget();
  }
  _timeSaleTime->SetText(_timeSales->RemainTime());
  if (!IsShow()) return;
  App::NewFlag()->SetTimeSaleNew(false);
  UpdatePrices();
}

Task<> ShopPanel::UpdateTimeSales() {
  try {
    // Fill tells whether it drew new offers. If it didn't, the section is still filled, but there
    // is nothing new to save.
    const bool isDrawn = _timeSales->Fill();
    co_await _free->InitializeAsync(E_Localize::ShopTimeSale, _timeSales->Slots().Copy());
    if (!isDrawn) co_return;
    // Who only looks at the shop needs no network for it: the device has the offers.
    const bool sends = App::Firebase()->Remote()->GlobalInt()->DisableShopTimeSaleSave == 0;
    (sends ? IBattleProgress::Current().SendToCloud() : IBattleProgress::Current().SaveInPassing()).Forget();
  } catch (const Cancelled&) {
    // Passed on, so that whoever awaits this stops as well. Handled like an error, it would hide
    // the section and let InitializeAsync carry on.
    throw;
  } catch (const std::exception& error) {
    LogWarning(std::string("the time sale is left out: ") + error.what());
    // A failure costs only this section: the exception ends here, and InitializeAsync goes on to
    // the other sections and the doors.
    _free->GetNode().SetActive(false);
  }
}
