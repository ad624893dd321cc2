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
#include "domain/session/MaintenanceHold.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Log.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/ui/Box.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/TabButtonController.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/shop/ShopPanelItem.h"
#include "ui/shop/ShopPanelItemChild.h"
#include "ui/shop/ShopPanelPackageCarousel.h"
#include "ui/shop/ShopPurchases.h"
#include "ui/shop/SpecialShopPopup.h"
#include "ui/shop/TimeSales.h"

namespace {
constexpr int32_t packagesTab = 1;
constexpr float longPackageList = 1000;

List<Ref<DataShop>> AllShopRows() {
  return ShopMaster::GetList().Select([](auto& row) { return New<DataShop>(row); });
}

Task<> OpenSpecialShop(E_Localize title, E_Localize desc, E_Localize tip, List<Ref<DataShop>> rows,
                       int32_t mainItemId) {
  return OpenWindow<SpecialShopPopup>(Localize::Get(title), Localize::Get(desc), Localize::Get(tip),
                                      PlaySession::CurrentUser(), PlaySession::CurrentHero(), rows, mainItemId);
}
}  // namespace

ShopPanel::ShopPanel() = default;
ShopPanel::~ShopPanel() = default;

void ShopPanel::VisitFields(FieldVisitor& visitor) {
  BattlePanelBase::VisitFields(visitor);
  EACH(FIELDS_ONE, _free, _equip, _payEquip, _paySkill, _special, _pickupSkill, _gem, _coin, _timeSaleTime, _txtCoins,
       _txtGems, _limitedPackage, _package, _stepTemplate, _tabPackageNew, _characterIconView, _characterButton,
       _mileageButton, _payGemShopButton, _mistrelShopButton, _tradeshopButton, _mileageIcon, _tradeShopIcon,
       _tabController, _packageBtnUp, _packageBtnDown, _packageScrollRect, _mainScrollRect, _tutorialBoxEquip,
       _tutorialBoxSkill, _toMistrelShopButton)
}

List<Ref<DataShop>> ShopPanel::RowsOf(E_ShopItemType type) const {
  return _datas.Where([type](auto& row) { return row->ShopItemType() == type; });
}

Task<> ShopPanel::InitializeAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel) {
  SetIsInitialized(true);
  _userDataModel = userModel;
  _characterModel = characterModel;
  _datas = AllShopRows();
  _purchases = New<ShopPurchases>(userModel, characterModel, _datas);
  _timeSales = New<TimeSales>(userModel, _datas);
  _timeSales->TurnIfOver();

  InitializeTabs();
  _timeSaleTime->SetText(_timeSales->RemainTime());
  Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Tick(); });
  SellFrom(_package);
  SellFrom(_limitedPackage);
  co_await UpdateTimeSales(false);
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
  _tabPackageNew->SetActive(RowsOf(E_ShopItemType::Limited).Find(isNew) || RowsOf(E_ShopItemType::Step).Find(isNew));

  ButtonClickEventHelper::OnClickEvent(_packageBtnDown).Subscribe(this, [this] { ScrollPackages(-1); });
  ButtonClickEventHelper::OnClickEvent(_packageBtnUp).Subscribe(this, [this] { ScrollPackages(1); });
  _packageScrollRect->OnChange().Subscribe(this, [this](Vec2) { CheckPackageScroll(); });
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
  _items = {_free};
  for (auto& section : sections) {
    co_await section.View->InitializeAsync(section.Title, _userDataModel,
                                           RowsOf(section.Type).Where([](auto& row) { return row->IsShow(); }));
    _items.Add(section.View);
  }
  for (auto& section : _items) {
    section->OnClick().Subscribe(
        this, [this](Handle<ShopPanelItemChild> view) { return _purchases->BuyItem(view, view->Data(), false); });
  }
  _userDataModel->OnUpdateGem().Subscribe(this, [this](int32_t) {
    if (IsShow()) UpdatePrices();
  });
}

