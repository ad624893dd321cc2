#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/SelectListViews.h"

class DataEquip;

/// Lets the player choose among pieces that nobody owns yet. Answers the confirmed one, or null. Only its own buttons
/// close it.
class SelectEquipListPopup : public PopupBase {
public:
  Task<Ref<DataEquip>> ShowAsync(List<Ref<DataEquip>> equips, std::string title, std::string tip);
  bool UseBasePopupFrame() const override { return false; }

private:
  void Choose(SelectEquipListViewItem& cell);
  Task<> ConfirmAsync(Completion<Ref<DataEquip>> choice);

  Ref<DataEquip> _selectEquip;
  Handle<Text> _title, _desc;
  Handle<SelectEquipListView> _listview;
  Handle<Button> _btnClose, _btnInfo, _btnConfirm;
  FIELDS(_title, _desc, _listview, _btnClose, _btnInfo, _btnConfirm)
};
