#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"

enum class E_PayType : int32_t;
class DataItem;
class SceneHeaderViewModel;
class UserRecoveryModel;

/// One way to refill. Its piece is `RefillRow`.
class RecoverySelectPopupItem : public Component {
public:
  /// A limit below 1 is none.
  void Initialize(const Ref<DataItem>& icon, int32_t points, std::string name, std::string price,
                  const Ref<DataItem>& payIcon, int32_t useCount, int32_t limitCount, bool canPay = true);
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_button); }

private:
  Handle<Button> _button;
  Handle<Text> _text, _recoveryCount, _price, _remainCount;
  Handle<Image> _recoveryIcon, _payIcon;
  FIELDS(_button, _text, _recoveryCount, _price, _remainCount, _recoveryIcon, _payIcon)
};

/// Refills energy, or the entries of a mode, for gems, an advert or an item. It closes after one refill.
class RecoverySelectPopup : public PopupBase {
public:
  /// True where a refill was made.
  Task<bool> ShowAsync(Ref<UserRecoveryModel> model);

private:
  /// Pays, refills and logs; false where it is refused.
  using Refill = Task<bool> (RecoverySelectPopup::*)();
  void Offer(RecoverySelectPopupItem& row, Refill refill);
  void ShowRows();
  Task<> PressAsync(Refill refill);
  Task<bool> RefillWithGemsAsync();
  Task<bool> RefillWithAdvertAsync();
  Task<bool> RefillWithItemAsync();
  /// Gives the points before and after.
  std::pair<int32_t, int32_t> AddPoints(int32_t points, E_PayType pay);

  Ref<UserRecoveryModel> _model;
  bool _isPaying = false, _isRefilled = false;
  Subject<> _subjectSaved;
  Subscriptions _taps;

  Handle<RecoverySelectPopupItem> _gem, _ads, _item;
  FIELDS(_gem, _ads, _item)
};

/// A fixed offer of stamina for gems, for the header of the side scenes. The use case decides what comes of it.
class RecoveryChargePopup : public PopupBase {
public:
  Task<bool> ShowAsync(Ref<SceneHeaderViewModel> header);

private:
  Handle<Button> _payByGemButton;
  Handle<Text> _payByGemCountText, _payByGemPriceText;
  FIELDS(_payByGemButton, _payByGemCountText, _payByGemPriceText)
};
