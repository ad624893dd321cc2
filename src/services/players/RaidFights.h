#pragma once
#include <map>
#include <string>

#include "services/data/DatabaseHost.h"

/// What the members of a raid say about their fights with its boss, as far as a server can judge it: each is begun,
/// takes a while and ends once. It can't judge the damage: a hero may be strong enough for one blow, and how strong it
/// is only its own player says, too.
class RaidFights {
public:
  explicit RaidFights(const DatabaseHost& database) : _database(database) {}

  /// Whether the log of a room ("1/RaidBattle/000123") can take this entry of the player.
  bool IsPlausible(const DataPath& logs, const std::string& uid, const DataNode& entry) const;
  void Note(const DataPath& logs, const std::string& uid, const DataNode& entry);
  /// Who beat it isn't asked: several lost fights can leave nothing of it.
  bool IsBossWounded(const DataPath& logs) const;
  /// To be called every minute.
  void Forget();

private:
  const DatabaseHost& _database;
  std::map<std::string, int64_t> _begun;  // by the server's clock: that of a game says what it likes
};
