#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataAscendUpgrade;
class DataRewardItem;

/// An upgrade on offer, with what its next level changes and costs.
class AscendShopPopupItem : public Component {
public:
  void Initialize(Ref<DataAscendUpgrade> data);
  const Ref<DataAscendUpgrade>& Data() const { return _data; }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  Ref<DataAscendUpgrade> _data;

  Handle<Image> _icon;
  Handle<Text> _name;
  Handle<Button> _button;
  Handle<Node> _max;
  Handle<PayNeedCountView> _payView;
  FIELDS(_icon, _name, _button, _max, _payView)
};

/// Sells the upgrades of the account for ascension points, a few at a time; those at their cap stand last. Its piece is
/// `AscendShop`.
class AscendPopupShopView : public Component {
public:
  Task<> InitializeAsync();
  /// Fills the rows anew, and ends when they have faded in.
  Task<> InitializeShop();
  Task<> Upgrade(Handle<AscendShopPopupItem> comp, int32_t count);
  /// A reset can be had only where it gives something back. The statuses that count too are sold elsewhere.
  void OfferReset();

private:
  Task<> OfferAsync(Handle<AscendShopPopupItem> row);
  static void UpdateHero();
  Task<> AskResetAsync();
  static List<Ref<DataRewardItem>> SpentOnUpgrades();
  /// Upgrades and statuses go back to level 0; the answer is what they had cost.
  static List<Ref<DataRewardItem>> TakeLevelsBack();

  RowCopies<AscendShopPopupItem> _caches;
  size_t _wiredRows = 0;
  std::optional<Tween> _fade;
  bool _isLock = false;  // by a reset

  Handle<Text> _txt_current_clover;
  Handle<Image> _clover_icon;
  Handle<Button> _btn_info, _btn_reset;
  Handle<CanvasGroup> _canvasGroup;
  Handle<AscendShopPopupItem> _template;
  bool _standsAlone = false;  // in a window of its own it has neither the reset nor the sound of a purchase
  FIELDS(_txt_current_clover, _clover_icon, _btn_info, _btn_reset, _canvasGroup, _template, _standsAlone)
};

/// The shop as a window of its own.
class AscendShopPopup : public PopupBase {
  Handle<AscendPopupShopView> _shopView;
  Handle<Button> _btn_close;
  FIELDS(_shopView, _btn_close)

public:
  Task<> ShowAsync() override;
};
