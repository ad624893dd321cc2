#pragma once
#include "services/players/Accounts.h"

/// Removes what no game can read any more, and the accounts that players have given up.
class Housekeeping {
public:
  Housekeeping(DatabaseHost& database, Accounts& accounts) : _database(database), _accounts(accounts) {}

  /// To be called every minute. It does a bounded amount of work, and leaves the rest for the next time.
  void Sweep();

private:
  void SweepChat(const DataPath& channel);
  void SweepRaids(const DataPath& root);
  void SweepLeague(const DataPath& root);
  void SweepAccounts();
  void Remove(DataPath place);

  DatabaseHost& _database;
  Accounts& _accounts;
  std::vector<DataChange> _removals;
};
