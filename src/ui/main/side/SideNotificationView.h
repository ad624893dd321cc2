#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

class IconLoader;
struct UserTreasureEntity;

/// The chests of one kind.
class SideNotificationViewItem : public Component {
public:
  void Initialize(int32_t id, Ref<IconLoader> iconLoader);
  int32_t Id() const { return _id; }
  void SetCount(int32_t count);
  void ButtonEnable(bool enable);
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  int32_t _id = 0;

  Handle<Image> _icon;
  Handle<Button> _button;
  Handle<Node> _countRoot;
  Handle<Text> _name, _count;
  Maybe<Node> _effect;
  FIELDS(_icon, _button, _name, _countRoot, _count, _effect)
};

/// What waits for the player: chests to open, abilities to pick, and the raid room that was entered.
class SideNotificationView : public Component {
public:
  using Treasures = List<Ref<UserTreasureEntity>>;

  /// Adds these to what it holds; a chest that it has already is passed over.
  Task<> InitializeAsync(Treasures treasures);
  Task<> AddTreasureAsync(Ref<UserTreasureEntity> treasure);
  Handle<SideNotificationViewItem> CreateItem(int32_t id, Ref<IconLoader> iconLoader);
  /// Hidden at 0.
  void SetRandomAbilityButton(int32_t count);
  /// Nothing shows until `SetParkingStage`: what can't be used doesn't hide the fight.
  void SetBossMode() { SetEnabledAll(false); }
  void SetParkingStage() { SetEnabledAll(true); }

  /// The chests to open. Those that the player still has afterwards stay.
  Observable<Treasures>& OnClickTreasure() { return _subjectTreasureClick; }
  Observable<>& OnClickRandomAbility() { return ButtonClickEventHelper::OnClickEvent(_abilityButton); }
  Observable<>& OnClickRaid() { return ButtonClickEventHelper::OnClickEvent(_raidButton); }
  /// Hidden until the raids show it.
  const Handle<Button>& RaidButton() const { return _raidButton; }

private:
  struct Notice {
    Handle<SideNotificationViewItem> View;
    Treasures Chests;  // in the order in which they came
  };

  void SetEnabledAll(bool enabled);
  void HandOver(int32_t treasureId);

  Map<int32_t, Notice> _notices;
  Subject<Treasures> _subjectTreasureClick;
  bool _isBossMode = false, _isProcessTreasureOpen = false;

  Handle<SideNotificationViewItem> _template;
  Handle<Node> _root;
  Handle<CanvasGroup> _group;
  Handle<Button> _abilityButton, _raidButton;
  Handle<Text> _abilityCount;
  FIELDS(_template, _root, _group, _abilityButton, _raidButton, _abilityCount)
};
