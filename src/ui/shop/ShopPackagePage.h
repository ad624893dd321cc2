#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "ui/kit/RowCopies.h"
#include "ui/shop/ShopPanelPackageCarousel.h"

enum class E_ShopItemType : int32_t;
class ShopPurchases;

/// A heading over a carousel of packages. It hides where none is on sale.
class ShopPackageSection : public Component {
public:
  void Show(E_ShopItemType type, const List<Ref<DataShop>>& rows, const Ref<ShopPurchases>& purchases);

private:
  bool _isSelling = false;
  Handle<ShopPanelPackageCarousel> _strip;
  FIELDS(_strip)
};

/// The shop's page of packages, with buttons that scroll it where it is long.
class ShopPackagePage : public Component {
public:
  void Fill(const List<Ref<DataShop>>& rows, const Ref<ShopPurchases>& purchases);
  void CheckPackageScroll();

protected:
  void Awake() override;

private:
  void Scroll(float direction);

  RowCopies<ShopPackageSection> _ladders;
  Handle<ShopPackageSection> _limited, _regular, _steps;
  Handle<ScrollView> _scroll;
  Handle<Button> _up, _down;
  FIELDS(_limited, _regular, _steps, _scroll, _up, _down)
};
