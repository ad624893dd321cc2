#pragma once
#include "domain/cloud/social/BadWords.h"
#include "engine/core/Subject.h"
#include "platform/database/DatabaseReference.h"

enum class E_Localize : int32_t;
enum class E_LocalizeForFixed : int32_t;
class DataChat;
class SDKFirebaseDatabase;
class UserEquipModel;

/// One chat channel: the last lines of a node of the database. The player's own lines come back from there like
/// everybody's. Notices of operators and of new raids also show on screen.
class ChatManager : public Object {
public:
  /// Without a name; operators can't silence anybody here.
  ChatManager() = default;
  ChatManager(E_Localize name, bool checkSendBlock) : _chanelLocal(name), _checkSendBlock(checkSendBlock) {}

  /// Begins anew, switched off, without lines and without subscribers.
  void Initialize(Ref<SDKFirebaseDatabase> db, DatabaseReference root);
  void On();
  void Off() { _listeners.clear(); }
  void ReleaseEvent() { Off(); }
  /// For a channel that several servers share: the player's name is sent with the tag of their server before it.
  void SetServerPrefix(int32_t server);

  std::string ChannelName() const;
  /// The oldest first, also where they have come in another order.
  const List<Ref<DataChat>>& Messages() const { return _messages; }
  Observable<Ref<DataChat>>& OnChat() { return _subjectChat; }
  /// A line of the player's that hasn't arrived.
  Observable<Ref<DataChat>>& OnLost() { return _subjectLost; }
  /// Until when the operators have silenced the player, in Unix milliseconds.
  int64_t ChatBlockTs() const { return _chatBlockTs; }

  // False where the last line was sent only just now, or the channel leads nowhere. A silenced player is told so, and
  // the answer is true; what doesn't arrive later is told, too.
  bool SendChat(const std::string& msg);
  bool SendChat(const Ref<UserEquipModel>& equip);
  bool SendSystem(E_LocalizeForFixed localize, const std::string& argMsg, const std::string& openid);

  // Lines that only this player sees.
  /// Of what happened at that time, in Unix milliseconds; 0 for now.
  void AddSystemChatByLocal(const std::string& msg, const std::string& openid, int64_t ts = 0);
  void AddSystemChatByLocal(E_LocalizeForFixed localize, const std::string& argMsg, const std::string& openid);

  bool IsExistBadWord(std::string_view msg) const { return _badWords.AreIn(msg); }
  /// Later lines of its sender are left out.
  void BlockUser(const Ref<DataChat>& chat);

private:
  bool Send(Ref<DataChat> chat);
  Task<> WriteAsync(Ref<DataChat> chat);
  void Hear(const DatabaseSnapshot& child);
  void AddChat(Ref<DataChat> chat);

  std::optional<E_Localize> _chanelLocal;
  bool _checkSendBlock = false;

  Ref<SDKFirebaseDatabase> _db;
  std::optional<DatabaseReference> _root;
  std::vector<Ref<DatabaseListener>> _listeners;
  std::optional<std::string> _before;  // the key behind which the lines begin that are shown
  List<Ref<DataChat>> _messages;
  Subject<Ref<DataChat>> _subjectChat, _subjectLost;
  bool _isCooltime = false;
  int64_t _chatBlockTs = 0;
  std::string _prefixNick;
  BadWords _badWords;
};
