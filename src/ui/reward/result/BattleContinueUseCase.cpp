/*
 * Runs one offer to continue: it opens the popup, waits for the choice, takes the price and
 * answers with the hit points. The popup only reports the wish; paying and logging happen here
 * once the choice is in. A result of 0 covers having nothing to pay with, giving up and a failed
 * payment alike.
 */
#include "ui/reward/result/BattleContinueUseCase.h"

#include "base/App.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "ui/reward/result/BattleContinuePopup.h"

namespace {
constexpr E_LogEvent continueEvent = E_LogEvent::UseBattleContinue;

/// Ends with the choice, while the window is still hiding; without one when it has gone.
Task<std::optional<E_PayType>> ChoiceIn(const Handle<BattleContinuePopup>& popup, const Object* owner) {
  // A choice is sent before the hiding begins, so it gets here ahead of the empty answer; the
  // first of the two has to count.
  Completion<std::optional<E_PayType>> choice;
  popup->OnContinue().Subscribe(owner, [choice](E_PayType way) { choice.Set(way); });
  popup->OnHideComplete().Subscribe(owner, [choice] { choice.Set(std::nullopt); });
  return choice.Wait();
}

/// Takes and logs the price; where that fails, it answers what to tell the player.
Task<std::optional<E_Localize>> PayToContinue(E_PayType way, Ref<UserDataModel> user, Ref<UserItemModel> item,
                                              int32_t playTime) {
  auto pay = New<PayUseCase>(user, false);
  auto log = New<UserLogUseCase>();
  if (way == E_PayType::Gem) {
    const int32_t price = BattleContinueUseCase::GemPrice();
    // The gems in hand are checked first, so that too few fail without a call to pay.
    if (user->Gem() < price || !co_await pay->PayAsync(way, price)) co_return E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM;
    log->UseItem(continueEvent, E_ItemType::Gem, price, user->Gem(), {playTime});
  } else if (way == E_PayType::Item) {
    if (!co_await pay->PayItemAsync(item->ItemId(), 1)) co_return E_Localize::SYSTEM_ERROR_NOT_ENOUGH_ITEM;
    // Only after the payment has gone through; the log then gets the item after this removal.
    item->Remove(1);
    log->UseItem(continueEvent, 1, item, {playTime});
  } else {
    if (!co_await pay->PayAsync(way, 1)) co_return E_Localize::SYSTEM_ERROR_NOT_COMPLETE_ADS;
    log->Log(continueEvent, {playTime});
  }
  co_return std::nullopt;
}
}  // namespace

Task<int32_t> BattleContinueUseCase::ContinueAsync(Ref<DataWorld> dataWorld, Ref<UserDataModel> userDataModel,
                                                   bool showAds, int32_t playTime, int32_t remainSec) {
  auto item = New<UserItemUseCase>()->GetModel(GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueItemId));
  // Without an advert, enough gems or an item there is nothing to offer, so no window opens.
  if (!showAds && userDataModel->Gem() < GemPrice() && item->Count() == 0) co_return 0;

  auto popup = co_await App::Popup()->CreateAsync<BattleContinuePopup>();
  // Subscribed before the window is shown, so that no choice slips by.
  auto choice = ChoiceIn(popup, this);
  const bool isRaid = dataWorld->WorldType() == E_WorldType::Raid;
  const int32_t countdown = isRaid ? GlobalConfigMaster::GetInt(E_GlobalConfig::RaidGameOverCountDown) : 10;
  // Not awaited, so that payment can start on the choice rather than after the hiding. The
  // countdown gives up by itself only in a raid.
  popup->ShowAsync(userDataModel, item, showAds, remainSec, countdown, isRaid).Forget();

  const std::optional<E_PayType> way = co_await choice;
  if (!way) co_return 0;
  const std::optional<E_Localize> failure = co_await PayToContinue(*way, userDataModel, item, playTime);
  if (!failure) co_return HpFor(*way);
  co_await PopupExtension::ShowOk(App::Popup(), *failure);
  co_return 0;
}

int32_t BattleContinueUseCase::GemPrice() { return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueGem); }

// The popup shows these same values, so the promise and the grant agree. A setting of 0 would look
// to the caller like not continuing.
int32_t BattleContinueUseCase::HpFor(E_PayType way) {
  switch (way) {
    case E_PayType::Gem: return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueHpGem);
    case E_PayType::Item: return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueHpItem);
    case E_PayType::Ads: return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueHpAds);
    default: return 0;
  }
}
