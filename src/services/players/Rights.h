#pragma once
#include "services/data/DatabaseHost.h"
#include "services/players/Accounts.h"
#include "services/players/RaidFights.h"
#include "services/players/RaidSeats.h"

/// What players may read and write in the database: their own saves and records, and shared places in their form. What
/// no rule names is closed. Operators may do anything, but the root as a whole is nobody's: the server's own data hangs
/// there, too.
class Rights {
public:
  Rights(const DatabaseHost& database, const RaidSeats& seats, const RaidFights& fights)
      : _database(database), _seats(seats), _fights(fights) {}

  bool MayRead(const PlayerSession& player, const DataPath& path) const;
  /// Of a ranking only the own row, and of other lists the whole or the last few: following thousands would cost all
  /// others their time, and so would very many different views of what everybody fills.
  bool MayListen(const PlayerSession& player, const DataPath& path, const DataQuery& query) const;
  /// All of it, or nothing. The changes' paths begin at the base.
  bool MayWrite(const PlayerSession& player, const DataPath& base, const std::vector<DataChange>& changes) const;

  static bool IsBanned(const DatabaseHost& database, std::string_view uid, std::string_view server);
  /// From any game server.
  static bool IsBanned(const DatabaseHost& database, std::string_view uid);

  /// The same for a hosted database, as nearly as its rules can say it, with the indexes that it needs.
  static std::string HostedRules();

private:
  const DatabaseHost& _database;
  const RaidSeats& _seats;
  const RaidFights& _fights;
};
