#pragma once
#include "engine/core/Handle.h"
#include "engine/core/Subject.h"
#include "engine/net/EventStream.h"

class Database;
class DatabaseWatch;

/// Brings what the database tells of the places that are watched. Our own server tells of many on one connection, a
/// hosted database has one for each.
class DatabaseFeed : public Object {
public:
  DatabaseFeed(Ref<Database> database, bool isJoint);
  ~DatabaseFeed() override;

  void Add(DatabaseWatch& watch);
  void Remove(DatabaseWatch& watch);
  /// The database answers others: there is no need to wait any longer after a break.
  void Hurry() {
    if (_stream) _stream->Hurry();
  }

private:
  void ConnectLater(float seconds);
  Task<> ConnectAsync();
  std::string Url();
  void Receive(const ServerEvent& event);
  void End(const HttpResponse& answer);
  void Split();

  Ref<Database> _database;
  bool _isJoint;
  std::vector<DatabaseWatch*> _watches;
  std::vector<Handle<DatabaseWatch>> _asked;  // those of the open connection, by the numbers of its events
  Subscription _pause;                        // before it connects
  bool _isWaiting = false;

  Ref<EventStream> _stream;
  std::string _token, _refusedToken;
  float _patience = 1;        // seconds until it asks for a token again
  bool _isTokenNew = false;   // nothing has come since it was renewed
  bool _hasFollowed = false;  // nor since the database has moved
};
