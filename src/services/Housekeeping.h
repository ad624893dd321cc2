#pragma once
#include "services/players/Accounts.h"

/// Removes what no game can read any more, and the accounts that players have given up.
class Housekeeping {
public:
  Housekeeping(DatabaseHost& database, Accounts& accounts) : _database(database), _accounts(accounts) {}

  /// To be called every minute. It does a bounded amount of work, and leaves the rest for the next time. Of a hosted
  /// database it reads little each minute, and all that there is to tidy once a day.
  void Sweep();

private:
  void SweepAll();
  void SweepHosted();
  std::vector<DataPath> Roots() const;
  void SweepChat(const DataPath& channel);
  void SweepRaids(const DataPath& root);
  void SweepLeague(const DataPath& root);
  void SweepGuests();
  void SweepAccounts();
  void Remove(DataPath place);

  DatabaseHost& _database;
  Accounts& _accounts;
  std::vector<DataChange> _removals;
  std::vector<std::string> _givenUp;  // accounts
  int64_t _sweptDay = 0;
};
