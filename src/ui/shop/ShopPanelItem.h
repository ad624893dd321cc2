#pragma once
#include "domain/data/shop/DataShop.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/odds/ChestLevelView.h"
#include "ui/shop/ShopPanelItemChild.h"

enum class E_Localize : int32_t;
class UserChestLevelModel;

/// A section of the shop: a title over some of its rows. Without rows it is hidden.
class ShopPanelItem : public Component {
public:
  virtual Task<> InitializeAsync(E_Localize title, List<Ref<DataShop>> rows);
  /// After each purchase in it.
  virtual void UpdateViewByChild() {}

  std::span<const Handle<ShopPanelItemChild>> Items() const { return _cacheItems.Shown(); }
  Observable<Handle<ShopPanelItemChild>>& OnClick() { return _subjectClick; }

private:
  RowCopies<ShopPanelItemChild> _cacheItems;
  Subscriptions _dispose;
  Subject<Handle<ShopPanelItemChild>> _subjectClick;

  Handle<ShopPanelItemChild> _template;
  Handle<Text> _title;
  Maybe<Text> _remainTime;
  FIELDS(_template, _title, _remainTime)
};

/// A section of draws, with the level of their chest. A touch on the reward of a level claims it where it is due.
class ShopPanelItemGacha : public ShopPanelItem {
public:
  Task<> InitializeAsync(E_Localize title, List<Ref<DataShop>> rows) override;
  void UpdateViewByChild() override;

private:
  void ShowChest(int32_t key);
  Task<> ClaimAsync();

  Ref<UserChestLevelModel> _chestModel;
  bool _isClaiming = false;
  Subscriptions _disposeChest;

  Handle<ChestLevelView> _chestLevelView;
  FIELDS(_chestLevelView)
};
