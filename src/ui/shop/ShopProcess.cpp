#include "ui/shop/ShopProcess.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/treasure/ChestDraw.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "engine/core/Format.h"
#include "framework/util/SeedRandom.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"

namespace {
int64_t TicketsFor(const ShopMaster& row) {
  return row.TicketId > 0 ? New<UserItemUseCase>()->GetModel(row.TicketId)->Count() : 0;
}
}  // namespace

ShopProcessBase::Price ShopProcessBase::PriceOf(const DataShop& data) {
  const Ref<ShopMaster>& row = data.Master();
  if (row && row->TicketId > 0 && row->TicketCount > 0) {
    if (TicketsFor(*row) >= row->TicketCount) return {row->TicketId, row->TicketCount, true};
  }
  return {data.PriceItemId(), data.Price()};
}

Ref<DataShop> ShopProcessBase::ByTheHandful(Ref<DataShop> data) {
  constexpr int64_t ten = 10;  // have a row of their own
  const Ref<ShopMaster>& one = data->Master();
  if (!data->IsGacha() || data->CustomValue() != 1 || one->TicketCount != 1) return data;
  const int64_t tickets = TicketsFor(*one);
  if (tickets < 2 || tickets >= ten) return data;
  const auto chests = int32_t(tickets);
  auto several = New<ShopMaster>(*one);
  several->CustomValue = several->TicketCount = chests;
  several->price_value *= chests;
  auto handful = New<DataShop>(several);
  handful->Rename(Format("{0} ×{1}", data->Name(), chests));
  return handful;
}

Ref<DataRewardGroup> ShopProcessBase::RewardsOf(const DataShop& data) {
  const auto& offer = data.TimeSaleMaster();
  if (!offer) return New<DataRewardGroup>(data.TargetId());
  return offer->HideTreasure == 1 ? New<DataRewardGroup>(offer->RewardId, New<SeedRandom>(data.TimeSaleSeed()))
                                  : New<DataRewardGroup>(offer->RewardId);
}

Task<bool> ShopProcessBase::AskPayAsync() {
  if (_data->IsGacha()) {
    const E_ShopItemType kind = _data->ShopItemType();
    const bool showPayGem = kind == E_ShopItemType::PayEquipPack || kind == E_ShopItemType::PaySkillPack;
    auto chest = New<DataTreasure>(ChestDraw(_data->TargetId()).Chest->Data()->TreasureGroupId());
    co_return co_await OpenWindow<BuyConfirmPopup>(_data->Name(), _data->Desc(), chest, _price.ItemId, _price.Count,
                                                   showPayGem);
  }

  if (_data->PayType() == E_PayType::Ads || _data->PayType() == E_PayType::Free) co_return true;
  const auto group = RewardsOf(*_data);
  if (group->Rewards().empty()) co_return false;
  if (_data->PayType() == E_PayType::Purchase) co_return true;

  const bool isHero = _data->ShopItemType() == E_ShopItemType::Character;
  co_return co_await OpenWindow<BuyConfirmPopup>(_data->Name(), group->RewardsForDisplay(), _price.ItemId, _price.Count,
                                                 isHero ? _data->Desc() : "");
}

Task<bool> ShopProcessBase::PayAsync() {
  const auto pay = New<PayUseCase>(PlaySession::CurrentUser(), true);
  // The price of a time sale has grown with the player's world already; paying by its pay type would raise it again.
  const bool isGrown = _data->TimeSaleMaster() && _data->PayType() == E_PayType::CoinStage;
  if (_price.IsTicket || isGrown || _data->PayType() == E_PayType::Item)
    return pay->PayItemAsync(_price.ItemId, _price.Count);
  return pay->PayAsync(_data->PayType(), _price.Count);
}

bool ShopProcessBase::CheckNetwork() {
  if (ProjectUtil::IsNetworkable()) return true;
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
  return false;
}

bool ShopProcessBase::CheckSale() {
  if (_data->IsTime()) return true;
  PopupExtension::ShowOkText(App::Popup(), Localize::Get("ShopSaleOver")).Forget();
  return false;
}

Task<bool> ShopProcessBase::OpenAsync(bool asks) {
  if (asks && !co_await AskPayAsync()) co_return false;
  if (!CheckNetwork() || !CheckSale()) co_return false;
  co_return co_await PayAsync();
}

void ShopProcessBase::SendBuyShop() const {
  if (BattleManager::IsExist()) BattleManager::Instance()->SendBuyShop(_data);
}
