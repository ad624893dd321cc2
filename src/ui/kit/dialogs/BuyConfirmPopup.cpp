/*
 * Each way of asking sets a title, fills the purchase view for its goods and ends in CommonAsync,
 * which prepares the currency bar, the gem counts and the pay button before it asks. The price is
 * an item id with a count: a refill costs gems, an upgrade ascension points, and the other goods
 * name their own item.
 */
#include "ui/kit/dialogs/BuyConfirmPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "framework/popup/ButtonData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/Const.h"
#include "master/define/E_Localize.h"
#include "master/item/ItemMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
constexpr const char* untitledPurchase = "SYSTEM";
}

Task<bool> BuyConfirmPopup::ShowAsync(E_RecoveryType, int32_t needGem, int32_t limitCount, int32_t currentCount) {
  SetTitle(Localize::Get(E_Localize::AskRecoveryTitle));
  // With a limit of 5 and 2 used, the text gets 3 left of 5. Without a limit the common question
  // has no counts.
  _purchase->ShowQuestion(limitCount < 1 ? Localize::Get(E_Localize::AskRecoveryCommon)
                                         : Localize::GetWithArgs(E_Localize::AskRecoveryCommonLimitCount,
                                                                 limitCount - currentCount, limitCount));
  return CommonAsync(Const::ITEM_ID_GEM, needGem, false);
}

Task<bool> BuyConfirmPopup::ShowAsync(std::string title, Ref<DataRewardItem> data, int32_t needItem,
                                      int32_t needCount) {
  // As a list of one without a `desc`, the reward can supply its own description in PurchaseView.
  return ShowAsync(std::move(title), List<Ref<DataRewardItem>>{data}, needItem, needCount);
}

Task<bool> BuyConfirmPopup::ShowAsync(std::string title, List<Ref<DataRewardItem>> datas, int32_t needItem,
                                      int32_t needCount, std::string desc) {
  SetTitle(title.empty() ? untitledPurchase : title);
  // Waits for the reward list before the window opens.
  co_await _purchase->ShowRewardsAsync(datas, std::move(desc));
  co_return co_await CommonAsync(needItem, needCount, false);
}

Task<bool> BuyConfirmPopup::ShowAsync(Ref<DataAscendUpgrade> data, int32_t needCount) {
  SetTitle(untitledPurchase);
  _purchase->ShowUpgrade(data);
  return CommonAsync(Const::ITEM_ID_ASCEND_POINT, needCount, false);
}

Task<bool> BuyConfirmPopup::ShowAsync(std::string title, std::string desc, Ref<DataTreasure> data, int32_t needItem,
                                      int32_t needCount, bool showPayGem) {
  SetTitle(std::move(title));
  _purchase->ShowChest(data, std::move(desc));
  return CommonAsync(needItem, needCount, showPayGem);
}

Task<bool> BuyConfirmPopup::CommonAsync(int32_t needItemId, int32_t needCount, bool showPayGem) {
  // An id that ItemMaster doesn't know can't be shown in the currency bar, so the bar is called up
  // without an item.
  if (ItemMaster::Get(needItemId)) {
    CurrencyView::ShowAbove(*this, New<DataItem>(needItemId, 0));
  } else {
    CurrencyView::ShowAbove(*this);
  }

  const auto user = PlaySession::CurrentUser();
  // `showPayGem` decides only about the root; both counts are filled in either case.
  _payGemRoot->SetActive(showPayGem);
  UIExtension::Set(_pay, user->PayGem());
  UIExtension::Set(_free, user->FreeGem());

  // The button carries `Buys` as its result, so a tap on it makes AskAsync return true. It has to
  // be added before AskAsync shows the window and waits.
  auto pay = co_await AddBottomButtonAsync(ButtonData::CreatePayButton(needItemId, needCount), Buys);
  ButtonClickEventHelper::SetClickSound(pay->Button());
  co_return co_await AskAsync();
}
