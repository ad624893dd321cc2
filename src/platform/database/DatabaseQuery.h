#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "platform/database/DatabaseSnapshot.h"

class Database;
class DatabaseListener;

/// A place in the database, or some of its children in a given order. A copy is as good as the original.
class DatabaseQuery {
public:
  using Handler = std::function<void(const DatabaseSnapshot&)>;

  DatabaseQuery(Ref<Database> database, std::string path, DatabaseOrder order = {});

  /// By key, where this isn't called.
  DatabaseQuery OrderByChild(std::string_view child) const;
  DatabaseQuery LimitToFirst(int32_t count) const;
  DatabaseQuery LimitToLast(int32_t count) const;

  /// Reads once. Throws a `PlatformError` where the database refuses or doesn't answer in time.
  Task<DatabaseSnapshot> GetAsync() const;

  // Each listener first hears what is there, in order, then every change, always between frames and until it is
  // detached or nobody keeps it any more. A break of the connection loses nothing: of the last children by key, up to a
  // hundred are told that came and went meanwhile. Where the database refuses, it stays silent.

  /// With the whole value, also where nothing is.
  [[nodiscard]] Ref<DatabaseListener> OnValue(Handler handler) const;
  [[nodiscard]] Ref<DatabaseListener> OnChildAdded(Handler handler) const;
  [[nodiscard]] Ref<DatabaseListener> OnChildChanged(Handler handler) const;
  /// With the last value it had. A child that a limit pushes out is removed, too.
  [[nodiscard]] Ref<DatabaseListener> OnChildRemoved(Handler handler) const;

protected:
  Ref<Database> _database;
  std::string _path;  ///< Without "/" at its ends; empty at the root.

private:
  DatabaseOrder _order;
};
