#pragma once
#include "engine/core/Subject.h"
#include "platform/account/Account.h"
#include "platform/database/Database.h"

struct PushMessage {
  std::string Sender, Id;
};

/// Messages that operators send to one player, or to all, while the game runs or before its next start. They stand in
/// the database below "push/TOKEN" and "push_all", each as {"From": "…", "Link": "…"}; a link is optional.
///
/// Each comes once. Those from before this device first listened are left out.
class PushMessages : public Object {
public:
  /// Remembers in the file what has come.
  PushMessages(Ref<Database> database, Ref<Account> account, std::string file);

  /// The address for messages to this player; empty as long as nobody is signed in.
  Task<std::string> GetTokenAsync();

  Observable<std::string>& OnToken() { return _subjectToken; }
  Observable<PushMessage>& OnMessage() { return _subjectMessage; }
  /// A message has brought a link into the game.
  Observable<std::string>& OnLink() { return _subjectLink; }

private:
  void Listen();
  void Receive(const std::string& place, const DatabaseSnapshot& messages);

  Ref<Database> _database;
  Ref<Account> _account;
  std::string _file;
  JsonValue _last;  // the last key of each place
  Ref<DatabaseListener> _own, _common;
  Subject<std::string> _subjectToken, _subjectLink;
  Subject<PushMessage> _subjectMessage;
};
