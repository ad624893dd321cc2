#pragma once
#include <vector>

#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/reward/RewardIconView.h"

class DataRewardItem;

/// Shows what a sale would bring, as far as its cells go, and answers whether the player agrees.
class SellConfirmPopup : public PopupBase {
  std::vector<Handle<RewardIconView>> _rewardIconViews;
  Handle<Text> _desc;
  FIELDS(_rewardIconViews, _desc)

public:
  Task<bool> ShowAsync(std::string title, std::string desc, Ref<DataRewardItem> item);
  Task<bool> ShowAsync(std::string title, std::string desc, List<Ref<DataRewardItem>> items);
};
