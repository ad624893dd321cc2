/*
 * Lists raids and gets the player into one: by a row, by a typed id or by a new room. All three
 * ways run through TryAsync, which sets _entered when one succeeds; ShowAsync waits for that and
 * returns the current room. Joining takes its point after the room has let the player in, guided
 * by an OpenClaim note, while creating has paid in the form before the room is made. Room news is
 * watched from ShowAsync until OnDestroy and goes into the rows in place.
 */
#include "ui/modes/raid/RaidListPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/util/ProjectUtilText.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/TypedCode.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/PlatformError.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/OtherPlayer.h"
#include "ui/modes/raid/RaidCreatePopup.h"

namespace {

// The result is always false, so an attempt can refuse and return in one statement. The message
// isn't awaited, so the attempt ends while it is still open.
bool RefuseRaid(E_Localize reason) {
  PopupExtension::ShowOk(App::Popup(), reason).Forget();
  return false;
}

// This decides both what is listed at first and which rooms get a row later. Rooms that aren't
// public stay out of the list and are reached by their id.
bool CanBeJoined(const DataRaidRoom& room) { return room.IsPublic() && !room.IsClear() && !room.IsClosedForList(); }

/// Those that can be joined; where there are none, the last few, so that the list doesn't look dead.
List<Ref<DataRaidRoom>> RoomsToList() {
  auto open = App::Raid()->Rooms().Where([](auto& room) { return CanBeJoined(*room); });
  const int32_t least = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidListShowMin);
  // A minimum below 1 turns the fallback off, and the list may then be empty.
  if (!open.empty() || least < 1) return open;

  auto rooms = App::Raid()->Rooms().Where([](auto& room) { return room->IsPublic(); });
  // The fallback also takes closed and cleared rooms. With 0 hours their age doesn't matter; with
  // 24, a room made 25 hours ago is left out.
  if (const int32_t hours = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidListShowMinTime); hours != 0) {
    rooms.RemoveIf([=](auto& room) { return App::Ntp()->UtcNow() - room->CreateTime() > TimeSpan::FromHours(hours); });
  }
  // The order matters, as the trimming cuts from the end: with a minimum of 3, five rooms leave
  // the three newest.
  rooms.Sort([](auto& a, auto& b) { return a->CreateTs() > b->CreateTs(); });
  while (rooms.Count() > least) rooms.RemoveAt(rooms.size() - 1);
  return rooms;
}
}  // namespace

void RaidListPopupListViewItem::OnCreated(const Ref<DataRaidRoom>& room, int32_t index) {
  ListItemViewAnimation::OnCreated(room, index);
  // The handler reads _room at the time of the click, so it sends the room that UpdateData set
  // last, not the one the row was created with.
  _button->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(_room); });
}

void RaidListPopupListViewItem::UpdateData(const Ref<DataRaidRoom>& room) {
  _room = room;
  UIExtension::Set(_title, E_Localize::LevelUpFormat, room->RaidLevel());
  OtherPlayer::ShowName(_nick, room->Nick());
  OtherPlayer::ShowName(_roomid, room->RoomId());
  UIExtension::Set(_userCount, Format("{0}/{1} ", room->UserCount(), room->MaxUser()));
  OtherPlayer::ShowHero(_characterIcon, room->Dto()->HeroId);
  // Any of the three states shows the mark. Such rooms appear through the fallback, or when a
  // listed room changes.
  _closed->SetActive(room->IsClosed() || room->IsClear() || room->IsClosedForList());
  UIExtension::Set(_entryEquipLevel, RaidCreatePopup::EntryConditionText(room->EntryEquipLevel()));
}

void RaidListPopupListView::Show(const List<Ref<DataRaidRoom>>& rooms) {
  // Sorting a copy leaves the caller's list in its order.
  auto sorted = rooms.Copy();
  sorted.Sort([](auto& a, auto& b) { return a->CreateTs() > b->CreateTs(); });
  // The shared context goes in before the list, since the rows send their clicks through it.
  Initialize(_shared);
  SetList(sorted);
}

void RaidListPopupListView::UpdateView(const Ref<DataRaidRoom>& room) {
  auto listed = DataList().Find([&](auto& other) { return other->RoomId() == room->RoomId(); });
  // A listed room that can't be joined any more keeps its row and gets the closed mark. An
  // unlisted one in that state is ignored.
  if (!listed && CanBeJoined(*room)) AddList({room});
  if (!listed) return;
  // The listed object takes over the new data instead of being replaced, so rows that hold it stay
  // valid.
  listed->Update(room->Dto());
  UpdateViews();
}

Task<bool> RaidListPopup::RoomEnter(std::string roomId, Ref<UserDataModel> user, Ref<UserCharacterModel> hero) {
  return App::Raid()->JoinRoom(std::move(roomId), std::move(user), std::move(hero));
}

