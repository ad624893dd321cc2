#pragma once
#include "platform/database/DatabaseQuery.h"

class DatabaseWatch;

/// One who hears of changes, until it is detached or let go.
class DatabaseListener : public Object {
public:
  enum class Event { ChildAdded, ChildChanged, ChildRemoved, Value };

  DatabaseListener(Ref<DatabaseWatch> watch, Event event, DatabaseQuery::Handler handler);
  ~DatabaseListener() override;

  /// Also out of the handler itself.
  void Detach();

private:
  friend class DatabaseWatch;
  void Hear(const DatabaseSnapshot& snapshot);

  Ref<DatabaseWatch> _watch;  // null once it is detached
  Event _event;
  DatabaseQuery::Handler _handler;
  bool _knowsPresent = false;
};
