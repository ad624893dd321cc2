#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"
#include "master/define/ItemEnums.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/kit/HoldToRepeat.h"

class DataEquip;
class UserCharacterModel;
class UserDataModel;
class UserEquipModel;

/// The hub of the equipment windows: what the hero wears in a slot beside all other pieces of its type, with all that
/// can be done to them. Or one piece, only to be looked at. Both end when the window has closed.
class EquipDetailPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character, Ref<UserEquipModel> equip,
                   E_EquipSlot slot);
  /// `isShowRandomOption` adds a row for each ability that such a piece would roll.
  Task<> ShowAsync(Ref<DataEquip> dataEquip, bool isShowRandomOption);
  bool UseBasePopupFrame() const override { return false; }

private:
  // ---- Showing
  void ListenToInventory();
  void ListenToActions();
  void ShowGradeButtons(const DataEquip& piece);
  void OpenSlot(int32_t index);
  void InitializeInventoryView();
  /// Null goes back to the worn piece.
  void SelectEntry(Ref<EquipListViewData> entry);
  void SelectEquip(Ref<UserEquipModel> piece);
  Task<> UpdateMainEquipInfo(Ref<DataEquip> dataEquip, bool isNew, bool showSkillLock);
  void UpdateInventoryCurrentEquipView();

  // ---- Levels, always of the worn piece
  int32_t LevelUpPrice() const;
  void ShowLevelUpPrice();
  bool LevelUp(bool isFastMode);
  void BeginHold();
  /// Tells whether the hold had begun to repeat.
  bool EndHold();
  void FlushLog();
  Task<> ShowRubyUpgradePopup();

  // ---- Of the piece on display
  void ChangeEquip();
  void ToggleLock();
  Task<bool> Sell(Ref<UserEquipModel> piece);
  Task<bool> CompleteSaleAsync(Ref<UserEquipModel> piece, int32_t rewardId);
  Task<> ShowGradeUpPopup();
  Task<> ShowRenewalPopup();
  Task<> ShowChangeSkillPopup();
  template <class Window>
  Task<> WorkOnDisplayed();

  Ref<UserDataModel> _userDataModel;
  Ref<UserCharacterModel> _userCharacterModel;
  E_EquipSlot _currentSlot = E_EquipSlot::Weapon;
  Ref<UserEquipModel> _currentEquipModel;            // null in an empty slot
  Ref<UserEquipModel> _currentDisplayingEquipModel;  // that, or the piece of the selected entry
  Ref<EquipListViewData> _selected;
  HoldToRepeat _hold;
  int64_t _useCoin = 0;  // not logged yet
  bool _isUpdated = false, _isSellProcess = false;

  Handle<Text> _titleText;
  Handle<EquipInfoView> _info;
  Handle<WornEquipView> _worn;
  Handle<EquipListView> _equipListView;
  Handle<TabButtonController> _tabController;
  std::vector<Handle<Node>> _slotNew;
  Handle<Node> _inventoryRoot, _levelupButtonRoot, _changeButtonRoot;
  Handle<CostButton> _levelup;
  Handle<EventTriggerHandler> _levelUpTriggerHandler;
  Handle<Button> _closeButton, _share, _overLevelButton, _legendButton, _renewalButton, _changeSkillButton,
      _weaponInfoButton, _infoButton, _change, _sell;
  Handle<Image> _changeSkillIcon;
  FIELDS(_titleText, _info, _worn, _equipListView, _tabController, _slotNew, _inventoryRoot, _levelupButtonRoot,
         _changeButtonRoot, _levelup, _levelUpTriggerHandler, _closeButton, _share, _overLevelButton, _legendButton,
         _renewalButton, _changeSkillButton, _weaponInfoButton, _infoButton, _change, _sell, _changeSkillIcon)
};

/// How the side scenes reach that window.
class EquipDetailPopupUseCase : public Object {
public:
  explicit EquipDetailPopupUseCase(Ref<UserDataModel> userModel) : _userModel(std::move(userModel)) {}

  Task<> ShowPopupAsync(Ref<UserCharacterModel> characterModel, E_EquipSlot slot);
  /// Only to be looked at.
  Task<> ShowPopupAsync(Ref<UserEquipModel> equipModel);

private:
  Ref<UserDataModel> _userModel;
};
