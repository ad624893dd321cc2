/*
 * Weighs what a player writes against limits on the room they may take up, and lists the records
 * to delete when room is needed or the account goes. It writes nothing to the database: removals
 * come back as lists of changes for the caller. Sums, thinning out and removal all start from the
 * same list of a player's places. The sums stay in memory between writes, and are counted anew
 * from the database when a player is first met or before a write is refused for lack of own room.
 */
#include "services/players/PlayerShares.h"

#include <algorithm>
#include <deque>

namespace {
// A late player's save has 0.35 MB and is kept up to three times.
constexpr int64_t MostSaves = 3 << 20, MostLogs = 1 << 20;

/// Below a game server's root, each with a child for every player.
constexpr std::string_view Collections[] = {"userinfo",
                                            "userinfo_manual",
                                            "userinfo_backup",
                                            "userid",
                                            "device",
                                            "offline",
                                            "log_db",
                                            "battle_log",
                                            "doctor",
                                            "gift",
                                            "change_nick",
                                            "pvp_user",
                                            "user_stage_score",
                                            "user_defence_score",
                                            "user_nodieboss_score"};
constexpr std::string_view RootCollections[] = {"account", "push", "reset_user", "different_link_user"};

bool IsLog(const DataPath& path) { return path[1] == "log_db" || path[1] == "battle_log"; }

// Goes by the collection alone and doesn't compare the uid: "2/userinfo/abc" matches by its second
// key, "account/abc" by its first.
bool IsOwn(const DataPath& path) {
  return std::ranges::count(Collections, path[1]) > 0 || std::ranges::count(RootCollections, path[0]) > 0;
}
}  // namespace

std::vector<DataPath> PlayerShares::OwnPlaces(const std::string& uid) const {
  std::vector<DataPath> places;
  for (auto collection : RootCollections) places.push_back(DataPath(collection) / uid);
  for (auto& [number, server] : _database["union/remote/ServerLive/Servers"].Children()) {
    // A server's root is named by this index, not by the entry's key in the list.
    const std::string index = std::to_string(server["ServerIndex"].ToInteger());
    for (auto collection : Collections) places.push_back(DataPath(index) / collection / uid);
    // One collection serves all servers, so the index is part of the key: "abc" has "abc_2" for
    // server 2.
    places.push_back(DataPath("union/user_nodieboss_score") / (uid + "_" + index));
  }
  return places;
}

PlayerShares::Held PlayerShares::Count(const std::string& uid) const {
  Held held;
  for (auto& place : OwnPlaces(uid)) (IsLog(place) ? held.logs : held.saves) += _database[place].Size();
  return held;
}

// Has to run before the changes are written, since growth is the difference from what the database
// holds now.
bool PlayerShares::Take(const std::string& uid, const std::string& peer, const DataPath& base,
                        const std::vector<DataChange>& changes) {
  Held more;
  int64_t shared = 0;
  for (auto& [path, node] : changes) {
    const DataPath place = base / path;
    const DataNode* old = _database.Find(place);
    int64_t growth = node.Size() - (old ? old->Size() : 0);
    // A new record also pays for its path, or many tiny ones would count for almost nothing.
    if (!old && !node.IsEmpty()) growth += int64_t(place.ToText().size());
    if (IsOwn(place)) {
      (IsLog(place) ? more.logs : more.saves) += growth;
    } else {
      // Shrinking a shared record gives nothing back and can't offset growth elsewhere in the same
      // write.
      shared += std::max<int64_t>(growth, 0);
    }
  }
  auto fits = [&](const Held& held) {
    // A write that doesn't add to a sum passes even where the player is over the limit, so they
    // can still get below it.
    return (more.saves <= 0 || held.saves + more.saves <= MostSaves) &&
           (more.logs <= 0 || held.logs + more.logs <= MostLogs);
  };
  // The running sums err on the high side, and know nothing of what the server itself has written.
  auto [entry, isNew] = _held.try_emplace(uid);
  Held& held = entry->second;
  if (isNew || !fits(held)) held = Count(uid);
  // Own room is checked first, so that a write refused there uses up none of the allowance for
  // shared places.
  if (!fits(held) || !_shared.Take(uid, shared) || !_sharedAtHome.Take(peer, shared)) return false;
  held.saves += more.saves;
  held.logs += more.logs;
  return true;
}

std::vector<DataChange> PlayerShares::RemovalOfOld(const std::string& uid, const DataPath& place) const {
  if (!IsOwn(place)) return {};
  return IsLog(place) ? RemovalOfOldLogs(uid) : RemovalOfOldBackups(uid);
}

std::vector<DataChange> PlayerShares::RemovalOfOldLogs(const std::string& uid) const {
  constexpr size_t most = 500;  // more than games leave; all others wait meanwhile
  std::deque<DataPath> devices;
  std::vector<std::pair<std::string_view, const DataPath*>> logs;  // keys rise with time
  for (auto& place : OwnPlaces(uid)) {
    if (place[1] != "log_db") continue;
    for (auto& [device, ofDevice] : _database[place].Children()) {
      // Adding to the end of a deque leaves its elements where they are, which the pointers in
      // `logs` rely on; a vector would move them.
      devices.push_back(place / DataPath(device));
      for (auto& [key, log] : ofDevice.Children()) logs.emplace_back(key, &devices.back());
    }
  }
  // Rounded up, so that a single log goes too: 1 gives 1, 5 give 3, and 2000 give 500.
  const size_t count = std::min((logs.size() + 1) / 2, most);
  // Brings the smallest keys of all servers and devices to the front without sorting the rest.
  std::ranges::nth_element(logs, logs.begin() + ptrdiff_t(count), {},
                           &std::pair<std::string_view, const DataPath*>::first);
  std::vector<DataChange> changes;
  for (size_t i = 0; i < count; ++i) changes.push_back({*logs[i].second / DataPath(logs[i].first), {}});
  return changes;
}

std::vector<DataChange> PlayerShares::RemovalOfOldBackups(const std::string& uid) const {
  std::vector<DataChange> changes;
  for (auto& place : OwnPlaces(uid)) {
    if (place[1] != "userinfo_manual") continue;
    std::vector<std::pair<int64_t, DataPath>> backups;
    for (auto& [device, backup] : _database[place].Children()) {
      // "Handover" is never removed here, nor does it count as the newest.
      if (device != "Handover") backups.emplace_back(backup["SaveTs"].ToInteger(), place / DataPath(device));
    }
    // Of times 100, 300 and 200, the backup with 300 stays; among equals, the first.
    const auto newest = std::ranges::max_element(backups, {}, &std::pair<int64_t, DataPath>::first);
    for (auto backup = backups.begin(); backup != backups.end(); ++backup) {
      if (backup != newest) changes.push_back({backup->second, {}});
    }
  }
  return changes;
}

std::vector<DataChange> PlayerShares::Removal(const std::string& uid) {
  // Without its old sum, a uid that writes again is counted afresh.
  _held.erase(uid);
  std::vector<DataChange> changes;
  for (auto& place : OwnPlaces(uid)) changes.push_back({place, {}});
  // These scores lie under year and week, which `OwnPlaces` doesn't know, so each root is
  // searched.
  for (auto& [server, node] : _database.Root().Children()) {
    for (auto& [year, weeks] : node["pvp_score"].Children()) {
      for (auto& [week, scores] : weeks.Children()) {
        if (!scores[uid].IsEmpty()) changes.push_back({DataPath(server) / "pvp_score" / year / week / uid, {}});
      }
    }
  }
  return changes;
}
