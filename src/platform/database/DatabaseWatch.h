#pragma once
#include "platform/database/DatabaseFeed.h"
#include "platform/database/DatabaseListener.h"

/// Follows one place of the database, for all who listen to the same place in the same order. It
/// holds the value as the server tells it, so that after a break the difference to the new value shows what was missed.
class DatabaseWatch : public Object {
public:
  DatabaseWatch(Ref<Database> database, std::string path, DatabaseOrder order);
  ~DatabaseWatch() override;

  void Add(DatabaseListener& listener);
  void Remove(DatabaseListener& listener);
  /// The database has refused it for good: whoever asks later needs another one.
  bool IsOver() const { return _isOver; }
  void Hurry() { _feed->Hurry(); }

  // For its feed.
  const std::string& Path() const { return _path; }
  const DatabaseOrder& Order() const { return _order; }
  void Connect();
  void Receive(const ServerEvent& event);
  void EndForGood(int32_t status);

private:
  bool HasGapBefore(const DatabaseSnapshot& now) const;
  Task<> CatchUpAsync();
  void Tell(DatabaseSnapshot now);
  void TellPresent(DatabaseListener& listener);

  Ref<Database> _database;
  std::string _path;
  DatabaseOrder _order;

  Ref<DatabaseFeed> _feed;
  JsonValue _value;                     // all that the server has told
  DatabaseSnapshot _present;            // what the listeners know
  std::vector<DatabaseSnapshot> _held;  // what they hear once a gap is filled
  bool _isKnown = false, _isOver = false;
  std::vector<DatabaseListener*> _listeners;
};
