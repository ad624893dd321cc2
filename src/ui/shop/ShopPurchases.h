#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "ui/shop/ShopProcess.h"

class ShopPanelItemChild;
struct ShopPackageCarouselData;

/// What follows a touch on a row or a package of the shop's tab. There is one purchase at a time.
class ShopPurchases : public Object {
public:
  /// With all rows of the shop, among which a draw finds the larger one to offer next.
  explicit ShopPurchases(List<Ref<DataShop>> rows) : _rows(std::move(rows)) {}

  /// With `isFast` a draw neither asks nor wants its chest tapped open.
  Task<> BuyItem(Handle<ShopPanelItemChild> view, Ref<DataShop> data, bool isFast);
  Task<> OnClickPackage(Ref<ShopPackageCarouselData> shop);

  /// From the question until the player's data holds the purchase.
  bool IsBuying() const { return _isBuying; }

private:
  Task<ShopProcessBase::Result> ProcessItemAsync(Handle<ShopPanelItemChild> view, Ref<DataShop> data, bool isFast);
  Task<> BuyPackageAsync(Ref<DataShop> data);
  /// Answers the draw that the player wants next, or null.
  Task<Ref<DataShop>> ShowItemGoodsAsync(Ref<DataShop> data, List<Ref<DataRewardItem>> goods, bool isFast);

  List<Ref<DataShop>> _rows;
  bool _isBuying = false;
};
