#pragma once
#include <unordered_map>

#include "services/RateLimit.h"
#include "services/data/DatabaseHost.h"

/// What the database holds for each player: it lets nobody have more than their share, and knows what goes with an
/// account. Sizes are those of the JSON.
class PlayerShares {
public:
  explicit PlayerShares(const DatabaseHost& database) : _database(database) {}

  /// Counts changes that the player is allowed to make from this address; their paths begin at the base. False where
  /// they don't fit.
  [[nodiscard]] bool Take(const std::string& uid, const std::string& peer, const DataPath& base,
                          const std::vector<DataChange>& changes);
  /// The changes that make room for what the player writes at this place: old logs go for new ones, and old backups for
  /// all else of their own.
  std::vector<DataChange> RemovalOfOld(const std::string& uid, const DataPath& place) const;
  /// The changes that remove all of a player.
  std::vector<DataChange> Removal(const std::string& uid);

private:
  /// Logs have room of their own: however many there are, the save still fits.
  struct Held {
    int64_t saves = 0, logs = 0;
  };
  Held Count(const std::string& uid) const;
  /// The older half, or many of them.
  std::vector<DataChange> RemovalOfOldLogs(const std::string& uid) const;
  /// Of those that the player has made by hand, one on each device, the newest of a game server stays.
  std::vector<DataChange> RemovalOfOldBackups(const std::string& uid) const;
  std::vector<DataPath> OwnPlaces(const std::string& uid) const;

  const DatabaseHost& _database;
  std::unordered_map<std::string, Held> _held;
  // What is added to chats, raids and the league, where it stays for a while.
  RateLimit _shared{1 << 20, 24 * 3600};
  PeerLimit _sharedAtHome{4 << 20, 24 * 3600};
};
