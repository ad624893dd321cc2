#pragma once
#include <functional>
#include <vector>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "ui/kit/price/CurrencyViewItem.h"

enum class E_PayType : int32_t;
class DataItem;
class DataPay;
class PopupBase;
class UserDataModel;
class UserItemModel;

/// The bar at the top of the screen, above all windows, that shows what the player holds of whatever a window sells
/// for, and follows it:
///
///   CurrencyView::ShowAbove(*this, price);
class CurrencyView : public Component {
public:
  /// The one bar, bound to the session's player. It has a canvas of its own, is made at the first call, and outlasts
  /// the battles as the windows do.
  static Handle<CurrencyView> Instance();
  /// The window has the bar until it closes; then whoever had it before gets it back. `what` is for `ShowAsync`: coins,
  /// gems and the like without it, as for a window that may stay open for long. What the main screen shows of them
  /// stands still behind it. May be called again when the price changes.
  template <class... What>
  static void ShowAbove(PopupBase& window, What... what) {
    Instance()->Lend(window, [what...](CurrencyView& bar) {
      if constexpr (sizeof...(What) > 0) {
        bar.ShowAsync(what...).Forget();
      } else {  // without an item, `ShowAsync` has it slide in anew each time
        bar.BaseActive();
        bar.Appear(false).Forget();
      }
    });
  }
  /// The bar is hidden afterwards.
  void Initialize(Ref<UserDataModel> user);

  /// Coins, gems, ascension points, and rubies once they are unlocked.
  Task<> ShowAsync();
  Task<> ShowAsync(Ref<DataItem> item, bool forceAnimation = false);
  /// The item with the count that it carries, beside the chosen currencies.
  Task<> ShowAsync(Ref<DataItem> item, bool gem, bool ruby, bool ascend = false);
  Task<> ShowAsync(Ref<DataPay> pay);
  Task<> ShowAsync(List<Ref<DataItem>> items);
  Task<> HideAsync(bool direct = false);

  void UpdateCustomItemCount(const Ref<UserItemModel>& model);
  /// Adds the entry of an item. One that is no currency needs a free slot.
  void InitDateItem(const Ref<DataItem>& item);
  void BaseActive();
  void ResetAll();
  void ResetItem();

private:
  struct Holder {
    Handle<PopupBase> Window;
    std::function<void(CurrencyView&)> Show;
  };
  void Lend(PopupBase& window, std::function<void(CurrencyView&)> show);
  void TakeBack(const PopupBase& window);
  Handle<CurrencyViewItem> FixedEntry(E_PayType currency) const;
  void ShowEntries(const List<Ref<DataItem>>& items);
  Task<> Appear(bool forceAnimation);

  Ref<UserDataModel> _userDataModel;
  Subscriptions _following;
  bool _isShow = false;
  std::vector<Holder> _holders;  ///< The last one's choice shows.

  Handle<CurrencyViewItem> _currencyCoin, _currencyGem, _currencyGemPay, _currencyRuby, _currencyAscend,
      _currencyVarkelPoint, _currencyMileage;
  std::vector<Handle<CurrencyViewItem>> _currencyItems;
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_currencyCoin, _currencyGem, _currencyGemPay, _currencyRuby, _currencyAscend, _currencyVarkelPoint,
         _currencyMileage, _currencyItems, _animation)
};
