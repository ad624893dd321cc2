#include "services/Rankings.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/core/Calendar.h"
#include "engine/data/JsonValue.h"
#include "services/LeagueDraws.h"

namespace {
constexpr size_t LongestShownNick = 64;  // in bytes, as the game server allows it

/// This week of the league and the last, whose results still come in when the next begins. The clock names them, as
/// players can write to any week.
std::array<DataPath, 2> OpenWeeks() {
  int64_t now = Calendar::UnixSeconds();
  return {LeagueDraws::WeekOf(now - 7 * 24 * 3600ll), LeagueDraws::WeekOf(now)};
}
}  // namespace

struct Rankings::Entry {
  std::string Key;  ///< Of its row.
  std::string Uid, Nick;
  int64_t Score, HeroId, Server, Ts;
};

void Rankings::Update() {
  std::vector<Entry> stages, defences;
  for (auto& [server, node] : _database.Root().Children()) {
    if (!_settings.HasServer(std::atoll(server.c_str()))) continue;
    DataPath root(server);
    UpdateStages(server, stages);
    auto defence = Read(server, root / "user_defence_score");
    Write(root / "ranked_defence", defence);
    defences.insert(defences.end(), defence.begin(), defence.end());
    Write(root / "ranked_nodieboss", Read(server, root / "user_nodieboss_score"));
    UpdateLeague(server);
  }
  for (auto* all : {&stages, &defences}) {
    for (auto& entry : *all) entry.Key = entry.Uid + "_" + std::to_string(entry.Server);
  }
  Write("union/ranked_stage", std::move(stages));
  Write("union/ranked_defence", std::move(defences));

  auto bosses = Read("", "union/user_nodieboss_score");  // its keys have the server's number at their end
  for (auto& entry : bosses) entry.Uid.resize(entry.Uid.rfind('_'));
  Write("union/ranked_nodieboss", std::move(bosses));
}

std::vector<DataPath> Rankings::Places() const {
  std::vector<DataPath> places = {"union/user_nodieboss_score", "union/ranked_stage", "union/ranked_defence",
                                  "union/ranked_nodieboss"};
  for (int64_t number : _settings.Servers()) {
    DataPath server = std::to_string(number);
    for (std::string mode : {"stage", "defence", "nodieboss"}) {
      places.insert(places.end(), {server / ("user_" + mode + "_score"), server / ("ranked_" + mode)});
    }
    for (auto& week : OpenWeeks())
      places.insert(places.end(), {server / "pvp_score" / week, server / "ranked_pvp" / week});
  }
  return places;
}

/// Scores of an earlier season don't count.
void Rankings::UpdateStages(const std::string& server, std::vector<Entry>& all) {
  DataPath scores = DataPath(server) / "user_stage_score";
  int64_t season = _settings.SeasonOf(std::atoll(server.c_str()));
  auto entries = Read(server, scores);
  std::erase_if(entries, [&](auto& entry) {
    return season > 0 && _database[scores / DataPath(entry.Uid)]["Season"].ToInteger() != season;
  });
  Write(DataPath(server) / "ranked_stage", entries);
  all.insert(all.end(), entries.begin(), entries.end());
}

void Rankings::UpdateLeague(const std::string& server) {
  for (auto& week : OpenWeeks()) {
    Write(DataPath(server) / "ranked_pvp" / week, Read(server, DataPath(server) / "pvp_score" / week));
  }
}

std::vector<Rankings::Entry> Rankings::Read(const std::string& server, const DataPath& scores) const {
  std::vector<Entry> entries;
  for (auto& [uid, row] : _database[scores].Children()) {
    // League scores have names of their own.
    bool isLeague = row["Score"].IsEmpty();
    entries.push_back({.Key = uid,
                       .Uid = uid,
                       .Nick = row[isLeague ? "name" : "Nick"].ToText(),
                       .Score = row[isLeague ? "score" : "Score"].ToInteger(),
                       .HeroId = row[isLeague ? "tid" : "HeroId"].ToInteger(),
                       .Server = row["Server"].ToInteger(std::atoll(server.c_str())),
                       .Ts = row[isLeague ? "ts" : "Ts"].ToInteger()});
    if (entries.back().Nick.size() > LongestShownNick) entries.back().Nick.clear();  // everybody would have to load it
  }
  return entries;
}

/// Of equal scores the older one is better.
void Rankings::Write(const DataPath& place, std::vector<Entry> entries) {
  std::ranges::stable_sort(entries,
                           [](auto& a, auto& b) { return a.Score != b.Score ? a.Score > b.Score : a.Ts < b.Ts; });
  auto& present = _database[place];
  std::vector<DataChange> changes;
  std::set<std::string_view> keys;
  int64_t rank = 0;
  for (auto& entry : entries) {
    keys.insert(entry.Key);
    DataNode row(JsonValue::Members{{"Score", entry.Score},
                                    {"Nick", entry.Nick},
                                    {"Rank", ++rank},
                                    {"HeroId", entry.HeroId},
                                    {"Server", entry.Server},
                                    {"Uid", entry.Uid}});
    if (row.ToJson() != present[entry.Key].ToJson()) changes.push_back({DataPath(entry.Key), std::move(row)});
  }
  for (auto& [key, row] : present.Children()) {
    if (!keys.contains(key)) changes.push_back({DataPath(key), {}});
  }
  if (!changes.empty()) _database.Update(place, std::move(changes));
}
