#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/kit/icons/EquipIconView.h"

class UserCharacterModel;
class UserDataModel;
class UserEquipModel;

/// The base of the windows that change one piece, the target, by using up others of its type.
class EquipWorkPopup : public PopupBase {
public:
  /// Answers whether the target was changed.
  Task<bool> ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> character, Ref<UserEquipModel> equip);
  bool UseBasePopupFrame() const override { return false; }

protected:
  /// `targetGrade` is that of the materials. The tip shows by itself the first time, and on the info button.
  EquipWorkPopup(int32_t targetGrade, E_Localize tip) : _targetGrade(targetGrade), _tip(tip) {}

  /// Fills and wires what is the window's own, before it shows.
  virtual Task<> PrepareAsync() = 0;
  virtual void OnClosing() {}
  virtual bool IsOffered(uint32_t uid) const { return true; }
  /// A piece that isn't locked was tapped.
  virtual void Pick(EquipListViewItem& cell) = 0;

  void InitializeInventoryView();
  /// False, with a word to the player, where one has been locked or has gone since it was picked.
  bool CheckMaterials(const EquipActions::Pieces& materials);
  /// Once the target is changed and paid for. Nothing is awaited or saved between the price and the result, so a save
  /// holds all of it or none.
  void Settle(const EquipActions::Pieces& materials, int64_t refund);
  Task<> ShowResultAsync();

  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _userCharacterModel;
  Ref<UserEquipModel> _currentEquipModel;
  bool _isUpdated = false, _isProcess = false;

  Handle<Text> _titleText, _tipText;
  Handle<EquipIconView> _currentEquipIconView;
  Handle<EquipListView> _equipListView;
  Handle<Button> _infoButton, _closeButton;
  FIELDS(_titleText, _tipText, _currentEquipIconView, _equipListView, _infoButton, _closeButton)

private:
  void TellTipOnce();

  int32_t _targetGrade;
  E_Localize _tip;
};

/// Those of them that take several materials, in a row of places.
class EquipMaterialPopup : public EquipWorkPopup {
protected:
  using EquipWorkPopup::EquipWorkPopup;

  void Pick(EquipListViewItem& cell) override;
  void ResetSlots(int32_t count);
  /// While it is, neither the button nor the list answers.
  void SetProcess(bool isProcess);
  /// The table of the target's skill tree; nothing where it has no tree.
  std::optional<int32_t> SkillTable(int32_t grade) const;
  /// Saves, plays the animation and shows the target as it is now.
  Task<> CelebrateAsync();

  Handle<EquipMaterialSlots> _materials;
  Handle<Button> _levelup;
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_materials, _levelup, _animation)
};
