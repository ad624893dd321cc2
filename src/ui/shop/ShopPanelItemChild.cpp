#include "ui/shop/ShopPanelItemChild.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Color.h"
#include "engine/core/Palette.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/odds/TreasureGroupProbPopup.h"
#include "ui/shop/ShopCounter.h"
#include "ui/shop/ShopProcess.h"

void ShopPanelItemChild::Awake() { ButtonClickEventHelper::SetClickSound(_button); }

Observable<>& ShopPanelItemChild::OnClick() { return _button->OnClick(); }

Task<> ShopPanelItemChild::InitializeAsync(Ref<DataShop> data) {
  _data = data;
  UpdatePayIcon();

  const Ref<ShopMaster>& row = data->Master();
  _tickets.Dispose();
  if (row->TicketId > 0) {
    _tickets = App::Repository()->Item()->OnUpdate().Subscribe(this, [this](Ref<UserItemEntity> item) {
      if (item->ItemId == _data->Master()->TicketId) UpdatePayIcon();
    });
  }
  if (_icon && !data->Icon().empty()) UIExtension::LoadIcon(_icon, data);
  co_return;
}

void ShopPanelItemChild::ShowPayItem(int32_t itemId) {
  if (!_payIcon || std::exchange(_shownPayItem, itemId) == itemId) return;
  _payIcon->GetNode().SetActive(itemId > 0);
  if (itemId > 0) UIExtension::LoadIcon(_payIcon, New<DataItem>(itemId, 0));
}

void ShopPanelItemChild::UpdatePayIcon() {
  UIExtension::Set(_text, ShopProcessBase::ByTheHandful(_data)->Name());
  ShowPayItem(ShopCounter::ShowPrice(*_price, _payGround, _data).ItemId);
  if (_first2xRoot) _first2xRoot->SetActive(PurchaseDelivery::BringsFirstReward(*_data->Master()));
}

void ShopPanelItemChild::BuyComplete() {
  UpdatePayIcon();
  _subjectUpdate.Send();
}

void ShopPanelItemChildPayGacha::Awake() {
  ShopPanelItemChild::Awake();
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(
      this, [this] { return TreasureGroupProbPopup::OpenFor(_data->TargetId()); });
}

int32_t ShopPanelItemChildTimeSale::BoughtCount(const DataShop& slot) {
  return int32_t(std::ranges::count(PlaySession::CurrentUser()->TimeSaleItems().Items(), slot.ShopId()));
}

bool ShopPanelItemChildTimeSale::IsSoldOut(const DataShop& slot) {
  const Ref<ShopTimeSaleMaster>& offer = slot.TimeSaleMaster();
  return offer && BoughtCount(slot) >= std::max(1, offer->BuyCount);
}

void ShopPanelItemChildTimeSale::Awake() {
  ShopPanelItemChild::Awake();
  _rewardIconView->SetInjectButtonEvent([this] { return TouchBuys(); });
  _rewardIconView->OnTouch().Subscribe(this, [this] {
    if (TouchBuys()) _button->Click();
  });
}

bool ShopPanelItemChildTimeSale::TouchBuys() const {
  if (!_reward) return false;
  return _reward->ItemType() == E_ItemType::Equip ? _reward->IsShowTreasure() : _reward->ItemType() != E_ItemType::Item;
}

Task<> ShopPanelItemChildTimeSale::InitializeAsync(Ref<DataShop> data) {
  _data = data;
  const auto offer = data->TimeSaleMaster();
  _rewarded->SetActive(IsSoldOut(*data));
  UpdateRemainCount();
  UpdatePayIcon();
  _discountRoot->SetActive(offer->DiscountRate >= 1);
  UIExtension::Set(_discountText, E_Localize::DiscountFormat, offer->DiscountRate);

  _reward = ShopProcessBase::RewardsOf(*data)->RewardsForDisplay().Items().at(0);
  co_await _rewardIconView->InitializeAsync(_reward, {.AsChest = true});
  _rewardIconView->ShowRewardCount();
}

void ShopPanelItemChildTimeSale::UpdateRemainCount() {
  const auto& offer = _data->TimeSaleMaster();
  const int32_t bought = BoughtCount(*_data), left = offer->BuyCount - bought;
  _remainRoot->SetActive(offer->BuyCount >= 2 && (bought > 0 || offer->GroupKey != 0));
  UIExtension::Set(_remainText, left);
  _remainText->SetColor(left <= 0 ? Color{1, 0, 0, 1} : Palette::White);
}

void ShopPanelItemChildTimeSale::UpdatePayIcon() {
  ShopPanelItemChild::UpdatePayIcon();
  if (_data->PayType() == E_PayType::Free) UIExtension::Set(_price, E_Localize::ShopFree);
  if (_data->PayType() == E_PayType::Ads) _price->SetText("");
}

void ShopPanelItemChildTimeSale::BuyComplete() {
  ShopPanelItemChild::BuyComplete();
  UpdateRemainCount();
  _data->UpdatePayType(PlaySession::CurrentUser());
  UpdatePayIcon();
  _rewarded->SetActive(IsSoldOut(*_data));
  App::Firebase()->Event()->ShowAds("TimeSale_" + ToText(_reward->ItemType()));
}
