#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/equipment/rune/EquipRuneSlotView.h"

class DataEquip;
class UserCharacterModel;
class UserDataModel;
class UserEquipModel;
class UserItemModel;

/// Where the player sets runes into the hero's slots, levels, locks and sells them, and buys further slots. Or one
/// rune, only to be looked at. Both end when the window has closed.
class EquipRunePopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character, int32_t slot);
  Task<> ShowAsync(Ref<DataEquip> dataEquip);
  bool UseBasePopupFrame() const override { return false; }

private:
  using Runes = List<Ref<UserEquipModel>>;

  static Ref<UserItemModel> Flour();
  bool IsSlotted(const UserEquipModel& rune) const;
  bool IsMultiSell() const { return _multiSellButtonRoot->IsSelfActive(); }

  // ---- Showing and setting
  void Listen();
  void InitializeInventoryView(Ref<UserEquipModel> firstItem = nullptr);
  void AnswerListTap(EquipListViewItem& cell);
  void AnswerSlotTap(int32_t slot);
  /// Null goes back to the slot's rune.
  void SelectEntry(Ref<EquipListViewData> entry);
  void SelectEquip(Ref<UserEquipModel> rune);
  Task<> UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock);
  void UpdateInventoryCurrentEquipView();
  void EmptySetting();
  void ChangeEquip();
  void UnEquip();

  // ---- Paying, locking and selling
  void ListenToActions();
  /// Runs one that asks or pays, unless another is under way.
  Task<> OneAtATime(std::function<Task<bool>()> action);
  Task<bool> LevelUpAsync();
  Task<bool> UnlockSlotAsync(int32_t slot);
  void ToggleLock();
  void SetMultiSell(bool isOn);
  void UnCheck(EquipListViewData& entry);
  Task<bool> Sell(Runes runes);

  Ref<UserDataModel> _userDataModel;
  Ref<UserCharacterModel> _userCharacterModel;
  int32_t _currentSlot = 0;
  Ref<UserEquipModel> _currentEquipModel;            // null in an empty slot
  Ref<UserEquipModel> _currentDisplayingEquipModel;  // that, or the rune of the selected entry
  Ref<EquipListViewData> _selected;
  Runes _multiList;
  bool _isUpdated = false, _isBusy = false;

  Handle<Text> _titleText;
  Handle<EquipInfoView> _info;
  Handle<WornEquipView> _worn;
  Handle<EquipListView> _equipListView;
  Handle<EquipRuneSlotView> _runeSlotView;
  Handle<Node> _inventoryRoot, _changeButtonRoot, _levelupButtonRoot, _multiSellButtonRoot;
  Handle<CostButton> _levelup;
  Handle<Button> _closeButton, _infoButton, _share, _sell, _change, _unEquip, _multiSellMode, _multiSellConfirm,
      _multiSellCancel;
  FIELDS(_titleText, _info, _worn, _equipListView, _runeSlotView, _inventoryRoot, _changeButtonRoot, _levelupButtonRoot,
         _multiSellButtonRoot, _levelup, _closeButton, _infoButton, _share, _sell, _change, _unEquip, _multiSellMode,
         _multiSellConfirm, _multiSellCancel)
};
