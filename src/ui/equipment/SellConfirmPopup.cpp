#include "ui/equipment/SellConfirmPopup.h"

#include "domain/data/reward/DataRewardItem.h"
#include "engine/ui/input/BackKey.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/popup/ButtonData.h"
#include "framework/popup/PopupButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

Task<bool> SellConfirmPopup::ShowAsync(std::string title, std::string desc, Ref<DataRewardItem> item) {
  return ShowAsync(std::move(title), std::move(desc), List<Ref<DataRewardItem>>{item});
}

Task<bool> SellConfirmPopup::ShowAsync(std::string title, std::string desc, List<Ref<DataRewardItem>> items) {
  for (size_t i = 0; i < _rewardIconViews.size(); ++i) {
    _rewardIconViews[i]->GetNode().SetActive(i < items.size());
    if (i < items.size()) co_await _rewardIconViews[i]->InitializeAsync(items[i], true);
  }
  SetTitle(title);
  _desc->SetText(desc);
  SetOutsideToucheClose(false);

  Handle<PopupButton> yes =
      co_await AddBottomButtonAsync({Localize::Get(E_Localize::SYSTEM_POPUP_YES), ButtonType::Yes}, 1);
  Handle<PopupButton> no =
      co_await AddBottomButtonAsync({Localize::Get(E_Localize::SYSTEM_POPUP_NO), ButtonType::No}, -1);
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition, 0) == 1) yes->GetNode().SetAsLastSibling();
  ButtonClickEventHelper::SetCloseSound(no->Button());
  ButtonClickEventHelper::SetClickSound(yes->Button());

  co_await PopupBase::ShowAsync();
  BackKey::Register(no->Button());
  const int32_t id = co_await WaitInputAsync();
  co_await HideAsync();
  co_return id == 1;
}
