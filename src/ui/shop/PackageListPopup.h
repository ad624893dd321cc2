#pragma once
#include "engine/scene/Component.h"
#include "framework/popup/PopupBase.h"
#include "ui/reward/RewardIconView.h"

class Button;
class DataRewardItem;
class ScrollView;
class Text;

/// One reward of a package. A touch anywhere on the line tells its details.
class PackageListPopupItem : public Component {
public:
  Task<> InitializeAsync(Ref<DataRewardItem> reward);

protected:
  void Awake() override;

private:
  Handle<Text> _name, _count;
  Handle<RewardIconView> _rewardIconView;
  Handle<Button> _button;
  FIELDS(_name, _count, _rewardIconView, _button)
};

/// Lists what a package holds, and answers whether the player wants it. Without a price it can only be closed.
class PackageListPopup : public PopupBase {
public:
  Task<bool> ShowAsync(std::string title, std::string desc, List<Ref<DataRewardItem>> rewards, std::string price);

private:
  Handle<Text> _title, _desc, _priceText;
  Handle<Button> _btn_close, _btn_buy;
  Handle<PackageListPopupItem> _item_template;
  Handle<ScrollView> _scroll;
  FIELDS(_title, _desc, _priceText, _btn_close, _btn_buy, _item_template, _scroll)
};
