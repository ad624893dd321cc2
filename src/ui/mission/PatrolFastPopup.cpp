/*
 * Sells a fixed span of patrol rewards, for gems or for an advert. Both buttons go through
 * PressAsync, which runs the payment it is given, grants the reward if that succeeded, and fills
 * the window anew. InitializeAsync draws the rewards and keeps them in _rewardItems, so that
 * RewardAsync grants the same items the player saw. While _processReward is set, further presses
 * are dropped and a new day doesn't refill the window.
 */
#include "ui/mission/PatrolFastPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "engine/core/Palette.h"
#include "engine/ui/widgets/Image.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"

namespace {

int32_t FastPatrolMinutes() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastMin); }
int32_t AdvertPatrolLimit() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolAdLimitCount); }

/// After so many on the same day.
int32_t FastPatrolPrice(int32_t before) {
  // The second patrol costs the base price, and each later one a step more. With a base of 50 and
  // a step of 20, before = 1 gives 50 and before = 3 gives 50 + 20 * 2 = 90.
  if (before == 0) return 0;
  return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastGem) +
         GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastGemAdd) * (before - 1);
}

int32_t FastPatrolPrice() { return FastPatrolPrice(PlaySession::CurrentUser()->PatrolFastCount()); }

std::string PatrolsLeftText(int32_t limit, int32_t left) {
  return limit < 1 ? "" : Localize::GetWithArgs(E_Localize::PatrolRemainCountFormat, left);
}

// Doesn't wait for the message to be closed. It gives false so that a payment can refuse and
// return in one statement.
bool RefusePatrol(E_Localize why) {
  PopupExtension::ShowOk(App::Popup(), why).Forget();
  return false;
}

}  // namespace

// Worked out anew at each call, from the configured count and what the account's skills add, so it
// can change while the window is open.
int32_t PatrolFastPopup::GetFastLimitCount() {
  const auto subscriptions = New<AccountSkillManager>();
  subscriptions->Renew();
  return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastLimitCount) + subscriptions->PatrolFast();
}

int32_t PatrolFastPopup::GetFastRemainCount() {
  // A monthly pass that adds some may have ended since they were used.
  return std::max(0, GetFastLimitCount() - PlaySession::CurrentUser()->PatrolFastCount());
}

Task<> PatrolFastPopup::ShowAsync() {
  co_await InitializeAsync();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  ButtonClickEventHelper::OnClickEvent(_btn_fastRewrad).Subscribe(this, [this] {
    return PressAsync(&PatrolFastPopup::PayWithGemsAsync);
  });
  ButtonClickEventHelper::OnClickEvent(_btn_adReward).Subscribe(this, [this] {
    return PressAsync(&PatrolFastPopup::PayWithAdvertAsync);
  });
  // A refill during a payment would swap _rewardItems, and the player would get other items than
  // those paid for.
  PlaySession::CurrentUser()->OnNewDay().Subscribe(this, [this] {
    if (!_processReward) InitializeAsync().Forget();  // or else at the end of that
  });
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> PatrolFastPopup::InitializeAsync() {
  const auto user = PlaySession::CurrentUser();
  const int32_t advertsLeft = AdvertPatrolLimit() - user->PatrolAdCount(), fastLeft = GetFastRemainCount();
  const bool offersAdverts = GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolFastAd) == 1;
  UIExtension::Set(_remainAdCount, PatrolsLeftText(AdvertPatrolLimit(), advertsLeft));
  UIExtension::Set(_remainFastCount, PatrolsLeftText(GetFastLimitCount(), fastLeft));
  _btn_adReward->GetNode().Parent()->SetActive(offersAdverts && advertsLeft > 0);
  // PayWithAdvertAsync turns this off before the advert plays, so after an unpaid one it has to
  // come back here.
  _btn_adReward->SetInteractable(true);
  _btn_fastRewrad->SetInteractable(fastLeft > 0);
  // The button has three states: free when none is used yet, a price when some are used and some
  // are left, and a text that none is left.
  const bool costsGems = user->PatrolFastCount() > 0 && fastLeft > 0;
  std::string tip = Localize::GetWithArgs(E_Localize::PatrolFastTip, TimeOut(FastPatrolMinutes()));
  if (user->PatrolFastCount() == 0 && fastLeft > 1)  // or else "Free" and "2 left" promise two
    tip += "\n" + Format(Localize::Get("PatrolFastNextPrice"), FastPatrolPrice(1));
  UIExtension::Set(_desc, tip);
  UIExtension::Set(_txtReward, Localize::Get(fastLeft > 0 ? "PatrolFastButtonFree" : "PatrolFastNoneLeft"));
  UIExtension::SetActive(_txtReward, !costsGems);
  UIExtension::SetActive(_price, costsGems);
  if (costsGems) _price->Show(Const::ITEM_ID_GEM, FastPatrolPrice());
  _btn_fastRewrad->Get<Image>()->SetColor(costsGems ? Palette::Pay : Palette::Yes);

  // Each patrol paid here raises one of the counts and so changes the seed, while a mere reopening
  // keeps it. After 2 on the gem button and 1 by advert, it is the start of the patrol plus 3.
  const int64_t seed = user->PatrolTs() + user->PatrolFastCount() + user->PatrolAdCount();
  // Not awaited yet: the view sets its items before its first co_await, so they can be read on the
  // next line while the cells are still filling.
  auto filling = _rewards->InitializeAsync(FastPatrolMinutes(), seed);
  _rewardItems = _rewards->Items();
  return filling;
}

