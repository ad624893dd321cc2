#pragma once
#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/data/JsonValue.h"
#include "services/data/DataStore.h"
#include "services/data/DataWatches.h"
#include "services/data/HostedDatabase.h"

/// The realtime database: one tree of JSON that all players share, held in memory, with every write kept in a file.
/// Belongs to the server's thread. Readers and listeners see a write at once, its sender hears of it when it is safe.
///
/// What the server keeps for itself lies below names that begin with a dot, which no client can name.
///
/// After `MoveTo` the data is at home in a hosted database, where the games write, and which several servers may share.
/// The tree here is then a copy: writes are passed on, and whoever reads must `Fetch` first.
class DatabaseHost {
public:
  /// False where the write isn't safe in time, though it may still get there, or another server was quicker to change
  /// the same: whoever asks again gets the new state.
  using Done = std::function<void(bool isSafe)>;
  using Post = std::function<void(std::function<void()>)>;

  /// Where the remote settings stand. They never move, as they hold the server's address as each client knows it.
  static constexpr const char* SettingsPlace = "union/remote";

  /// `post` runs a job on the server's thread. Throws `DataError` where the file can't be used.
  DatabaseHost(const std::string& file, Post post);

  const DataNode& Root() const { return _root; }
  const DataNode* Find(const DataPath& path) const;
  /// An empty node where there is nothing.
  const DataNode& operator[](const DataPath& path) const;

  void Set(const DataPath& path, DataNode node, Done done = {});
  /// All of it or nothing is there after a crash. The changes' paths begin at the base.
  void Update(const DataPath& base, std::vector<DataChange> changes, Done done = {});

  /// For an answer that rests on an earlier write, which may still be on its way to the disk.
  void WhenSafe(Done done);
  /// Hears of each place that changes here.
  void OnChange(std::function<void(const DataPath& place)> changed) { _changed = std::move(changed); }

  /// Before the server runs; with null the data stays here. The first move takes along all that players have; a server
  /// that has nothing yet joins those that are there. Throws a `DataError` where that fails, and where the other
  /// database isn't the one that holds this server's data. With the secret of the one that held it until now, all is
  /// copied from there first.
  void MoveTo(std::unique_ptr<HostedDatabase> hosted, const std::string& oldSecret = "");
  /// Null as long as the data is here.
  const HostedDatabase* Hosted() const { return _hosted.get(); }
  /// Brings these places up to date; done at once where the data is here.
  void Fetch(std::vector<DataPath> places, Done done);
  /// The same for those children of a place that a query finds: parameters as in an address, each with "&" before it.
  void FetchChildren(const DataPath& place, const std::string& query, Done done);

  /// See `DataStore::CopyTo`.
  void BackUp(std::string file) { _store.CopyTo(std::move(file)); }

  DataWatches& Watches() { return _watches; }

  /// Unique; later ones sort behind earlier ones.
  static std::string NewKey();
  /// How the keys that are made at this moment begin.
  static std::string KeyBegin(int64_t unixMs);

  /// Gives up on writes that wait for too long; to be called every second.
  void ExpireWrites();

private:
  struct Pending {
    uint64_t number;
    std::chrono::steady_clock::time_point since;
    Done done;
  };
  void Keep(const DataPath& base, std::vector<DataChange>& changes, Done done);
  void Committed(uint64_t number);
  void LookInto(const DataPath& path) const;
  void PackLater() const;
  void PackAgain();

  void TakeOver(std::vector<DataChange> found);
  void PassOn(std::vector<DataPath> claims, JsonValue::Members rest, Done done);

  const Post _post;
  DataNode _root;
  DataWatches _watches{[this](const DataPath& place) { return Find(place); }};
  std::deque<Pending> _pending;
  std::shared_ptr<DatabaseHost*> _self = std::make_shared<DatabaseHost*>(this);  // so that late posts find nobody
  DataStore _store;
  std::function<void(const DataPath& place)> _changed = [](const DataPath&) {};
  mutable std::set<std::string> _opened;  // saves into which somebody has looked

  std::map<std::string, std::string> _marks;  // of what was fetched from the hosted database, by its place
  std::unique_ptr<HostedDatabase> _hosted;
};
