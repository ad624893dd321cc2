#pragma once
#include "services/RemoteSettings.h"

/// Ranks the players by the scores that their games have written: for each game server, and for all of them together
/// below "union". Everybody finds their own row by their id, and the best by "Rank".
class Rankings {
public:
  Rankings(DatabaseHost& database, const RemoteSettings& settings) : _database(database), _settings(settings) {}

  /// Brings all rankings up to date; writes only what has changed.
  void Update();
  /// All that an update reads.
  std::vector<DataPath> Places() const;

private:
  struct Entry;

  void UpdateStages(const std::string& server, std::vector<Entry>& all);
  void UpdateHardStages(const std::string& server);
  void UpdateLeague(const std::string& server);
  std::vector<Entry> Read(const std::string& server, const DataPath& scores) const;
  void Write(const DataPath& place, std::vector<Entry> entries);

  DatabaseHost& _database;
  const RemoteSettings& _settings;
};
