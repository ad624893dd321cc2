/*
 * Shows a new account level with its rewards; unlike the battle results it hides its own node once
 * dismissed.
 */
#include "ui/reward/result/UserLevelUpPanel.h"

#include "base/screen/UIExtension.h"

Task<> UserLevelUpPanel::InitializeAsync(int32_t level, Rewards rewardItems, bool autoClose) {
  Begin();
  UIExtension::Set(_levelText, level);
  co_await FillAsync(_rewardRoot, _rewardTemplate, rewardItems);
  co_await OpenAsync("se_userlevel_up");
  co_await WaitForDismissalAsync(autoClose);
  GetNode().SetActive(false);
}