Task<> PatrolFastPopup::PressAsync(Payment payment) {
  if (_processReward) co_return;
  const FlagScope pressed(_processReward);
  // Whether the window still exists isn't asked before the reward, as the price has been taken by
  // then. Only the refill below depends on it.
  if (co_await (this->*payment)()) co_await RewardAsync();
  if (!IsDestroyed()) co_await InitializeAsync();  // also unpaid: the day may have changed
}

Task<bool> PatrolFastPopup::PayWithGemsAsync() {
  _btn_fastRewrad->SetInteractable(false);
  const bool isOnline = co_await App::Ntp()->CheckInternetAsync();
  if (IsDestroyed()) co_return false;
  if (!isOnline) co_return RefusePatrol(E_Localize::NEED_NETWORK_FUNC);
  if (!App::Ntp()->IsValid()) co_return RefusePatrol(E_Localize::InvalidTime);
  // Asked after the wait for the network, because the count or the limit may have changed
  // meanwhile.
  if (GetFastRemainCount() < 1) co_return false;
  // A price of 0 skips both the question and the payment, but the patrol is still counted below.
  if (FastPatrolPrice() > 0 && !co_await BuyAsync(FastPatrolPrice())) co_return false;
  // Comes after the payment, since the price follows from this count: raised earlier, it would
  // make BuyAsync find another price than the one it asked about.
  PlaySession::CurrentUser()->PatrolFastCountAdd();
  co_return true;
}

/// Asks first: a moment ago the same button was free.
Task<bool> PatrolFastPopup::BuyAsync(int32_t price) {
  // The items are summed for the question only. RewardAsync grants the list as it was drawn.
  const bool buys = co_await OpenWindow<BuyConfirmPopup>(Localize::Get(E_Localize::PatrolFastTitle),
                                                         ProjectUtil::Summed(_rewardItems), Const::ITEM_ID_GEM, price);
  if (!buys || IsDestroyed() || price != FastPatrolPrice()) co_return false;  // the next day's first is free again
  co_return co_await New<PayUseCase>(PlaySession::CurrentUser())->PayAsync(E_PayType::Gem, price);
}

Task<bool> PatrolFastPopup::PayWithAdvertAsync() {
  const auto user = PlaySession::CurrentUser();
  if (!App::Ntp()->IsValid()) co_return RefusePatrol(E_Localize::InvalidTime);
  if (user->PatrolAdCount() >= AdvertPatrolLimit()) co_return false;
  _btn_adReward->SetInteractable(false);
  if (!co_await New<PayUseCase>(user)->PayAsync(E_PayType::Ads, 1)) co_return false;
  // Adverts have a count of their own, so they don't raise the price in gems.
  user->PatrolAdCountAdd();
  co_return true;
}

Task<> PatrolFastPopup::RewardAsync() {
  const auto user = PlaySession::CurrentUser();
  // Building the grant applies the items at once, before any wait. The counts logged below already
  // include this patrol, because the payment raised them.
  const PatrolGrant grant(_rewardItems);
  co_await grant.FinishAsync(E_LogEvent::PatrolFast, {user->PatrolFastCount(), user->PatrolAdCount()});
  if (grant.HasLevelRisen()) co_await grant.ShowUserLevelUp();
}