Task<> ShopPanel::InitializeDoorsAsync() {
  const auto door = [this](const Handle<Button>& button, bool isThere, std::function<Task<>()> open) {
    button->GetNode().SetActive(isThere);
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, std::move(open));
  };
  using enum E_ShopItemType;
  door(_characterButton, bool(OpenHeroSelect), [this] { return OpenHeroSelect(_userDataModel, _characterModel); });
  door(_mileageButton, true,
       [this] { return OpenWindow<MileageShopPopup>(_userDataModel, _characterModel, RowsOf(Mileage)); });
  door(_payGemShopButton, !RowsOf(PayGemShop).empty(), [this] {
    return OpenSpecialShop(E_Localize::PayGemShopTitle, E_Localize::PayGemShopDesc, E_Localize::PayGemShopTip,
                           RowsOf(PayGemShop), Const::ITEM_ID_PAY_GEM);
  });
  door(_tradeshopButton, !RowsOf(TradeShop).empty(), [this] {
    return OpenSpecialShop(E_Localize::TradeShopTitle, E_Localize::TradeShopDesc, E_Localize::TradeShopTip,
                           RowsOf(TradeShop), 0);
  });
  door(_mistrelShopButton, !RowsOf(MistrelShop).empty(), ShowMistrelShopPopup);
  UIExtension::SetActive(_toMistrelShopButton, !RowsOf(MistrelShop).empty());
  ButtonClickEventHelper::OnClickEvent(_toMistrelShopButton).Subscribe(this, [this] {
    _tabController->Toggle(0);
    MoveToMistrelShop();
  });

  UIExtension::LoadIcon(_mileageIcon, New<DataItem>(Const::ITEM_ID_MILEAGE, 0));
  if (std::string icon = GlobalConfigMaster::GetString(E_GlobalConfig::TradeShopIcon, "None"); icon != "None") {
    UIExtension::LoadItemIcon(_tradeShopIcon, icon);
  }
  _characterModel->OnChangeHero().Subscribe(this,
                                            [this] { return _characterIconView->InitiailzeAsync(_characterModel); });
  co_await _characterIconView->InitiailzeAsync(_characterModel);
}

Task<> ShopPanel::ShowMistrelShopPopup() {
  return OpenSpecialShop(
      E_Localize::MistrelShopTitle, E_Localize::MistrelShopDesc, E_Localize::MistrelShopTip,
      AllShopRows().Where([](auto& row) { return row->ShopItemType() == E_ShopItemType::MistrelShop; }),
      GlobalConfigMaster::GetInt(E_GlobalConfig::MistrelShopItemId, 50));
}

void ShopPanel::SellFrom(const Handle<ShopPanelPackageCarousel>& carousel) {
  carousel->Initialize();
  carousel->OnPressed().Subscribe(
      this, [this, carousel](Ref<ShopPackageCarouselData> shop) { return _purchases->OnClickPackage(carousel, shop); });
}

Task<> ShopPanel::OnShowAsync() {
  _package->InitPackage(E_ShopItemType::Package, RowsOf(E_ShopItemType::Package), *_userDataModel);
  _limitedPackage->InitPackage(E_ShopItemType::Limited, RowsOf(E_ShopItemType::Limited), *_userDataModel);
  FillSteps();
  UpdatePrices();
  if (std::exchange(_isUpdateTimeSale, false)) co_await IBattleProgress::Current().SaveToCloud();
  _tabController->Toggle(0);
  co_await BattlePanelBase::OnShowAsync();
  CheckPackageScroll();
  if (BattleManager::IsExist()) BattleManager::Instance()->SendShopOpen();
}

