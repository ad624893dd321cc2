#pragma once
#include <optional>
#include <unordered_set>

#include "services/data/DatabaseHost.h"

/// Brings one ranking up to date, a few rows at a time, since everybody else waits meanwhile. It writes only what has
/// changed, the best rows first and together.
class Ranking {
public:
  struct Entry {
    std::string Key;  ///< Of its row.
    std::string Uid, Nick;
    int64_t Score, HeroId, Server, Ts;
  };
  /// A place with a child for each player, and what such a child counts for; nothing for one that doesn't.
  struct Source {
    DataPath Place;
    std::function<std::optional<Entry>(const std::string& key, const DataNode& child)> Read;
  };

  Ranking(DatabaseHost& database, DataPath place, std::vector<Source> sources)
      : _database(database), _place(std::move(place)), _sources(std::move(sources)) {}

  /// Works for about a millisecond. False when all is done.
  bool Step();

private:
  bool Collect();
  bool Write();
  bool RemoveOthers();
  /// Goes on through the children of a place where the last call stopped. False when it has reached their end.
  bool Visit(const DataPath& place, const std::function<void(const std::string&, const DataNode&)>& visit);

  DatabaseHost& _database;
  DataPath _place;
  std::vector<Source> _sources;
  size_t _collected = 0, _written = 0;
  std::optional<std::string> _lastKey;
  std::deque<Entry> _entries;
  std::vector<const Entry*> _order;
  std::unordered_set<std::string_view> _keys;
};
