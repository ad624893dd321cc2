/*
 * Joins the chat's channels to a strip for single lines and a window with the full list.
 * InitializeAsync subscribes to the channels twice: for the strip until the next initialization
 * (_dispose), and for the list until other channels are chosen (_listDispose). ShowLinesAsync also
 * sets _currentChat, the channel that sending and blocking go to. Initialization has to come
 * first, since it stores the channels, binds the buttons and notes the rest position from which
 * every move is measured. Taps, SetChannel and Open all run through the buttons' click handlers.
 */
#include "ui/chat/ChatView.h"

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/social/DataChat.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Tween.h"
#include "engine/core/Utf16.h"
#include "engine/core/Waits.h"
#include "engine/ui/Box.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/widgets/Image.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "framework/util/StringUtility.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"
#include "ui/chat/ChatBlockPopup.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"

namespace {
constexpr const char* chatHideKey = "ChatHide";
// Lies below every index of a channel, so MarkChannel(allChannels) takes the mark off all the
// single buttons.
constexpr int32_t allChannels = -1;

// Ownership is decided here by comparing open ids; AnswerTap relies on it so as not to offer
// players to block themselves.
ChatViewListData EntryOf(const Ref<DataChat>& line) {
  return {line, line->OpenId() == App::Repository()->User()->Get()->OpenId};
}

/// Lets a line that is too long for its box end with "…": else the box shows its middle, and not who speaks.
Task<> CutAsync(Handle<Text> text, std::string line) {
  co_await NextFrame();  // the box has its size
  // During that frame the text may have gone or a newer line may have taken its place, which must
  // not be overwritten with this one.
  if (!text || text->GetText() != line) co_return;
  // `line` is kept without the dots, so they don't pile up: "Hello" is tried as "Hell…", then as
  // "Hel…". Half a unit of tolerance keeps rounding in the layout from costing a letter.
  while (!line.empty() && text->Lines().Area().Size.y > text->GetBox().Size().y + 0.5f) {
    line = Utf16::Sub(line, 0, Utf16::Length(line) - 1);
    text->SetText(line + "…");
  }
}

// Without a session there is no progress to ask about, and the chat counts as unlocked.
bool IsChatLocked() { return App::Session() && !PlaySession::IsUnlock(E_Contents::Chat); }

/// Why the player mustn't say this; empty where they may.
std::string ObjectionTo(const std::string& message, const ChatManager& channel) {
  // The configured stage is the last one that is still refused. With 10 the result is 11: a best
  // record of 10 is turned down, 11 passes, and the message names stage 11.
  const int32_t stage = GlobalConfigMaster::GetInt(E_GlobalConfig::LimitChatByStage) + 1;
  if (App::Session() && PlaySession::CurrentUser()->BestRecordStageTotal() < stage) {
    return DataWorld::GetStageText(stage, E_Localize::LimitChatByStage);
  }
  // The remote switch is asked first; while it is on, the word check doesn't run at all.
  const bool isBad = !App::Firebase()->Remote()->IgnoreCheckBadWord() && channel.IsExistBadWord(message);
  return isBad ? Localize::Get(E_Localize::INPUT_NICK_BAD_WORD) : "";
}

/// The first lines of a channel come from the past, and that raid may be over.
bool IsOldInvitation(const DataChat& line) {
  // Measured in seconds against the network clock. With a limit of 60, an invitation that is 60
  // seconds old still counts as fresh, and one of 61 as old.
  const double age = (App::Ntp()->UtcNow() - line.Time()).TotalSeconds();
  return line.IsRaidInvitation() && age > GlobalConfigMaster::GetInt(E_GlobalConfig::RaidCrateNotifyPassSec);
}

/// Only the normal ladder can be left at no cost: elsewhere the entry would be lost, and on hard the difficulty.
void FollowRaidNotice() {
  if (!BattleUI::Instance() || !PlaySession::IsUnlock(E_Contents::Raid)) return;
  auto& world = *App::Session()->SceneParam()->DataWorld;
  // A normal world at difficulty 2 is free only while the stage is parking; at difficulty 0 it is
  // free either way. Other world types just get the message.
  const bool isFree = world.WorldType() == E_WorldType::Normal && (world.IsParkingStage() || world.Difficulty() == 0);
  if (!isFree) return App::SystemTextCanvas()->ShowIntervalAuto(E_Localize::MissionGuideAfterFight, 0);
  BattleUI::Instance()->RaidButton()->Click();
}
}  // namespace

