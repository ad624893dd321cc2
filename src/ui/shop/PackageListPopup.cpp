/*
 * Shows what a package holds, a line for each reward, and turns the player's answer into a bool.
 * The lines are filled before the popup appears. After that the buy button ends the wait with 0
 * and the close button with -1, and 0 alone counts as a yes.
 */
#include "ui/shop/PackageListPopup.h"

#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/reward/RewardIconView.h"

// The line's own button passes its click on to the icon, so both lead to the same details.
void PackageListPopupItem::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { _rewardIconView->InvokeButton(); });
}

Task<> PackageListPopupItem::InitializeAsync(Ref<DataRewardItem> reward) {
  _name->SetText(reward->Name());
  _count->SetText(Format("x{0}", reward->ItemValue()));
  // What a chest holds is drawn only when it is bought.
  _rewardIconView->InitializeAsync(reward, {.AsChest = true, .TellsOdds = true}).Forget();
  // The icon's task was not awaited, so a slow icon doesn't hold up the lines after it.
  co_return;
}

Task<bool> PackageListPopup::ShowAsync(std::string title, std::string desc, List<Ref<DataRewardItem>> rewards,
                                       std::string price) {
  _title->SetText(title);
  _desc->SetText(desc);
  _btn_buy->GetNode().SetActive(!price.empty());
  _priceText->SetText(price);
  RowCopies<PackageListPopupItem> lines;
  lines.Resize(_item_template, rewards.size());
  for (size_t i = 0; i < rewards.size(); ++i) co_await lines.Shown()[i]->InitializeAsync(rewards[i]);
  UIExtension::FitHeight(*_scroll, 900);

  co_await PopupBase::ShowAsync();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  AddCloseTask(_btn_buy->OnClick().First(), 0);
  const bool buys = co_await WaitInputAsync() == 0;
  co_await HideAsync();
  co_return buys;
}
