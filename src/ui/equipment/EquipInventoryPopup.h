#pragma once
#include <functional>
#include <unordered_map>

#include "engine/ui/layout/TallBox.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"

class DataEquip;
class UserEquipModel;

/// The base of the windows of gear and of runes: what the hero wears in a slot beside all else that would go there, and
/// what can be done with the piece on display. Store, order and prices are the windows' own.
class EquipInventoryPopup : public PopupBase {
public:
  /// One piece, only to be looked at; ends when the window has closed. `isShowRandomOption` adds a row for each ability
  /// that such a piece would roll.
  Task<> ShowAsync(Ref<DataEquip> dataEquip, bool isShowRandomOption = false);
  bool UseBasePopupFrame() const override { return false; }

protected:
  /// What the slot holds; null for an empty one.
  virtual Ref<UserEquipModel> Worn() const = 0;
  /// All else that would go into it, as the list shows it.
  virtual EquipListViewData::Entries Others() const = 0;
  /// Puts a piece into the slot. False where that can't be.
  virtual bool Wear(const Ref<UserEquipModel>& piece) = 0;
  virtual void ShowLevelUpPrice() = 0;
  /// The worn piece is another, or stronger.
  virtual void CompareOthers() {}
  /// With all else that only this window tells of the piece, and the title where there is none.
  virtual void ShowButtons(const Ref<UserEquipModel>& piece) = 0;

  /// Shows the slot, and ends when the player leaves.
  Task<> ShowInventoryAsync();
  /// Back to what the slot holds. `first` heads the list.
  void InitializeInventoryView(const Ref<UserEquipModel>& first = nullptr);
  /// Null goes back to the worn piece.
  void SelectEntry(Ref<EquipListViewData> entry);
  /// That of the selected entry, or the worn one.
  Ref<UserEquipModel> Displayed() const { return _selected ? _selected->Data() : Worn(); }
  void UpdateInventoryCurrentEquipView();
  void ChangeEquip();
  /// The worn piece has a new level, which is paid for.
  void TellLevelUp();
  /// Runs what asks or pays, unless such is under way.
  Task<> OneAtATime(std::function<Task<bool>()> action);

  Ref<EquipListViewData> _selected;
  bool _isUpdated = false;  // by a level

  Handle<Text> _titleText;
  Handle<EquipInfoView> _info;
  Maybe<WornEquipView> _worn;  // where the slot itself doesn't show it
  Handle<EquipListView> _equipListView;
  Handle<Node> _levelupButtonRoot, _changeButtonRoot;
  Handle<CostButton> _levelup;
  Handle<Button> _closeButton, _infoButton, _change, _sell;
  Maybe<Button> _weaponInfoButton;

private:
  void KeepPlaces(const EquipListViewData::Entries& entries, const Ref<UserEquipModel>& first);
  void Listen();
  Task<> UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock);
  void ToggleLock();

  bool _isBusy = false;
  std::unordered_map<uint32_t, int32_t> _places;  // in the lists, by uid

  std::vector<Handle<Node>> _inventoryParts;  // all but the display
  Handle<TallBox> _page;
  Maybe<Image> _pageGround;
  Handle<Node> _emptyRoot;  // in place of the display
  Handle<Button> _share;
  FIELDS(_info, _worn, _equipListView, _levelupButtonRoot, _changeButtonRoot, _levelup, _closeButton, _infoButton,
         _change, _sell, _weaponInfoButton, _titleText, _inventoryParts, _page, _pageGround, _emptyRoot, _share)
};
