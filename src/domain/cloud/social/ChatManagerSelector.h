#pragma once
#include "engine/core/List.h"

class ChatManager;

/// The channels that the chat offers, and which of them the player has picked. The device remembers the pick.
class ChatManagerSelector : public Object {
public:
  explicit ChatManagerSelector(List<Ref<ChatManager>> chats) : _chats(std::move(chats)) {}

  const List<Ref<ChatManager>>& Chats() const { return _chats; }
  /// 0 where the list has become too short for the pick.
  int32_t CurrentIndex() const;
  const Ref<ChatManager>& Current() const { return _chats[size_t(CurrentIndex())]; }
  void Change(int32_t index);

  /// The chat has shown its first preview of the latest line.
  bool LaunchChatFlag() const { return _launchChatFlag; }
  void FlagOnLaunchChat() { _launchChatFlag = true; }

private:
  List<Ref<ChatManager>> _chats;
  bool _launchChatFlag = false;
};
