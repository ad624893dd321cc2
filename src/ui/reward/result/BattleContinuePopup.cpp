/*
 * Offers the ways to pay for going on, beside a button to give up and a countdown. Each button
 * closes the window with a number, a pay type or -1, and ShowAsync turns a pay type into the event
 * for the listener. A listener must therefore subscribe before a button is pressed.
 */
#include "ui/reward/result/BattleContinuePopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/store/AdManager.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "engine/core/Waits.h"
#include "framework/popup/ButtonData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/reward/result/BattleContinueUseCase.h"

Task<> BattleContinuePopup::ShowAsync(Ref<UserDataModel>, Ref<UserItemModel> continueItem, bool showAds,
                                      int32_t remaintime, int32_t countDownTime, bool isAutoClose) {
  SetTitle(Localize::Get(E_Localize::ContinueTitle));
  CurrencyView::ShowAbove(*this, continueItem->Data(), continueItem->Count() == 0);
  SetOutsideToucheClose(false);
  OfferWays(*continueItem, showAds);
  auto giveUp = co_await AddBottomButtonAsync({Localize::Get(E_Localize::GiveUpButton), ButtonType::Close}, -1);
  ButtonClickEventHelper::SetCloseSound(giveUp->Button());
  WarnOfTime(remaintime);

  UIExtension::Set(_countdownText, countDownTime);
  // Shows the seconds left, not below 0: from 10, tick 0 gives 9 and tick 9 gives 0. With
  // isAutoClose it then clicks the give-up button, so running out takes the same path as giving up
  // by hand.
  Subscription countdown = Interval(1, Clock::Real).Subscribe(this, [=, this](int64_t tick) {
    const int64_t left = std::max<int64_t>(0, countDownTime - tick - 1);
    UIExtension::Set(_countdownText, left);
    if (isAutoClose && left < 1) giveUp->Button()->Click();
  });

  co_await PopupBase::ShowAsync();
  const int32_t way = co_await WaitInputAsync();
  if (way != -1) _subjectContinue.Send(E_PayType(way));
  // Stopped before the hiding, or a late tick could still click a button of the closing window.
  countdown.Dispose();
  co_await HideAsync();
}

void BattleContinuePopup::OfferWays(const UserItemModel& continueItem, bool showAds) {
  auto offer = [this](E_PayType way, const Handle<Button>& button, const Handle<Text>& tip, bool shows) {
    AddCloseTask(ButtonClickEventHelper::OnClickEvent(button).First(), int32_t(way));
    // From thousandths to percent: 500 becomes 50.
    UIExtension::Set(tip, E_Localize::ContinueHpFormat, float(BattleContinueUseCase::HpFor(way)) * 0.1f);
    UIExtension::SetActive(button, shows);
  };
  // Gems are offered only when no continue item is left, so this button and the next exclude each
  // other.
  offer(E_PayType::Gem, _gemButton, _tipGemText, continueItem.Count() == 0);
  offer(E_PayType::Item, _itemButton, _tipItemText, continueItem.Count() > 0);
  offer(E_PayType::Ads, _adsButton, _tipAdsText, showAds);
  _adsButton->SetInteractable(App::Ads() && App::Ads()->IsReady());
  UIExtension::LoadIcon(_itemIcon, continueItem.Data());
  _gemPrice->Show(ConstExtension::ConvertItemId(E_PayType::Gem), BattleContinueUseCase::GemPrice());
}

void BattleContinuePopup::WarnOfTime(int32_t remaintime) {
  // With a limit of 30, 30 seconds left give the warning; 31 don't, and neither does 0.
  const bool isShort =
      remaintime > 0 && remaintime <= GlobalConfigMaster::GetInt(E_GlobalConfig::BattleContinueTipTime);
  UIExtension::SetActive(_tip, isShort);
  if (isShort) UIExtension::Set(_tip, E_Localize::BattleContinueTimeOverTip, remaintime);
}