void ChatViewChannelButton::Initialize(std::string name, int32_t index) {
  _index = index;
  UIExtension::Set(_text, std::move(name));
  GetNode().SetActive(true);
}

// ---- Setting up

void ChatView::Awake() {
  for (auto& button : {_close, _hide}) ButtonClickEventHelper::SetCloseSound(button);
  for (auto& button : {_black, _chat, _send}) ButtonClickEventHelper::SetClickSound(button);
}

Task<> ChatView::InitializeAsync(Ref<ChatManager> chat) { return InitializeAsync(List<Ref<ChatManager>>{chat}); }

Task<> ChatView::InitializeAsync(List<Ref<ChatManager>> chats) {
  // Subscriptions of an earlier call have to go first, or each new line and each tap would be
  // handled twice.
  _dispose.Dispose();
  _focusWatcher.Dispose();
  _chats = chats;
  _isFocus = false;
  // Taken only once: on a later call the view may be raised for typing, and that height would then
  // become its resting place.
  if (!_restPosition) _restPosition = Get<Box>()->Position();
  _one->SetActive(true);
  _full->SetActive(false);
  _oneRoot->SetAlpha(0);
  UIExtension::SetActive(_oneText, false);
  UIExtension::SetActive(_oneTextGm, false);
  _isHideChat = SaveDataManager::Store().GetInt(chatHideKey, 0) == 1;
  _hideActiveMark->SetActive(_isHideChat);
  _input->SetText("");
  // Needs the new _chats, and an emptied _dispose, to which it adds the clicks of the buttons.
  MakeChannelButtons();

  Ref<DataChat> launchLine;
  for (auto& channel : chats) {
    // Ends with the last ordinary line of the last channel that has one, going by the order of the
    // channels and not by time.
    for (auto& line : channel->Messages()) {
      if (!line->IsRaidInvitation()) launchLine = line;  // that room may have closed days ago
    }
  }
  // The list subscribes in here, before the channels are turned on below, so lines that come from
  // then on reach it.
  co_await ShowAllChannelsAsync();

  for (auto& channel : chats) {
    channel->On();
    // Old invitations are kept from the strip only; the list has its own subscription and takes
    // them in.
    _dispose.Add(channel->OnChat().Subscribe(this, [this](const Ref<DataChat>& line) {
      if (!IsOldInvitation(*line)) ShowOneChat(line);
    }));
    // A line that got lost returns to the input, unless the player has begun to type another.
    _dispose.Add(channel->OnLost().Subscribe(this, [this](const Ref<DataChat>& line) {
      if (_input->GetText().empty()) _input->SetText(line->Msg());
    }));
  }
  // The selector holds the flag, not this view, so a view that is initialized later doesn't show a
  // launch line again.
  if (launchLine && !App::ChatSelector()->LaunchChatFlag()) {
    ShowOneChat(launchLine);
    App::ChatSelector()->FlagOnLaunchChat();
  }
  BindButtons();
}

void ChatView::MakeChannelButtons() {
  const bool hasChoice = _chats.size() > 1;
  _channelButtonRoot->SetActive(hasChoice);
  _channelAll->Initialize(Localize::Get(E_Localize::ChannelAll), allChannels);
  // Button i belongs to _chats[i]. Three channels give buttons 0 to 2 besides the one for all; a
  // single channel gives none, and the whole row is hidden.
  for (int32_t index = 0; auto& button : _chatViewChannelButtons.Resize(_template, hasChoice ? _chats.size() : 0)) {
    button->Initialize(_chats[index]->ChannelName(), index);
    // The index is captured by value, before it is raised for the next button.
    _dispose.Add(button->OnClick().Subscribe([this, index] { SelectChannel(index); }));
    ++index;
  }
}

void ChatView::BindButtons() {
  _dispose.Add(_channelAll->OnClick().Subscribe([this] {
    ShowAllChannelsAsync().Forget();
    // Matches ShowLinesAsync, which makes the first channel the current one when all are shown.
    App::ChatSelector()->Change(0);
  }));
  _dispose.Add(_list->OnClick().Subscribe([this](ChatViewListData line) { return AnswerTap(std::move(line)); }));
  _dispose.Add(_chat->OnClick().Subscribe([this] { return OpenAsync(); }));
  _dispose.Add(_close->OnClick().Subscribe([this] { Close(); }));
  _dispose.Add(_hide->OnClick().Subscribe([this] { ToggleHidden(); }));
  _dispose.Add(_send->OnClick().Subscribe([this] { OnSubmit(_input->GetText()); }));
  _dispose.Add(_input->OnSubmit().Subscribe([this](std::string line) { OnSubmit(std::move(line)); }));
  _dispose.Add(_black->OnClick().Subscribe(
      [] { return OpenWindow<ChatBlockPopup>(CommonLocalCacheSaveData::Instance()->ChatBlockUsers.Copy()); }));
}