/// Each ladder of steps has a carousel of its own.
void ShopPanel::FillSteps() {
  const auto steps = RowsOf(E_ShopItemType::Step);
  List<int32_t> ladders;
  for (auto& step : steps) {
    if (!ladders.Contains(step->CustomValue())) ladders.Add(step->CustomValue());
  }
  for (size_t i = 0; i < ladders.size(); ++i) {
    if (i == _cacheStepCarousel.size()) {
      _cacheStepCarousel.Add(
          _stepTemplate->CopyTo(*_stepTemplate->Parent())->Find("strip")->Get<ShopPanelPackageCarousel>());
      SellFrom(_cacheStepCarousel[i]);
    }
    auto ladder = steps.Where([&](auto& step) { return step->CustomValue() == ladders[i]; }).Items();
    std::ranges::stable_sort(ladder, {}, [](auto& step) { return step->ShopId(); });
    _cacheStepCarousel[i]->InitPackage(E_ShopItemType::Step, List<Ref<DataShop>>(ladder), *_userDataModel);
  }
}

void ShopPanel::CheckPackageScroll() {
  const Box& list = _packageScrollRect->Content();
  const bool isLong =
      list.GetNode().Children().size() >= 3 && list.Size().y >= longPackageList && _packageScrollRect->Range().y > 0;
  const float position = _packageScrollRect->VerticalPosition();
  _packageBtnDown->GetNode().SetActive(isLong && position > 0.1f);
  _packageBtnUp->GetNode().SetActive(isLong && position < 0.9f);
}

void ShopPanel::ScrollPackages(float direction) {
  const float from = _packageScrollRect->VerticalPosition();
  const float step = _packageScrollRect->Range().y < longPackageList
                         ? 1
                         : GlobalConfigMaster::GetFloat(E_GlobalConfig::ShopPackageScrollStep, 0.5f);
  Tween(this, 0.2f,
        [this, from, way = direction * step](float t) {
          _packageScrollRect->SetNormalizedPosition({0, std::clamp(from + way * t, 0.f, 1.f)});
        })
      .On(Clock::Real)
      .OnEnd([this] { CheckPackageScroll(); });
}

void ShopPanel::MoveToMistrelShop() { ProjectUtil::ScrollToItem(_mistrelShopButton->GetNode(), *_mainScrollRect); }

void ShopPanel::PointAt(const Handle<ShopPanelItem>& section, const Handle<TutorialBox>& box,
                        Subscription& firstClick) {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::TutorialShopScrollReset, 1) == 1) {
    _mainScrollRect->ScrollTo({0, 0});
    _mainScrollRect->Reveal(*Box::Of(section->GetNode()), 24);
  }
  box->Play(3).Forget();
  firstClick = section->OnClick().Subscribe(this, [box](Handle<ShopPanelItemChild>) { box->Hide(); });
}

void ShopPanel::UpdatePrices() const {
  _txtCoins->SetText(Format("{0:N0}", _userDataModel->Coin()));
  _txtGems->SetText(Format("{0:N0}", _userDataModel->Gem()));
  for (auto& section : _items) {
    for (auto& row : section->Items()) row->UpdatePayIcon();
  }
}

void ShopPanel::Tick() {
  // An offer that the player is being asked about, or watches an advert for, must not turn into another.
  if (!_purchases->IsBuying() && _timeSales->TurnIfOver()) UpdateTimeSales(true).Forget();
  _timeSaleTime->SetText(_timeSales->RemainTime());
  if (IsShow()) UpdatePrices();
}

Task<> ShopPanel::UpdateTimeSales(bool isAuto) {
  try {
    const bool isDrawn = _timeSales->Fill();
    // Before the save is waited for: meanwhile the cells would show old offers and sell new ones.
    co_await _free->InitializeAsync(E_Localize::ShopTimeSale, _userDataModel, _timeSales->Slots().Copy());
    if (!isDrawn) co_return;

    const bool savesNow = !isAuto || (App::Firebase()->Remote()->GlobalInt()->DisableShopTimeSaleSave == 0 &&
                                      !MaintenanceHold::IgnoreMaintenance() && IsShow());
    if (savesNow)
      co_await (isAuto ? IBattleProgress::Current().SendToCloud() : IBattleProgress::Current().SaveToCloud());
    if (isAuto) _isUpdateTimeSale = true;
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    LogWarning(std::string("the time sale is left out: ") + error.what());
    _free->GetNode().SetActive(false);
  }
}
