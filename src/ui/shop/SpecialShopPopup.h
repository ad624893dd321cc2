#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardListView.h"

class Button;
class DataShop;
class Image;
class ScrollView;
class Text;

/// One row of a shop that sells for a currency or an item, with what is left of its limit.
class SpecialShopPopupItem : public Component {
public:
  void Initialize(Ref<DataShop> dataShop);
  void UpdateLimitCount();
  bool IsSoldOut() const;

  const Ref<DataShop>& Data() const { return _data; }
  Observable<>& OnClick();

private:
  int32_t BoughtCount() const;

  Ref<DataShop> _data;
  Handle<Text> _name, _price, _limitCount;
  Handle<Image> _priceIcon, _frame;
  Handle<Button> _button;
  Handle<RewardListView> _rewards;
  Handle<Node> _completeRoot, _newmark;
  FIELDS(_name, _price, _limitCount, _priceIcon, _frame, _button, _rewards, _completeRoot, _newmark)
};
using MileageShopPopupItem = SpecialShopPopupItem;

/// What the smaller shops have in common: a list of rows, sold one at a time. Their close button and the back
/// key close them, a touch outside doesn't.
class CurrencyShopPopup : public PopupBase {
public:
  /// Lists those that are on sale.
  Task<> InitializeShop(List<Ref<DataShop>> items);
  /// Ends without an error however the purchase goes.
  Task<> BuyItem(Ref<DataShop> data);

protected:
  Task<> ServeAsync();
  /// The bar at the top, for a row that is about to be bought.
  void UpdateCurrencyView(const DataShop& row);
  /// Logs what a purchase has cost, before it is saved.
  virtual void RecordSpending(const DataShop& row) = 0;
  virtual void TellAnalytics(const Ref<DataShop>& row) = 0;

  Handle<Button> _btn_info, _btn_close;
  Handle<SpecialShopPopupItem> _shop_item_template;
  Handle<ScrollView> _scroll;
  Handle<Node> _empty;
  FIELDS(_btn_info, _btn_close, _shop_item_template, _scroll, _empty)

private:
  Task<> TapAsync(Handle<SpecialShopPopupItem> item);
  Task<> PurchaseAsync(Ref<DataShop> data);
  void UpdateLimits();

  RowCopies<SpecialShopPopupItem> _caches;
  Subscriptions _taps;
  bool _isBuyProcess = false;
};

/// The shops of paid gems, of the minstrel's tokens, and of trade.
class SpecialShopPopup : public CurrencyShopPopup {
public:
  /// The bar shows `mainItemId` from the start, unless that is 0. Without a description there is no button for it.
  Task<> ShowAsync(std::string title, std::string desc, std::string tip, List<Ref<DataShop>> items, int32_t mainItemId);

protected:
  void RecordSpending(const DataShop& row) override;
  void TellAnalytics(const Ref<DataShop>& row) override;

private:
  Handle<Text> _title, _tip;
  FIELDS(_title, _tip)
};

/// Sells for the mileage that purchases with money bring.
class MileageShopPopup : public CurrencyShopPopup {
public:
  Task<> ShowAsync(List<Ref<DataShop>> items);

protected:
  void RecordSpending(const DataShop& row) override;
  void TellAnalytics(const Ref<DataShop>& row) override;

private:
  void ShowMileage();

  Handle<Text> _txtMileage;
  FIELDS(_txtMileage)
};
