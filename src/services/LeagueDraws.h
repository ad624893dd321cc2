#pragma once
#include "services/RemoteSettings.h"

/// Draws the teams against which players can fight in the weekly league, out of all that players have saved. Each game
/// picks those that are about as strong as its player. A new draw comes every hour, and as long as few players are
/// there with each new one.
class LeagueDraws {
public:
  LeagueDraws(DatabaseHost& database, const RemoteSettings& settings) : _database(database), _settings(settings) {}

  void Update();
  /// All that an update reads.
  std::vector<DataPath> Places() const;

  /// "year_2026/week_007": weeks begin on Monday, 0:00 UTC.
  static DataPath WeekOf(int64_t unixSeconds);

private:
  void Draw(const DataPath& server, int64_t now);

  DatabaseHost& _database;
  const RemoteSettings& _settings;
};
