#pragma once
#include <string>

#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "engine/animation/Animator.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/GachaMoreButton.h"
#include "ui/reward/RewardIconView.h"

/// Shows over the whole screen what the player has got. A tap or the back key ends each showing; plain goods, which
/// need no second look, also go by themselves, after a second or a little more, and a tap where the next reward to
/// claim lies takes that, too. There is one showing at a time. Others reach it through `RewardDisplay`.
class RewardPanel : public Component, public PointerHandler {
public:
  /// With `showTreasureAnimation` the player taps its chest open first, if it came in one.
  Task<> ShowAsync(Ref<DataRewardItem> data, std::string rewardTitle, bool showTreasureAnimation);
  /// Chests, or with `isGacha` covers, open one after the other. `shoptData` and with it `more2x` are offered to buy
  /// next: the answer is the one that was chosen, or null.
  Task<Ref<DataShop>> ShowAsync(List<Ref<DataRewardItem>> datas, std::string rewardTitle, bool showTreasureAnimation,
                                Ref<DataShop> shoptData, Ref<DataShop> more2x, bool isGacha);
  Task<> ShowAsync(Ref<DataEquip> equip);
  Task<> HideAsync(bool isFade);

  bool IsShow() const { return _isShow; }
  Observable<>& OnHideStart() { return _subjectHideStart; }

  bool TakesPress() const override { return _seconds.has_value(); }
  void OnPointerClick(const PointerEvent& event) override;

protected:
  void OnDestroy() override;

private:
  void Begin(bool isSingle, const std::string& title, std::optional<float> seconds);
  void TellHowToClose();
  Task<> FillGridAsync(List<Ref<DataRewardItem>> datas, bool isGacha);
  /// All are to be seen at once: few stand larger, and thirty smaller than others. Only where there are more, one
  /// scrolls.
  void FitGrid(size_t count, bool hasOffers);
  /// A touch on a cell without details is one on the panel.
  void PassTouchesOf(const Handle<RewardIconView>& cell);
  Task<> PrepareOffersAsync(Ref<DataShop> shoptData, Ref<DataShop> more2x);
  Task<> IntroAsync(Ref<DataRewardItem> first, bool showTreasureAnimation);
  Task<> OpenChestAsync(Ref<DataRewardItem> data);
  Task<> RevealAsync();
  Task<Ref<DataShop>> WaitForChoiceAsync();
  Task<> WaitForTapAsync();
  Task<> CloseAsync(bool isFade);

  bool _isShow = false;
  std::optional<float> _seconds;  // until it closes by itself; for good where it waits for a tap
  RowCopies<RewardIconView> _cacheRewardViewForMulti;
  RowCopies<GachaMoreButton> _offers;
  Subscriptions _dispose;  // of one showing
  Subject<> _subjectHideStart;

  Handle<CanvasGroup> _root, _rewardCanvas, _treasureCanvas, _rewardTitleCanvas;
  Handle<Node> _singleRoot, _multiRoot, _gachaRoot;
  Handle<Node> _wings;  // of an ascension
  Handle<ScrollView> _multiScroll;
  Handle<RewardIconView> _multiTemplate, _rewardIconView;
  Handle<Button> _button, _treasureButton;
  Handle<Animator> _animator;
  Handle<Image> _treasureIcon;
  Handle<Text> _rewradTitle, _rewardName, _dismiss, _txtTab, _treasureTitle;
  Handle<GachaMoreButton> _gachaMoreButton;
  FIELDS(_root, _singleRoot, _multiRoot, _multiScroll, _multiTemplate, _rewardIconView, _button, _animator,
         _rewardCanvas, _treasureCanvas, _rewardTitleCanvas, _treasureButton, _treasureIcon, _rewradTitle, _rewardName,
         _dismiss, _txtTab, _treasureTitle, _gachaRoot, _gachaMoreButton, _wings)
};