// ---- Channels

void ChatView::SetChannel(int32_t index) {
  auto buttons = _chatViewChannelButtons.Shown();
  // An index out of range is ignored, and so is every index when there is only one channel, since
  // no buttons exist then.
  if (index >= 0 && size_t(index) < buttons.size()) buttons[size_t(index)]->Button()->Click();
}

void ChatView::MarkChannel(int32_t index) {
  _channelAll->SetFocus(index == allChannels);
  for (auto& button : _chatViewChannelButtons.Shown()) button->SetFocus(button->Index() == index);
}

void ChatView::SelectChannel(int32_t index) {
  MarkChannel(index);
  ShowLinesAsync({_chats[index]}).Forget();
  App::ChatSelector()->Change(index);
}

Task<> ChatView::ShowAllChannelsAsync() {
  MarkChannel(allChannels);
  return ShowLinesAsync(_chats);
}

Task<> ChatView::ShowLinesAsync(List<Ref<ChatManager>> channels) {
  // Otherwise the channels shown before would go on adding their lines to the list.
  _listDispose.Dispose();
  _currentChat = channels.First();
  List<ChatViewListData> entries;
  for (auto& channel : channels) {
    entries.AddRange(channel->Messages().Select(EntryOf));
    _listDispose.Add(
        channel->OnChat().Subscribe(this, [this](const Ref<DataChat>& line) { _list->Add(EntryOf(line)); }));
  }
  co_await _list->InitializeAsync(entries);
  // The list has scrolled to its end already, but a position set before the layout may not fit its
  // new size, so it is set again a frame later.
  co_await NextFrame();
  ShowLast();
}

// ---- The strip

void ChatView::ShowOneChat(const Ref<DataChat>& chat) {
  const bool isSystem = chat->IsSystem();
  // A system notice gets through even if the player has hidden the strip or the chat is locked.
  // While the window is open, the strip is inactive and nothing is shown.
  if (!_one->IsSelfActive() || (!isSystem && (_isHideChat || IsChatLocked()))) return;

  // A fade-out of the previous line may still run and would work against the fade-in.
  Tween::KillAll(&*_oneRoot);
  FadeTo(_oneRoot, 1, 0.3f);
  UIExtension::SetActive(_oneTextGm, isSystem);
  UIExtension::SetActive(_oneText, !isSystem);
  UIExtension::SetActive(_oneCharacterView, !isSystem);
  const Handle<Text> text = isSystem ? _oneTextGm : _oneText;
  UIExtension::SetWithAutoFont(text, chat->GetMessage());
  CutAsync(text, chat->GetMessage()).Forget();
  if (!isSystem) _oneCharacterView->InitiailzeAsync(chat->Character(), false).Forget();  // a line brings no level

  const float seconds = GlobalConfigMaster::GetFloat(E_GlobalConfig::ChatAutoHideTime);
  // One field holds the timer, so a new line replaces that of the line before. With 5 seconds and
  // lines at 0 and 3, the strip fades at 8 and not at 5.
  _disposeTimerOne = Timer(seconds).Subscribe(this, [this] { FadeTo(_oneRoot, 0, 0.2f); });
}

void ChatView::SetChatButton(bool enable) {
  _chat->SetInteractable(enable);
  if (auto face = _chat->Get<Image>()) face->SetTouchable(enable);
}

// ---- The window

void ChatView::Open() { _chat->Click(); }

void ChatView::FullMode() {
  Open();
  UIExtension::SetActive(_close, false);
  UIExtension::SetActive(_hide, false);
}

