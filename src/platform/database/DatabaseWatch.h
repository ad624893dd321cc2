#pragma once
#include "engine/net/EventStream.h"
#include "platform/database/DatabaseListener.h"

/// Follows one place of the database over its event stream, for all who listen to the same place in the same order. It
/// holds the value as the server tells it, so that after a break the difference to the new value shows what was missed.
class DatabaseWatch : public Object {
public:
  DatabaseWatch(Ref<Database> database, std::string path, DatabaseOrder order);
  ~DatabaseWatch() override;

  void Add(DatabaseListener& listener);
  void Remove(DatabaseListener& listener);
  /// The database has refused it for good: whoever asks later needs another one.
  bool IsOver() const { return _isOver; }
  /// The database answers others: there is no need to wait any longer after a break.
  void Hurry() {
    if (_stream) _stream->Hurry();
  }

private:
  Task<> ConnectAsync(std::string refusedToken);
  void Receive(const ServerEvent& event);
  bool HasGapBefore(const DatabaseSnapshot& now) const;
  Task<> CatchUpAsync();
  void End(int32_t status);
  void Tell(DatabaseSnapshot now);
  void TellPresent(DatabaseListener& listener);

  Ref<Database> _database;
  std::string _path;
  DatabaseOrder _order;

  Ref<EventStream> _stream;
  std::string _token;
  bool _isTokenNew = false;   // nothing has come since it was renewed
  bool _hasFollowed = false;  // nor since the database has moved

  JsonValue _value;                     // all that the server has told
  DatabaseSnapshot _present;            // what the listeners know
  std::vector<DatabaseSnapshot> _held;  // what they hear once a gap is filled
  bool _isKnown = false, _isOver = false;
  std::vector<DatabaseListener*> _listeners;
};
