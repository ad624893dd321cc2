#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/chat/ChatViewList.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"

class ChatManager;
class DataChat;

class ChatViewChannelButton : public Component {
public:
  /// `index` is that of its channel; -1 stands for all.
  void Initialize(std::string name, int32_t index);
  int32_t Index() const { return _index; }
  void SetFocus(bool isChosen) { _active->SetActive(isChosen); }
  const Handle<::Button>& Button() const { return _button; }
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_button); }

private:
  int32_t _index = -1;

  Handle<Text> _text;
  Handle<Node> _active;
  Handle<::Button> _button;
  FIELDS(_text, _active, _button)
};

/// The chat: a strip that shows the latest line for a while, or a window with all lines and one to type in. Its piece
/// is `ChatBox`.
class ChatView : public Component {
public:
  /// May be called again, with other channels.
  Task<> InitializeAsync(List<Ref<ChatManager>> chats);
  Task<> InitializeAsync(Ref<ChatManager> chat);

  void ShowOneChat(const Ref<DataChat>& chat);
  void SetChatButton(bool enable);
  /// As a tap on that channel's button, if there is one.
  void SetChannel(int32_t index);
  void Open();
  /// Opens the window for good.
  void FullMode();
  void ShowLast() { _list->ShowLast(); }
  void ShowLastBugfix() { _list->BugfixLast(); }
  void ShowFirst() { _list->ShowFirst(); }
  /// How far the view rises while the player types on the screen.
  void SetFocusHeight(float height) { _focusHeight = height; }

  void OnSubmit(std::string m) { SendAsync(std::move(m)).Forget(); }
  /// A line that isn't sent stays in the input, and a dialog says why.
  Task<> SendAsync(std::string m);

  /// The player is chatting: automatic moves wait.
  bool IsFocus() const { return _isFocus || _full->IsSelfActive(); }
  Observable<Ref<DataChat>>& OnClick() { return _subjectClick; }
  Observable<bool>& OnOpen() { return _subjectOpen; }

protected:
  void Awake() override;

private:
  void MakeChannelButtons();
  void BindButtons();
  void MarkChannel(int32_t index);
  void SelectChannel(int32_t index);
  Task<> ShowAllChannelsAsync();
  Task<> ShowLinesAsync(List<Ref<ChatManager>> channels);
  Task<> OpenAsync();
  void Close();
  void ToggleHidden();
  void FollowFocus();
  void MoveBy(float height, float seconds);
  Task<> CheckInvitationAsync(Ref<DataChat> line);
  Task<> AnswerTap(ChatViewListData line);

  Subject<Ref<DataChat>> _subjectClick;
  Subject<bool> _subjectOpen;
  List<Ref<ChatManager>> _chats;
  Ref<ChatManager> _currentChat;
  bool _isHideChat = false, _isFocus = false;
  std::optional<Vec2> _restPosition;
  RowCopies<ChatViewChannelButton> _chatViewChannelButtons;
  Subscriptions _dispose, _listDispose;
  Subscription _disposeTimerOne, _focusWatcher;

  Handle<ChatViewList> _list;
  Handle<InputField> _input;
  Handle<Node> _one, _full, _hideActiveMark, _channelButtonRoot;
  Handle<Text> _oneText, _oneTextGm;
  Handle<CharacterIconView> _oneCharacterView;
  Handle<CanvasGroup> _oneRoot;
  Handle<Button> _close, _chat, _send, _black, _hide;
  Handle<ChatViewChannelButton> _channelAll, _template;
  float _focusHeight = 250;
  FIELDS(_list, _input, _one, _oneText, _oneTextGm, _oneCharacterView, _oneRoot, _full, _close, _chat, _send, _black,
         _hide, _hideActiveMark, _channelAll, _channelButtonRoot, _template, _focusHeight)
};
