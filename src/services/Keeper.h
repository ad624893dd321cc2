#pragma once
#include "services/data/DatabaseHost.h"

/// Of several servers that share a hosted database, one ranks and tidies for all. Where it is no more, another one
/// takes over within minutes.
class Keeper {
public:
  explicit Keeper(DatabaseHost& database) : _database(database) {}

  /// Works where this server is the one; at once where it has the database for itself.
  void Do(std::function<void()> work);

private:
  /// The same after a restart.
  std::string NameOfServer();

  DatabaseHost& _database;
};
