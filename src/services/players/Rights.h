#pragma once
#include "services/data/DatabaseHost.h"
#include "services/players/Accounts.h"
#include "services/players/RaidSeats.h"

/// What players may read and write in the database: their own saves and records, and shared places in their form. What
/// no rule names is closed. Operators may do anything, but the root as a whole is nobody's: the server's own data hangs
/// there, too.
class Rights {
public:
  static constexpr int64_t ClockErrorMs = 60 * 1000ll;  ///< That a game may be ahead: it goes by the server's clock.

  Rights(const DatabaseHost& database, const RaidSeats& seats) : _database(database), _seats(seats) {}

  bool MayRead(const PlayerSession& player, const DataPath& path) const;
  /// Of a ranking only the own row: following thousands would cost all others their time.
  bool MayListen(const PlayerSession& player, const DataPath& path) const;
  bool MayWrite(const PlayerSession& player, const DataPath& path, const DataNode& node) const;

  static bool IsBanned(const DatabaseHost& database, std::string_view uid, std::string_view server);

private:
  const DatabaseHost& _database;
  const RaidSeats& _seats;
};
