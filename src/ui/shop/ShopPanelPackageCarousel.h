#pragma once
#include "framework/carousel/Carousel.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardIconView.h"

enum class E_ShopItemType : int32_t;
class Button;
class DataRewardGroup;
class DataShop;
class Image;
class Text;

/// A package, and what the player may still buy of it just now.
struct ShopPackageCarouselData : Object {
  explicit ShopPackageCarouselData(Ref<DataShop> data) : Data(std::move(data)) {}

  /// The purchases that count against its limit, by the log of purchases for money, and the server's clock.
  int32_t BuyCount() const;
  bool IsSoldOut() const;
  /// It is a step, and the one before it was never bought.
  bool NeedsEarlierStep() const;

  Ref<DataShop> Data;
};

class ShopPanelPackageCarouselItem : public CarouselCell<Ref<ShopPackageCarouselData>> {
public:
  void UpdateContent(const Ref<ShopPackageCarouselData>& entry) override;
  void UpdatePosition(float position) override;

protected:
  void Awake() override;

private:
  void ShowRewards(const DataRewardGroup& group);
  void ShowLimit();
  Task<> ShowOddsAsync();

  Ref<ShopPackageCarouselData> _data;
  RowCopies<RewardIconView> _caches, _overCountCaches;

  Handle<Text> _text, _price, _limitCount, _limitType, _remainTime;
  Handle<Button> _button, _infoButton;
  Handle<Node> _root, _countOverRoot, _completeRoot, _newmark, _needToStepRoot, _costRoot;
  Handle<RewardIconView> _template, _countOverTemplate;
  std::vector<Handle<Image>> _frameForColors;
  FIELDS(_text, _price, _limitCount, _limitType, _remainTime, _button, _infoButton, _root, _countOverRoot,
         _completeRoot, _newmark, _needToStepRoot, _costRoot, _template, _countOverTemplate, _frameForColors)
};

/// The packages of one kind, or the steps of one ladder.
class ShopPanelPackageCarousel : public Carousel<Ref<ShopPackageCarouselData>, ShopPanelPackageCarouselItem> {
public:
  /// Shows those on sale; false where there is none. Sold-out packages come last; steps keep their order, and open at
  /// the next to buy.
  bool InitPackage(E_ShopItemType type, const List<Ref<DataShop>>& rows);
};
