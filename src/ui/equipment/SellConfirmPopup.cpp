/*
 * Fills a fixed row of reward cells with what a sale brings, then shows the popup and returns the
 * player's answer.
 */
#include "ui/equipment/SellConfirmPopup.h"

#include "domain/data/reward/DataRewardItem.h"
#include "ui/kit/ShowUntilClosed.h"

Task<bool> SellConfirmPopup::ShowAsync(std::string title, std::string desc, Ref<DataRewardItem> item) {
  return ShowAsync(std::move(title), std::move(desc), List<Ref<DataRewardItem>>{item});
}

Task<bool> SellConfirmPopup::ShowAsync(std::string title, std::string desc, List<Ref<DataRewardItem>> items) {
  // With 4 cells and 2 items the last two cells are hidden; with 6 items the last two are not
  // shown.
  for (size_t i = 0; i < _rewardIconViews.size(); ++i) {
    _rewardIconViews[i]->GetNode().SetActive(i < items.size());
    if (i < items.size()) co_await _rewardIconViews[i]->InitializeAsync(items[i], {.AsChest = true});
  }
  SetTitle(title);
  _desc->SetText(desc);
  SetOutsideToucheClose(false);
  co_return co_await ShowUntilAnswered(this);
}
