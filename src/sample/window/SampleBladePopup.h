#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/TabButtonController.h"
#include "framework/ui/values/EaseSlider.h"
#include "sample/hud/CountingNumber.h"
#include "sample/window/SampleOffers.h"
#include "sample/window/SmithList.h"

/// One weapon: what it can do, a button that makes it better for coins, and one that puts it on or takes it off. Its
/// tabs show what else a window can hold.
class SampleBladePopup : public PopupBase {
public:
  /// Ends when the player has closed it.
  static Task<> OpenAsync();
  Task<> ShowAsync() override;
  FIELDS(_power, _attack, _price, _level, _progress, _cell, _badge, _upgrade, _equip, _tabs, _smiths, _offers)

private:
  void Upgrade();
  void ShowLevel(int32_t level);
  void ShowWorn(bool isWorn);
  void FillPage(int32_t tab);

  Handle<CountingNumber> _power, _attack, _price;
  Handle<Text> _level;
  Handle<EaseSlider> _progress;
  Handle<Node> _cell, _badge;  // the badge tells that it is worn
  Handle<Button> _upgrade, _equip;
  Handle<TabButtonController> _tabs;
  Handle<SmithList> _smiths;
  Handle<SampleOffers> _offers;
};
