#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"

class UserItemModel;

/// The items that the player holds, those that can be used first, and the gems.
class ItemInventoryPopup : public PopupBase {
public:
  /// Stored items and currencies, without those that are hidden from the inventory.
  static List<Ref<UserItemModel>> Items();

  Task<> ShowAsync() override;
  bool UseBasePopupFrame() const override { return false; }

private:
  void ShowGems();
  Task<> LookAtAsync(Handle<ItemIconView> cell, Ref<UserItemModel> item);

  RowCopies<ItemIconView> _caches;
  Handle<ItemIconView> _template;
  Handle<Node> _empty;
  Handle<Button> _btn_close, _gemPay, _gemFree;
  Handle<Text> _txtGemFree, _txtGemPay;
  FIELDS(_template, _empty, _btn_close, _gemPay, _gemFree, _txtGemFree, _txtGemPay)
};

/// A frame for one item or piece of equipment; whoever opens it fills its cell.
class ItemGetPopup : public PopupBase {
  Handle<Node> _rootObject;
  Handle<ItemIconView> _itemIconView;
  Handle<EquipIconView> _equipIconView;
  FIELDS(_rootObject, _itemIconView, _equipIconView)
};
