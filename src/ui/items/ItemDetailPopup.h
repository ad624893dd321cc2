#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/ItemIconView.h"

class DataItem;
class UserItemModel;

/// One item with its name and description. Of those that the player holds, some lead to the shop, and tickets let the
/// player choose a piece of equipment or a skill.
class ItemDetailPopup : public PopupBase {
public:
  /// An item that the player holds. True where the player has left for the shop.
  Task<bool> ShowAsync(Ref<UserItemModel> data);
  /// Any item, to be looked at only.
  Task<> ShowAsync(Ref<DataItem> data);
  // True where the ticket was spent.
  Task<bool> UseSelectEquip(Ref<UserItemModel> data);
  Task<bool> UseSelectSkill(Ref<UserItemModel> data);
  bool UseBasePopupFrame() const override { return false; }

private:
  void ShowTexts(const DataItem& item);
  Task<> RunAsync();
  Task<> UseAsync(Ref<UserItemModel> data);

  bool _close = false;
  Handle<Text> _desc, _title;
  Handle<ItemIconView> _icon;
  Handle<Button> _btnUse, _btnClose;
  FIELDS(_desc, _title, _icon, _btnUse, _btnClose)
};
