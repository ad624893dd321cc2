#pragma once
#include <functional>
#include <string>

#include "domain/data/raid/DataRaidRoom.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/recovery/RecoveryTimerView.h"

class UserDataModel;

struct RaidListPopupListContext : Object {
  Subject<Ref<DataRaidRoom>> SubjectClick;
};

class RaidListPopupListViewItem : public ListItemViewAnimation<Ref<DataRaidRoom>, RaidListPopupListContext> {
public:
  void OnCreated(const Ref<DataRaidRoom>& room, int32_t index) override;
  void UpdateData(const Ref<DataRaidRoom>& room) override;

private:
  Ref<DataRaidRoom> _room;

  Handle<PlainText> _nick, _roomid;
  Handle<Text> _title, _userCount, _entryEquipLevel;
  Handle<CharacterIconView> _characterIcon;
  Handle<Button> _button;
  Handle<Node> _closed;
  FIELDS(_title, _nick, _roomid, _userCount, _entryEquipLevel, _characterIcon, _button, _closed)
};

class RaidListPopupListView : public VerticalListView<RaidListPopupListViewItem> {
public:
  /// The newest first.
  void Show(const List<Ref<DataRaidRoom>>& rooms);
  /// Brings the row of a room up to date. One that can be joined, and has none yet, gets it at the end.
  void UpdateView(const Ref<DataRaidRoom>& room);
  Observable<Ref<DataRaidRoom>>& OnClick() { return _shared->SubjectClick; }

private:
  Ref<RaidListPopupListContext> _shared = New<RaidListPopupListContext>();
};

/// The public raids, a line for the id of any other, and the way to a new one.
class RaidListPopup : public PopupBase {
public:
  /// The room that the player has joined or made, and paid for; null where there is none.
  Task<Ref<DataRaidRoom>> ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> hero);
  Observable<Ref<DataRaidRoom>>& OnClick() { return _listView->OnClick(); }
  /// Without a price.
  static Task<bool> RoomEnter(std::string roomId, Ref<UserDataModel> user, Ref<UserCharacterModel> hero);

protected:
  void OnDestroy() override;

private:
  /// One attempt at a time. The window doesn't close during one, and does after one that got the player in.
  Task<> TryAsync(std::function<Task<bool>()> attempt);
  Task<bool> JoinListedAsync(Ref<DataRaidRoom> room);
  Task<bool> JoinTypedAsync();
  Task<bool> JoinAsync(std::string roomId);
  Task<bool> CreateAsync();

  Ref<UserDataModel> _user;
  Ref<UserCharacterModel> _hero;
  Ref<UserRecoveryModel> _entries;
  Completion<bool> _entered;
  bool _isTrying = false;

  Handle<RaidListPopupListView> _listView;
  Handle<InputField> _inputField;
  Handle<Button> _close, _btnRoomEnter, _btnRoomCreate;
  Handle<FillAmountRecoveryTimerView> _recoveryView;
  FIELDS(_listView, _inputField, _close, _btnRoomEnter, _btnRoomCreate, _recoveryView)
};
