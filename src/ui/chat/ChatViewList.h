#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "ui/kit/LegibleText.h"
#include "ui/kit/icons/CharacterIconView.h"

class DataChat;

struct ChatViewListData {
  Ref<DataChat> Data;
  bool IsMe = false;
};

/// What somebody has said, digit for digit.
class ChatWords : public LegibleText {
  std::string DrawnFor(const std::string& text, bool) const override { return InLegibleColors(text); }
};

struct ChatViewListContext : Object {
  Subject<ChatViewListData> SubjectClick;
};

/// What a player has said, with their hero, or a notice.
class ChatViewListItem : public ListItemViewAnimation<ChatViewListData, ChatViewListContext> {
public:
  void OnCreated(const ChatViewListData& data, int32_t index) override;
  void UpdateData(const ChatViewListData& data) override;

private:
  ChatViewListData _data;

  Handle<Text> _text, _systemText;
  Handle<CharacterIconView> _characterIconView;
  Handle<Button> _button;
  Handle<Node> _userChatRoot, _systemRoot;
  FIELDS(_text, _systemText, _characterIconView, _button, _userChatRoot, _systemRoot)
};

/// The lines of the chat by their time, the newest at the bottom.
class ChatViewList : public VerticalListView<ChatViewListItem> {
public:
  /// It has ended when it returns.
  Task<> InitializeAsync(List<ChatViewListData> datas);
  void Add(ChatViewListData line);
  void ShowLast();
  /// By the line's index, which holds also before the list has its size.
  void BugfixLast();
  void ShowFirst();
  Observable<ChatViewListData>& OnClick() { return _shared->SubjectClick; }

private:
  Ref<ChatViewListContext> _shared = New<ChatViewListContext>();
};
