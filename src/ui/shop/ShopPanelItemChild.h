#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "ui/reward/RewardIconView.h"

class Button;
class DataRewardItem;
class DataShop;
class Image;
class Text;

/// One row of the shop with its price. It buys nothing itself.
class ShopPanelItemChild : public Component {
public:
  virtual Task<> InitializeAsync(Ref<DataShop> data);
  /// When the player's data holds the purchase.
  virtual void BuyComplete();
  virtual void Reset() {}
  /// Shows what the row costs now, whether the player has that, and whether it still counts as a first purchase.
  virtual void UpdatePayIcon();

  const Ref<DataShop>& Data() const { return _data; }
  Observable<>& OnClick();
  Observable<>& OnUpdate() { return _subjectUpdate; }

protected:
  void Awake() override;
  void ShowPayItem(int32_t itemId);

  Ref<DataShop> _data;
  Handle<Button> _button;
  Handle<Text> _price;
  Maybe<Text> _text;
  Maybe<Image> _payGround, _payIcon, _icon;
  Maybe<Node> _first2xRoot;
  FIELDS(_button, _price, _text, _payGround, _payIcon, _icon, _first2xRoot)

private:
  int32_t _shownPayItem = -1;
  Subscription _tickets;
  Subject<> _subjectUpdate;
};

/// A draw with a button to its odds.
class ShopPanelItemChildPayGacha : public ShopPanelItemChild {
  Handle<Button> _info;
  FIELDS(_info)

protected:
  void Awake() override;
};

/// An offer of the time sale.
class ShopPanelItemChildTimeSale : public ShopPanelItemChild {
public:
  /// Purchases of the offer in this period.
  static int32_t BoughtCount(const DataShop& slot);
  static bool IsSoldOut(const DataShop& slot);

  Task<> InitializeAsync(Ref<DataShop> data) override;
  void BuyComplete() override;
  void Reset() override { _rewarded->SetActive(false); }
  void UpdatePayIcon() override;
  void UpdateRemainCount();

protected:
  void Awake() override;

private:
  /// Items, and equipment that is out of its chest, tell their details instead.
  bool TouchBuys() const;

  Ref<DataRewardItem> _reward;
  Handle<RewardIconView> _rewardIconView;
  Handle<Node> _rewarded, _discountRoot, _remainRoot;
  Handle<Text> _discountText, _remainText;
  FIELDS(_rewardIconView, _rewarded, _discountRoot, _discountText, _remainRoot, _remainText)
};
