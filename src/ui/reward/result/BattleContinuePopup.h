#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/price/PayNeedCountView.h"

enum class E_PayType : int32_t;
class UserDataModel;
class UserItemModel;

/// Asks how to pay for getting up again. It neither checks nor takes a price, and only its buttons close it.
class BattleContinuePopup : public PopupBase {
public:
  /// With `isAutoClose` the end of the countdown gives up. Times are seconds.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserItemModel> continueItem, bool showAds, int32_t remaintime,
                   int32_t countDownTime, bool isAutoClose);
  /// Once, before the window hides; not for giving up.
  Observable<E_PayType>& OnContinue() { return _subjectContinue; }

private:
  void OfferWays(const UserItemModel& continueItem, bool showAds);
  void WarnOfTime(int32_t remaintime);

  Subject<E_PayType> _subjectContinue;

  Handle<Button> _gemButton, _itemButton, _adsButton;
  Handle<PayNeedCountView> _gemPrice;
  Handle<Text> _countdownText, _tipAdsText, _tipGemText, _tipItemText;
  Handle<Image> _itemIcon;
  Maybe<Text> _tip;
  FIELDS(_gemButton, _gemPrice, _itemButton, _itemIcon, _adsButton, _countdownText, _tip, _tipAdsText, _tipGemText,
         _tipItemText)
};
