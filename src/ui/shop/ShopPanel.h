#pragma once
#include <functional>

#include "engine/core/Fields.h"
#include "engine/ui/widgets/Button.h"
#include "ui/kit/BattlePanelBase.h"

enum class E_ShopItemType : int32_t;
class Box;
class CharacterIconView;
class DataShop;
class Image;
class ScrollView;
class ShopPackagePage;
class ShopPanelItem;
class ShopPurchases;
class TabButtonController;
class Text;
class TimeSales;
class TutorialBox;
class UserCharacterModel;
class UserDataModel;

/// The shop's tab: time sale, chests, gems and coins, the doors to the smaller shops, and the packages on a page of
/// their own. Its sections are filled once, its packages at each opening; the time sale turns also while it is hidden,
/// and then marks the tab.
class ShopPanel : public BattlePanelBase {
public:
  /// Ends when that shop has closed. It needs no panel.
  static Task<> ShowMistrelShopPopup();

  ShopPanel();
  ~ShopPanel() override;

  /// Once. The panel is hidden afterwards.
  Task<> InitializeAsync();

  void MoveToMistrelShop();
  void MoveToTradeShop();
  void TutorialBoxGachaEquip() { PointAt(_equip, _tutorialBoxEquip, _disposeTutoEquip); }
  void TutorialBoxGachaSkill() { PointAt(_special, _tutorialBoxSkill, _disposeTutoSkill); }

  // Out of line, so that this header needn't include each view.
  void VisitFields(FieldVisitor& visitor) override;

protected:
  Task<> OnShowAsync() override;

private:
  List<Ref<DataShop>> RowsOf(E_ShopItemType type) const;
  void InitializeTabs();
  Task<> InitializeSectionsAsync();
  Task<> InitializeDoorsAsync();
  void PointAt(const Handle<ShopPanelItem>& section, const Handle<TutorialBox>& box, Subscription& firstClick);
  /// With what the player holds.
  void UpdatePrices() const;
  /// What time changes.
  void Renew();
  Task<> UpdateTimeSales();

  List<Ref<DataShop>> _datas;
  Ref<TimeSales> _timeSales;
  Ref<ShopPurchases> _purchases;
  List<Handle<ShopPanelItem>> _items;
  Subscription _disposeTutoEquip, _disposeTutoSkill;

  Handle<ShopPanelItem> _free, _equip, _payEquip, _paySkill, _special, _pickupSkill, _gem, _coin;
  Handle<Text> _timeSaleTime;
  Handle<ShopPackagePage> _packages;
  Handle<Node> _tabPackageNew;
  Handle<CharacterIconView> _characterIconView;
  Handle<Button> _characterButton, _mileageButton, _payGemShopButton, _mistrelShopButton, _tradeshopButton;
  Handle<Button> _toMistrelShopButton;
  Handle<Image> _mileageIcon, _tradeShopIcon;
  Handle<TabButtonController> _tabController;
  Handle<ScrollView> _mainScrollRect;
  Handle<TutorialBox> _tutorialBoxEquip, _tutorialBoxSkill;
};
