#pragma once
#include <optional>
#include <vector>

#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipListView.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/effects/GrowthEffect.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"

class CharacterStatusEntity;
class DataEquip;
class UpgradeTable;
class UserEquipModel;
class UserItemUseCase;

/// One stat of the piece that a window shows.
class EquipDetailPopupMainStatusView : public Component {
  Handle<Image> _icon;
  Handle<Text> _textValue, _textType;
  FIELDS(_icon, _textValue, _textType)

public:
  void Initialize(const CharacterStatusEntity& status);
};

/// What the player holds of each item that an upgrade needs.
class EquipDetailPopupMaterialView : public Component {
  RowCopies<ItemIconView> _materialCaches;
  Handle<ItemIconView> _template;
  FIELDS(_template)

public:
  Task<> InitializeAsync(Ref<UserItemUseCase> itemUseCase, Ref<UpgradeTable> upgradeTable);
};

/// The large display of a piece or a rune: cell, level, stats, abilities and lock. Its piece is `EquipInfo`.
class EquipInfoView : public Component {
public:
  EquipIconView& Icon() const { return *_iconView; }
  AbilityView& Abilities() const { return *_abilityView; }
  const Handle<Button>& LockButton() const { return _lockButton; }

  /// Stats and level at once; ends when the abilities stand.
  Task<> ShowAsync(Ref<DataEquip> piece, bool isNew, bool showSkillLock);
  void UpdateStatus(const Ref<DataEquip>& piece);
  /// The levels that abilities add stand apart.
  void ShowLevel(const DataEquip& piece);
  void ShowLock(bool isLock);
  /// For a new level.
  void Celebrate() { _sparks->Play(); }
  /// For a piece that is only looked at.
  void HideLevelAndLock();
  /// Room for all abilities that show now, where nothing stands below: an effect that has just been drawn is the last
  /// one. Elsewhere the room is the same for every piece, so that the list below never moves.
  void GiveWholeRoom();

private:
  Handle<EquipIconView> _iconView;
  Handle<GrowthEffect> _sparks;
  Handle<Text> _levelInfoText;
  std::vector<Handle<EquipDetailPopupMainStatusView>> _mainStatusViews;
  Handle<AbilityView> _abilityView;
  Handle<Button> _lockButton;
  Handle<Node> _plainNote;  // for a piece that never has abilities
  Handle<Node> _lockMark, _unlockMark;
  Handle<Box> _room;  // of the abilities
  FIELDS(_iconView, _sparks, _levelInfoText, _mainStatusViews, _abilityView, _lockButton, _plainNote, _lockMark,
         _unlockMark, _room)
};

/// What the hero wears in the slot, beside the list of the others. Its piece is `WornEquip`.
class WornEquipView : public Component {
  Handle<EquipIconView> _icon;
  Handle<Node> _selected;
  Handle<EquipStatLine> _status, _gain, _raisedGain;
  Handle<Node> _trial, _raised;
  Handle<Text> _raisedNote;
  FIELDS(_icon, _selected, _status, _trial, _gain, _raised, _raisedNote, _raisedGain)

public:
  /// With its own level; null for an empty slot.
  void Show(const Ref<UserEquipModel>& piece);
  void Select(bool isSelected) { _selected->SetActive(isSelected); }
  /// Below the worn piece, what the hero would gain by the other, and what if both had the same level: a better find
  /// often has a lower one. Nothing where there is none.
  void Compare(const Ref<GearTrial>& trial, const Ref<UserEquipModel>& worn, const Ref<UserEquipModel>& other);
  Observable<>& OnClick() { return _icon->OnClick(); }
};

/// A button with the price of one item in plain digits, red where the player is short. Its piece is `ButtonCost`.
class CostButton : public Component {
public:
  const Handle<::Button>& Button() const { return _button; }
  void Show(int32_t itemId, int64_t price);
  /// There is nothing more to buy.
  void ShowNone(int32_t itemId);
  /// Once, for a purchase.
  void Shine();

private:
  void ShowIcon(int32_t itemId);

  int32_t _itemId = 0;
  std::optional<Tween> _tw;
  Handle<::Button> _button;
  Handle<Image> _icon;
  Handle<Text> _price;
  Handle<Effect> _shiny;
  FIELDS(_button, _icon, _price, _shiny)
};

/// The places for the pieces that are to be used up. Its piece is `MaterialSlots`.
class EquipMaterialSlots : public Component {
public:
  /// So many empty places from now on.
  void Reset(int32_t count);
  /// Takes the piece out, or puts it into the first free place. Tells whether it lies in one now.
  bool Toggle(const Ref<UserEquipModel>& piece);
  bool IsFull() const { return !_pieces.Contains(nullptr); }
  /// In the order of their places.
  List<Ref<UserEquipModel>> Pieces() const;

private:
  List<Ref<UserEquipModel>> _pieces;  // null in a free place
  RowCopies<EquipIconView> _materialIcons;
  Handle<EquipIconView> _template;
  bool _showsLevel = false;
  FIELDS(_template, _showsLevel)
};
