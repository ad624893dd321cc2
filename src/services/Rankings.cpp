#include "services/Rankings.h"

#include <algorithm>
#include <array>

#include "engine/core/Calendar.h"
#include "services/LeagueDraws.h"
#include "services/players/Rights.h"

namespace {
constexpr size_t LongestShownNick = 64;  // in bytes, as the game server allows it
constexpr const char* HardRanking = "ranked_stage_difficulty/1";

/// This week of the league and the last, whose results still come in when the next begins. The clock names them, as
/// players can write to any week.
std::array<DataPath, 2> OpenWeeks() {
  int64_t now = Calendar::UnixSeconds();
  return {LeagueDraws::WeekOf(now - 7 * 24 * 3600ll), LeagueDraws::WeekOf(now)};
}

/// Everybody would have to load a longer one.
std::string ShownNick(const DataNode& nick) { return nick.ToText().size() > LongestShownNick ? "" : nick.ToText(); }

Ranking::Entry EntryOf(const std::string& uid, const DataNode& row, int64_t server) {
  const bool isLeague = row["Score"].IsEmpty();  // its scores have names of their own
  return {.Key = uid,
          .Uid = uid,
          .Nick = ShownNick(row[isLeague ? "name" : "Nick"]),
          .Score = row[isLeague ? "score" : "Score"].ToInteger(),
          .HeroId = row[isLeague ? "tid" : "HeroId"].ToInteger(),
          .Server = server,
          .Ts = row[isLeague ? "ts" : "Ts"].ToInteger()};
}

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
}  // namespace

bool Rankings::Begin() {
  if (!_round.empty()) return false;
  PlanBoth("ranked_stage", [this](int64_t server) { return StageScores(server); });
  PlanBoth(HardRanking, [this](int64_t server) { return HardStageRecords(server); });
  PlanBoth("ranked_defence", [this](int64_t server) { return Scores(server, "user_defence_score"); });
  Plan("union/ranked_nodieboss", {BossScoresOfAllServers()});
  for (int64_t server : _settings.Servers()) {
    const DataPath root = std::to_string(server);
    Plan(root / "ranked_nodieboss", {Scores(server, "user_nodieboss_score")});
    for (auto& week : OpenWeeks()) Plan(root / "ranked_pvp" / week, {Scores(server, DataPath("pvp_score") / week)});
  }
  return true;
}

bool Rankings::Step() {
  if (!_round.empty() && !_round.front().Step()) _round.pop_front();
  return !_round.empty();
}

void Rankings::Update() {
  Begin();
  while (Step()) {
  }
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

void Rankings::Plan(DataPath place, std::vector<Source> sources) {
  for (auto& source : sources) {
    source.Read = [this, read = source.Read](const std::string& key, const DataNode& child) {
      auto entry = read(key, child);
      if (!entry) return entry;
      const std::string server = std::to_string(entry->Server);
      if (Rights::IsBanned(_database, entry->Uid, server)) return std::optional<Ranking::Entry>();
      // Games send a name too, which may be anybody's.
      if (auto& nick = _database.Root()["account"][entry->Uid][server]; !nick.IsEmpty()) entry->Nick = nick.ToText();
      return entry;
    };
  }
  _round.emplace_back(_database, std::move(place), std::move(sources));
}

void Rankings::PlanBoth(const char* name, const std::function<Source(int64_t)>& sourceOf) {
  std::vector<Source> all;
  for (int64_t server : _settings.Servers()) {
    Source source = sourceOf(server);
    Plan(DataPath(std::to_string(server)) / name, {source});
    all.push_back({source.Place, [read = source.Read](const std::string& key, const DataNode& child) {
                     auto entry = read(key, child);
                     if (entry) entry->Key += "_" + std::to_string(entry->Server);
                     return entry;
                   }});
  }
  Plan(DataPath("union") / name, std::move(all));
}

Rankings::Source Rankings::Scores(int64_t server, DataPath place, int64_t season) const {
  return {DataPath(std::to_string(server)) / place, [=](const std::string& uid, const DataNode& row) {
            const bool counts = season <= 0 || row["Season"].ToInteger() == season;
            return counts ? std::optional(EntryOf(uid, row, server)) : std::nullopt;
          }};
}

/// Scores of an earlier season don't count.
Rankings::Source Rankings::StageScores(int64_t server) const {
  return Scores(server, "user_stage_score", _settings.SeasonOf(server));
}

/// Games write no score for these: the record stands in the save, which doesn't tell when it was set. So of equal
/// scores the one that was ranked first stays ahead.
Rankings::Source Rankings::HardStageRecords(int64_t server) const {
  return {DataPath(std::to_string(server)) / "userinfo",
          [=, this](const std::string& uid, const DataNode& save) -> std::optional<Ranking::Entry> {
            const int64_t score = HardStageScore(save["UserData"]);
            if (score == 0) return {};
            auto& row = _database[DataPath(std::to_string(server)) / HardRanking][uid];
            const int64_t seniority = row["Score"].ToInteger() == score ? row["Rank"].ToInteger() : INT64_MAX;
            return Ranking::Entry{uid,    uid,      ShownNick(save["UserData"]["Nickname"]), score, ShownHeroOf(save),
                                  server, seniority};
          }};
}

/// Its keys have the server's number at their end.
Rankings::Source Rankings::BossScoresOfAllServers() const {
  return {"union/user_nodieboss_score", [](const std::string& key, const DataNode& row) {
            const size_t end = key.rfind('_');
            auto entry = EntryOf(key.substr(0, end), row, std::atoll(key.c_str() + end + 1));
            entry.Key = key;
            return std::optional(entry);
          }};
}