Task<Ref<DataRaidRoom>> RaidListPopup::ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> hero) {
  _user = user;
  _hero = hero;
  _entries = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Raid);
  _recoveryView->Initialize(_entries);
  App::Raid()->WatchRoomList(true);
  _listView->Show(RoomsToList());

  for (auto* news : {&App::Raid()->OnRoomListAdd(), &App::Raid()->OnRoomListUpdate()})
    news->Subscribe(this, [this](const Ref<DataRaidRoom>& room) { _listView->UpdateView(room); });
  OnClick().Subscribe(
      this, [this](const Ref<DataRaidRoom>& room) { return TryAsync([this, room] { return JoinListedAsync(room); }); });
  ButtonClickEventHelper::OnClickEvent(_btnRoomEnter).Subscribe(this, [this] {
    return TryAsync([this] { return JoinTypedAsync(); });
  });
  _btnRoomCreate->OnClick().Subscribe(this, [this] { return TryAsync([this] { return CreateAsync(); }); });
  // A close during an attempt is ignored, because the attempt may already be letting the player in
  // or taking a point.
  ButtonClickEventHelper::OnClickEvent(_close, "se_close").Subscribe(this, [this] {
    if (!_isTrying) _entered.Set(false);
  });

  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  BackKey::Register(_close);
  // Both the close button and a successful attempt end up here, with false and true.
  const bool isIn = co_await _entered;
  co_await HideAsync();
  co_return isIn ? App::Raid()->CurrentRoomInfo() : nullptr;
}

void RaidListPopup::OnDestroy() {
  // App::Raid() may already be gone when the window is destroyed at shutdown.
  if (App::Raid()) App::Raid()->WatchRoomList(false);
  // Without this, a ShowAsync that still waits would have nothing left to wake it.
  _entered.Cancel();
}

// The attempt is taken by value, so it lives in this coroutine for as long as it runs. A refusal
// leaves the window open for another try.
Task<> RaidListPopup::TryAsync(std::function<Task<bool>()> attempt) {
  if (_isTrying || _entered.IsDone()) co_return;
  // The scope resets the flag on each way out, the exception included; otherwise no later attempt
  // could start and the window couldn't close.
  const FlagScope trying(_isTrying);
  try {
    if (!co_await attempt()) co_return;
    IBattleProgress::Current().SendToCloud().Forget();  // the player's other devices return to the room, paid as it is
    _entered.Set(true);
  } catch (const PlatformError&) {  // the room can't be read
    RefuseRaid(E_Localize::NEED_NETWORK_FUNC);
  }
}

Task<bool> RaidListPopup::JoinListedAsync(Ref<DataRaidRoom> room) {
  // The refusal names the player's own average: with 120 in a room that asks for 150, the text
  // gets 120.
  if (const auto equipLevel = _hero->GetEquipLevelAvg(); equipLevel < room->EntryEquipLevel()) {
    PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::CantRaidEntryByEquipLevel, equipLevel))
        .Forget();
    co_return false;
  }
  if (room->IsClosed() || room->ClearTs() > 0) co_return RefuseRaid(E_Localize::RaidRoomClosed);
  if (room->UserCount() >= room->MaxUser()) co_return RefuseRaid(E_Localize::ErrorRaidMaxUser);
  // What can be told from the list is checked first, then the inventory, and the player is asked
  // only when nothing stands in the way.
  if (!UserEquipUseCase::CheckInventoryCount(true)) co_return false;
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskRaidRoomEnter)) co_return false;
  co_return co_await JoinAsync(room->RoomId());
}

Task<bool> RaidListPopup::JoinTypedAsync() {
  const std::string roomId = TypedCode(ProjectUtil::TrimInputText(_inputField->GetText()));
  if (!roomId.empty()) co_return co_await JoinAsync(roomId);
  PopupExtension::ShowErrorAsync(App::Popup(), E_Localize::ErrorInputRaidId, 162).Forget();
  co_return false;
}

Task<bool> RaidListPopup::JoinAsync(std::string roomId) {
  const bool owes = OpenClaim::Find(OpenClaim::RaidEntry) == roomId;  // an earlier try, of which no answer came
  // Without a point, only a member who owes nothing for this room may go on. The membership is
  // looked up only when there is neither a point nor a debt.
  if (_entries->GetPointByTimeElapsed() < 1 && (owes || !co_await New<DB_RaidRoomUseCase>()->IsMember(roomId)))
    co_return RefuseRaid(E_Localize::NotEnoughEntryTicket);
  if (!App::Ntp()->IsCached()) co_return RefuseRaid(E_Localize::InvalidTime);  // the point couldn't be taken
  if (!co_await RoomEnter(roomId, _user, _hero)) co_return false;
  // After entry, a claim that names this room means that its point is still due.
  if (OpenClaim::Find(OpenClaim::RaidEntry) != App::Raid()->CurrentRoomInfo()->RoomId())
    co_return true;  // back to a room that has been paid for
  // The claim goes before the point does, so a stop between the two can't leave a claim that
  // charges for the same room twice.
  OpenClaim::Drop(OpenClaim::RaidEntry);
  co_await New<UserRecoveryUseCase>()->UseAsync(_entries, 1);
  co_return true;
}

Task<bool> RaidListPopup::CreateAsync() {
  // The inventory is checked before the form opens, because confirming the form already takes a
  // point.
  if (!UserEquipUseCase::CheckInventoryCount(true)) co_return false;
  const auto form = co_await OpenWindow<RaidCreatePopup>(_user);
  if (!form) co_return false;

  // If this fails, the window stays open, and the note that the form made of the payment isn't
  // dropped here.
  if (!co_await App::Raid()->CreateRoom(_user, _hero, form->RaidLevel, form->IsPublic, form->EntryConditionLevel))
    co_return false;
  // Only public rooms are announced in the chat, with the id that others can type to join.
  if (form->IsPublic)
    App::RaidNotifyChat()->SendSystem(E_LocalizeForFixed::ChatRaidCreateFormat,
                                      App::Raid()->CurrentRoomInfo()->RoomId(), "raid");
  co_return true;
}
