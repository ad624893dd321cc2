#pragma once
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/raid/DataRaidUser.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"

/// A member of a raid: their hero and, where there is room, their name.
class RaidPanelUserItem : public Component {
public:
  void Initialize(Ref<DataRaidUser> member);

protected:
  void Awake() override;

private:
  Ref<DataRaidUser> _data;

  Maybe<PlainText> _text;
  Handle<CharacterIconView> _iconView;
  FIELDS(_text, _iconView)
};

/// One fight of a raid, with the members who have begun a battle there. It follows that fight's log by itself.
class RaidCard : public Component {
public:
  const Ref<DataRaidBattleRoom>& Data() const { return _data; }
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_button); }
  void Bind(Ref<DataRaidBattleRoom> room);
  virtual void ShowState() = 0;

  Handle<Text> _text;
  Handle<Button> _button;
  Handle<Node> _clear;
  Handle<RaidPanelUserItem> _userTemplate;
  FIELDS(_text, _button, _clear, _userTemplate)

private:
  void ShowUsers();

  Ref<DataRaidBattleRoom> _data;
  RowCopies<RaidPanelUserItem> _users;
  Subscriptions _following;
};

/// Its piece is `RaidBossCard`.
class RaidPanelBattleRoomBoss : public RaidCard {
public:
  void Initialize(Ref<DataRaidRoom> room);
  void SetLock(bool enable);
  void UpdateHp();
  Observable<>& OnClickLock() { return ButtonClickEventHelper::OnClickEvent(_lockButton); }

protected:
  void ShowState() override;

private:
  Ref<DataRaidRoom> _room;

  Handle<Button> _lockButton;
  Handle<Slider> _health;
  FIELDS(_lockButton, _health)
};

/// Its piece is `RaidStageCard`.
class RaidPanelBattleRoomItem : public RaidCard {
public:
  void Initialize(const Ref<DataRaidBattleRoom>& battleRoom);

protected:
  void ShowState() override;

private:
  Handle<Text> _name;
  Handle<Node> _battle, _warning, _iconBoss, _iconZako;
  FIELDS(_name, _battle, _warning, _iconBoss, _iconZako)
};

/// Asks whether to fight in a room.
class RaidBattleReadyPopup : public PopupBase {
  Handle<Text> _desc, _special;
  Handle<Node> _specialRoot;
  Handle<RaidPanelBattleRoomItem> _stage;
  Handle<RaidPanelBattleRoomBoss> _stageBoss;
  FIELDS(_desc, _special, _specialRoot, _stage, _stageBoss)

public:
  Task<bool> ShowAsync(Ref<DataRaidRoom> room, Ref<DataRaidBattleRoom> battle, std::string desc);
};
