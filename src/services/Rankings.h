#pragma once
#include <deque>
#include <set>

#include "services/Ranking.h"
#include "services/RemoteSettings.h"

/// The seasons of the modes that the tables name. With 0 the scores of all time count.
struct Seasons {
  int64_t Defence = 0, NoDieBoss = 0;

  /// From the tables that games load from this server.
  static Seasons Read(const std::string& contentFolder, const std::string& storeFolder);
};

/// Ranks the players by the scores that their games have written: for each game server, and for all of them together
/// below "union". Everybody finds their own row by their id, and the best by "Rank". Banned players aren't ranked.
class Rankings {
public:
  Rankings(DatabaseHost& database, const RemoteSettings& settings, Seasons seasons = {});

  /// Plans a round over all rankings. False where one is still under way.
  bool Begin();
  /// A short piece of the round. False when it is over.
  bool Step();
  /// A whole round at once.
  void Update();
  /// What a round reads.
  std::vector<DataPath> Places() const;

private:
  using Source = Ranking::Source;

  Source Scores(int64_t server, DataPath place, int64_t season = 0) const;
  Source StageScores(int64_t server) const;
  Source HardStageRecords(int64_t server) const;
  void Note(const DataPath& changed);
  void NoteHardStage(const DataPath& save);
  Source BossScoresOfAllServers() const;
  /// For each game server, and below "union" for all of them.
  void PlanBoth(const char* name, const std::function<Source(int64_t server)>& sourceOf);
  void Plan(DataPath place, std::vector<Source> sources);

  DatabaseHost& _database;
  const RemoteSettings& _settings;
  Seasons _seasons;
  void PlanRound();

  std::deque<Ranking> _round;
  bool _isUnderWay = false, _isPlanned = false;
  std::set<std::string> _changedSaves, _changedScores;  // the latter by their collections
  bool _isAllChanged = true;
  int64_t _lastTs = 0;
};
