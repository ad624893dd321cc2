#pragma once
#include "engine/ui/widgets/Image.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"
#include "master/define/EquipEnums.h"
#include "ui/equipment/EquipInventoryPopup.h"
#include "ui/kit/HoldToRepeat.h"

class UserCharacterModel;

/// The hub of the equipment windows: what the hero wears in a slot beside all other pieces of its type, with all that
/// can be done to them.
class EquipDetailPopup : public EquipInventoryPopup {
public:
  using EquipInventoryPopup::ShowAsync;
  /// Ends when the window has closed.
  Task<> ShowAsync(E_EquipSlot slot);

private:
  Ref<UserEquipModel> Worn() const override;
  EquipListViewData::Entries Others() const override;
  bool Wear(const Ref<UserEquipModel>& piece) override;
  void ShowLevelUpPrice() override;
  void CompareOthers() override;
  void ShowButtons(const Ref<UserEquipModel>& piece) override;

  void Listen();
  void OpenSlot(int32_t index);
  void ShowStrongest();

  // ---- Levels, always of the worn piece
  bool LevelUp();
  void BeginHold();
  /// Levels of the worn piece have been bought.
  void TellGrowth();
  /// Tells whether the hold has bought a level.
  bool EndHold();
  void FlushLog();
  Task<> ShowRubyUpgradePopup();

  // ---- Of the piece on display
  Task<bool> Sell(Ref<UserEquipModel> piece);
  Task<bool> CompleteSaleAsync(Ref<UserEquipModel> piece, int32_t rewardId);
  Task<> ShowGradeUpPopup();
  Task<> ShowRenewalPopup();
  Task<> ShowChangeSkillPopup();
  template <class Window>
  Task<> WorkOnDisplayed();

  E_EquipSlot _currentSlot = E_EquipSlot::Weapon;
  Ref<GearTrial> _trial;           // null where nothing is worn
  Ref<UserEquipModel> _strongest;  // of the others; null where none beats the worn one
  HoldToRepeat _hold;
  int64_t _useCoin = 0;  // not logged yet

  Handle<TabButtonController> _tabController;
  std::vector<Handle<Node>> _slotNew;
  Handle<Node> _works, _noWorks;  // the row of buttons for epic pieces, and what stands there for others
  Handle<Node> _isWorn;           // beside the levels, where no other piece is stronger
  Handle<Button> _showStronger;   // in its place: levels stay with the piece that they are bought for
  Handle<EventTriggerHandler> _levelUpTriggerHandler;
  Handle<Button> _overLevelButton, _legendButton, _renewalButton, _changeSkillButton;
  Handle<Image> _changeSkillIcon;
  FIELDS(_tabController, _slotNew, _works, _noWorks, _isWorn, _showStronger, _levelUpTriggerHandler, _overLevelButton,
         _legendButton, _renewalButton, _changeSkillButton, _changeSkillIcon)
};

/// How the side scenes reach that window.
class EquipDetailPopupUseCase : public Object {
public:
  /// Only the hero in play can change its gear; another's piece is shown.
  Task<> ShowPopupAsync(Ref<UserCharacterModel> characterModel, E_EquipSlot slot);
  /// Only to be looked at.
  Task<> ShowPopupAsync(Ref<UserEquipModel> equipModel);
};
