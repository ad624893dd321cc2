#pragma once
#include "services/data/DatabaseHost.h"
#include "services/players/Accounts.h"

/// What players may read and write in the database: their own saves and records, and shared places in their form. What
/// no rule names is closed. Operators may do anything, but the root as a whole is nobody's: the server's own data hangs
/// there, too.
class Rights {
public:
  explicit Rights(const DatabaseHost& database) : _database(database) {}

  bool MayRead(const PlayerSession& player, const DataPath& path) const;
  bool MayWrite(const PlayerSession& player, const DataPath& path, const DataNode& node) const;

private:
  const DatabaseHost& _database;
};