Task<> ChatView::OpenAsync() {
  // The lock alone doesn't keep the window shut: only with the setting at 1 does the player get
  // the lock's message instead. IsChatLocked is true only with a session, so the session can be
  // used below.
  if (IsChatLocked() && GlobalConfigMaster::GetInt(E_GlobalConfig::DisableChatShowByContentsLock) == 1) {
    auto lock = App::Session()->Contents()->GetContentsControl(E_Contents::Chat);
    if (lock) co_await PopupExtension::ShowOkText(App::Popup(), lock->Message());
    co_return;
  }
  PlaySession::LookAt(E_Contents::Chat);
  // The checks aren't awaited: the window opens at once, and invitations to rooms that are over
  // change in the list as the answers come in.
  for (auto& channel : _chats) {
    for (auto& line : channel->Messages()) {
      if (line->IsRaidInvitation()) CheckInvitationAsync(line).Forget();
    }
  }
  _full->SetActive(true);
  _one->SetActive(false);
  ShowLast();
  BackKey::Register(_close);
  _subjectOpen.Send(true);
  _focusWatcher = Interval(0, Clock::Real).Subscribe(this, [this](int64_t) { FollowFocus(); });
}

void ChatView::Close() {
  _full->SetActive(false);
  _one->SetActive(true);
  BackKey::Unregister(_close);
  // The watcher ends before the flag is reset; if it ran on while the input still had the focus,
  // it would raise the view again.
  _focusWatcher.Dispose();
  _isFocus = false;
  MoveBy(0, 0.2f);
  _subjectOpen.Send(false);
}

void ChatView::ToggleHidden() {
  _isHideChat = !_isHideChat;
  _hideActiveMark->SetActive(_isHideChat);
  SaveDataManager::Store().SetInt(chatHideKey, _isHideChat ? 1 : 0);
  // Showing the strip again needs nothing more, as the next line fades it in. Hiding it also
  // closes the window.
  if (!_isHideChat) return;
  // A fade still under way would overwrite the alpha of 0.
  Tween::KillAll(&*_oneRoot);
  _oneRoot->SetAlpha(0);
  Close();
}

void ChatView::FollowFocus() {
  if (_input->IsFocused() == _isFocus) return;
  // Flipped before the device is looked at, because IsFocus() needs it on every device, also where
  // the view doesn't move.
  _isFocus = !_isFocus;
  if (Device::Kind() == DeviceKind::Other) return;  // no keyboard comes up from below
  MoveBy(_isFocus ? _focusHeight : 0, _isFocus ? 0.3f : 0.2f);
}

void ChatView::MoveBy(float height, float seconds) {
  auto box = Get<Box>();
  Tween::KillAll(&*box);
  // Counted from the rest position and not from the current one, so interrupted or repeated moves
  // don't add up: raising by 250 twice still ends 250 above rest.
  MoveTo(box, *_restPosition + Vec2(0, height), seconds).On(Clock::Real);
}

Task<> ChatView::SendAsync(std::string m) {
  // The trimmed text serves only this test; the line is sent as typed, with its outer spaces.
  if (Utf16::Trim(m).empty()) co_return;
  if (std::string objection = ObjectionTo(m, *_currentChat); !objection.empty()) {
    co_await PopupExtension::ShowOkText(App::Popup(), objection);
  } else if (_currentChat->SendChat(m)) {
    _input->SetText("");
  } else {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::SendChatCooltime);
  }
}

/// The room may have closed since, and who taps its line would look for it in vain.
Task<> ChatView::CheckInvitationAsync(Ref<DataChat> line) {
  // The invitation's message is what identifies the room. The line is tested again after the wait,
  // since the check from opening the window and the one from a tap can overlap, and the first to
  // finish has already ended the invitation.
  if (!co_await New<DB_RaidRoomUseCase>()->IsOver(line->Msg()) || !line->IsRaidInvitation()) co_return;
  line->EndRaidInvitation();
  _list->UpdateViews();
}

Task<> ChatView::AnswerTap(ChatViewListData line) {
  auto chat = line.Data;
  // Listeners hear of every tap, before it is known whether it leads to a piece, a raid, a block
  // or nothing.
  _subjectClick.Send(chat);
  if (chat->Equip()) {
    co_await OpenWindow<EquipDetailPopup>(chat->Equip()->DataEquip(), false);
  } else if (chat->IsRaidInvitation()) {
    {
      // The inner braces end this before the raid notice is followed, so it covers only the wait
      // for the answer.
      const Connecting connecting;
      co_await CheckInvitationAsync(chat);
    }
    if (chat->IsRaidInvitation() && _full->IsSelfActive()) FollowRaidNotice();  // else the player has gone on
  } else if (!chat->IsSystem() && !line.IsMe) {
    const std::string question =
        Localize::GetWithArgs(E_Localize::AskChatBlockUser, StringUtility::NameInText(chat->Nick()));
    if (co_await PopupExtension::ShowYesNoText(App::Popup(), question)) _currentChat->BlockUser(chat);
  }
}
