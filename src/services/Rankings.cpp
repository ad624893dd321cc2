#include "services/Rankings.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/core/Calendar.h"
#include "engine/data/JsonValue.h"
#include "services/LeagueDraws.h"

namespace {
constexpr size_t LongestShownNick = 64;  // in bytes, as the game server allows it
constexpr const char* HardRanking = "ranked_stage_difficulty/1";

/// The best stage of a save on the hard difficulty, packed as games pack their stage scores; 0 where it has none.
int64_t HardStageScore(const DataNode& user) {
  for (auto& [place, best] : user["Difficult"].Children()) {
    if (best["Key"].ToInteger() != 1) continue;
    auto part = [&](const char* name, int64_t most) { return std::clamp<int64_t>(best[name].ToInteger(), 0, most); };
    return part("BestWorld", INT32_MAX) * 100'000'000 + part("BestStageIndex", 99) * 1'000'000 +
           part("IsClear", 1) * 100'000 + part("Kill", 99'999);
  }
  return 0;
}

/// The hero whose looks the player has chosen, or else the one in play.
int64_t ShownHeroOf(const DataNode& save) {
  for (const char* choice : {"AppearanceCharacterUid", "CurrentCharacterUid"}) {
    int64_t uid = save["UserData"][choice].ToInteger();
    for (auto& [place, hero] : save["Character"].Children()) {
      if (uid != 0 && hero["Uid"].ToInteger() == uid) return hero["HeroId"].ToInteger();
    }
  }
  return 0;
}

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
    UpdateHardStages(server);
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
    places.push_back(server / HardRanking);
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

/// Games write no scores for this one: it is made from their saves, which don't tell when a record was set. So of equal
/// scores the one that was ranked first stays ahead. The saves of a hosted database are too many to fetch: there a row
/// follows its player's logins.
void Rankings::UpdateHardStages(const std::string& server) {
  auto& saves = _database[DataPath(server) / "userinfo"];
  auto& present = _database[DataPath(server) / HardRanking];
  std::vector<Entry> entries;
  auto add = [&](const std::string& uid, std::string nick, int64_t score, int64_t hero) {
    int64_t seniority = present[uid]["Score"].ToInteger() == score ? present[uid]["Rank"].ToInteger() : INT64_MAX;
    if (nick.size() > LongestShownNick) nick.clear();
    entries.push_back({uid, uid, std::move(nick), score, hero, std::atoll(server.c_str()), seniority});
  };
  for (auto& [uid, save] : saves.Children()) {
    int64_t score = HardStageScore(save["UserData"]);
    if (score > 0) add(uid, save["UserData"]["Nickname"].ToText(), score, ShownHeroOf(save));
  }
  for (auto& [uid, row] : present.Children()) {
    if (_database.Hosted() && saves[uid].IsEmpty()) {
      add(uid, row["Nick"].ToText(), row["Score"].ToInteger(), row["HeroId"].ToInteger());
    }
  }
  Write(DataPath(server) / HardRanking, std::move(entries));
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
