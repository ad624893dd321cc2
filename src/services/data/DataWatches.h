#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "services/data/DataQuery.h"

struct DataChange {
  DataPath Path;
  DataNode Node;  ///< Empty removes.
};

/// Everybody who listens to a place in the database. They get its state first and then each change, as the texts of an
/// event stream: "put" replaces what lies at a path, "patch" the named children. Those who ask the same share one
/// watch, which finds out and writes down once what has changed for all of them.
class DataWatches {
public:
  using Text = std::shared_ptr<const std::string>;
  using Receiver = std::function<void(const Text&)>;
  /// Listening ends when it goes.
  using Subscription = std::shared_ptr<void>;

  /// `find` gives what lies at a place, or null.
  explicit DataWatches(std::function<const DataNode*(const DataPath& place)> find) : _find(std::move(find)) {}

  [[nodiscard]] Subscription Add(const DataPath& path, const DataQuery& query, Receiver receiver);
  /// Tells what has changed already; the changes' paths begin at the base.
  void Changed(const DataPath& base, const std::vector<DataChange>& changes) const;

  static Text EventOf(std::string_view name, std::string_view data);

private:
  struct Watch {
    DataPath path;
    DataQuery query;
    std::vector<std::string> window;  // the keys that the query gave last
    std::map<uint64_t, Receiver> receivers;
  };

  void Tell(Watch& watch, const DataPath& base, const std::vector<DataPath>& changed) const;
  void TellQuery(Watch& watch, const std::vector<DataPath>& changed) const;
  Text PutOf(const Watch& watch, const DataPath& path) const;
  Text StateOf(Watch& watch) const;

  std::function<const DataNode*(const DataPath& place)> _find;
  std::map<std::string, std::vector<std::shared_ptr<Watch>>> _watches;  // by their paths
  uint64_t _number = 0;
};
