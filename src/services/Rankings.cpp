/*
 * Turns scores into ranked rows, and redoes only rankings that a change may touch. Note hears of
 * changes in the database and sorts them into _changedSaves, _changedScores or _isAllChanged.
 * Begin starts a round, and Step carries it on in small pieces: it takes hard stage records out of
 * changed saves, has PlanRound queue a Ranking for each place concerned, and runs those one after
 * the other. A Source says where scores stand and how a row becomes an entry; Plan adds the check
 * for bans and the player's own name to it.
 */
#include "services/Rankings.h"

#include <algorithm>
#include <array>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/config/Config.h"
#include "framework/crypto/EncrypterForCrossplatform.h"
#include "master/config/GlobalConfigMaster.h"
#include "services/LeagueDraws.h"
#include "services/players/Rights.h"

namespace {
constexpr size_t LongestShownNick = 64;  // in bytes, as the game server allows it
constexpr const char* HardRanking = "ranked_stage_difficulty/1";
const DataPath HardRecords = ".hard";

/// This week of the league and the last, whose results still come in when the next begins. The clock names them, as
/// players can write to any week.
std::array<DataPath, 2> OpenWeeks() {
  int64_t now = Calendar::UnixSeconds();
  return {LeagueDraws::WeekOf(now - 7 * 24 * 3600ll), LeagueDraws::WeekOf(now)};
}

/// Everybody would have to load a longer one.
std::string ShownNick(const DataNode& nick) { return nick.ToText().size() > LongestShownNick ? "" : nick.ToText(); }

bool IsOfSeason(const DataNode& row, int64_t season) { return season <= 0 || row["Season"].ToInteger() == season; }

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
    // World 3, stage 12, cleared, with 250 kills gives 300,000,000 + 12,000,000 + 100,000 + 250 =
    // 312,100,250. The upper bounds keep the parts within their digits, so that 120,000 kills
    // count as 99,999 and don't spill over into the part for a cleared stage.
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
      // A choice of 0 matches no hero. Where the first choice isn't among the heroes of the save,
      // the second is tried.
      if (uid != 0 && hero["Uid"].ToInteger() == uid) return hero["HeroId"].ToInteger();
    }
  }
  return 0;
}
}  // namespace

Seasons Seasons::Read(const std::string& contentFolder, const std::string& storeFolder) {
  const auto config = Json::Read<Ref<Config>>(Files::Read(contentFolder + "/ConfigData.json").value_or("{}"));
  const std::string file =
      EncrypterForCrossplatform(config->CrossKey, config->CrossIV).EncryptForFileName(TypeName<GlobalConfigMaster>());
  const auto table = Files::Read(storeFolder + "/" + MasterLoader::DirectoryName + file);
  // Without the table both seasons are 0, and scores of all seasons count.
  if (!table) return {};
  const auto rows = MessagePack::Read<Map<std::string, Ref<GlobalConfigMaster>>>(*table);
  const auto seasonOf = [&](const char* mode) { return int64_t(rows.Get(mode) ? rows.Get(mode)->ValueInt : 0); };
  return {.Defence = seasonOf("DefenceSeason"), .NoDieBoss = seasonOf("NoDieBossSeason")};
}

/// Games write no score for the hard stages: the record stands in the save. It is noted whenever a save has changed,
/// since looking into all of them would take seconds.
Rankings::Rankings(DatabaseHost& database, const RemoteSettings& settings, Seasons seasons)
    : _database(database), _settings(settings), _seasons(seasons) {
  // This object must stay at its address while the database can call back, as the callback holds a
  // pointer to it.
  _database.OnChange([this](const DataPath& place) { Note(place); });
  const DataPath known = HardRecords / "known";
  if (!_database[known].IsEmpty()) return;
  // The mark makes the walk over all saves a one-time matter for a database: later starts return
  // above and rely on Note.
  _database.Set(known, JsonValue(true));
  for (auto& [server, node] : _database.Root().Children()) {
    for (auto& [uid, save] : node["userinfo"].Children())
      _changedSaves.insert((DataPath(server) / "userinfo" / uid).ToText());
  }
}

/// A ranking is made anew only where a score has changed, or somebody's name or ban.
void Rankings::Note(const DataPath& changed) {
  // The first two parts name a collection: a write to 5/pvp_score/year_2026/week_007/abc counts as
  // 5/pvp_score, which is what Plan looks for.
  const DataPath collection = DataPath(changed[0]) / changed[1];
  if (changed[1] == "userinfo" && changed.Size() >= 3) {
    _changedSaves.insert((collection / changed[2]).ToText());
  } else if (changed[1].starts_with("user_") || changed[1] == "pvp_score" || changed[0] == HardRecords[0]) {
    // Records that NoteHardStage sets belong here too: .hard/5 is where HardStageRecords reads for
    // server 5.
    _changedScores.insert(collection.ToText());
  } else {
    // Settings, names and bans can touch several rankings, so all are made anew. Writes to the
    // rankings themselves match none of these cases, or each round would cause the next.
    _isAllChanged |= changed.StartsWith(RemoteSettings::Place) ||
                     (changed[0] == "account" && (changed[2] == "login_code" || std::isdigit(changed[2][0])));
  }
}

void Rankings::NoteHardStage(const DataPath& save) {
  auto& data = _database[save / "UserData"];
  const int64_t score = HardStageScore(data);
  const DataPath server = save[0], place = HardRecords / server / DataPath(save[2]);
  auto& known = _database[place];
  if (score == 0) {
    if (!known.IsEmpty()) _database.Set(place, {});
    return;
  }
  const int64_t hero = ShownHeroOf(_database[save]);
  // Without this each write to a save with a record would count as a changed score and have the
  // hard rankings made anew.
  if (known["Score"].ToInteger() == score && known["HeroId"].ToInteger() == hero) return;
  // Saves don't tell when a record was set. Of equal scores the one that was noted or ranked first stays ahead.
  auto& row = _database[server / HardRanking][save[2]];
  // Grows by at least 1 each time, so that two records noted within the same millisecond still
  // have an order.
  int64_t since = _lastTs = std::max(_lastTs + 1, Calendar::UnixMs());
  // A rank such as 3 is far below any present time in milliseconds, so players who are ranked with
  // this score already keep their order and stay ahead of newly noted ones.
  if (row["Score"].ToInteger() == score) since = row["Rank"].ToInteger();
  // Comes last as it counts more than the rank: where just the hero has changed, the record keeps
  // its time.
  if (known["Score"].ToInteger() == score) since = known["Ts"].ToInteger();
  _database.Set(place, JsonValue(JsonValue::Members{
                           {"Score", score}, {"Nick", ShownNick(data["Nickname"])}, {"HeroId", hero}, {"Ts", since}}));
}

bool Rankings::Begin() { return !std::exchange(_isUnderWay, true); }

void Rankings::PlanRound() {
  PlanBoth("ranked_stage", [this](int64_t server) { return StageScores(server); });
  PlanBoth(HardRanking, [this](int64_t server) { return HardStageRecords(server); });
  PlanBoth("ranked_defence", [this](int64_t server) { return Scores(server, "user_defence_score", _seasons.Defence); });
  Plan("union/ranked_nodieboss", {BossScoresOfAllServers()});
  for (int64_t server : _settings.Servers()) {
    const DataPath root = std::to_string(server);
    Plan(root / "ranked_nodieboss", {Scores(server, "user_nodieboss_score", _seasons.NoDieBoss)});
    for (auto& week : OpenWeeks()) Plan(root / "ranked_pvp" / week, {Scores(server, DataPath("pvp_score") / week)});
  }
  // Cleared only now, as each Plan above looks at them. What changes while the round runs is noted
  // for the next one.
  _changedScores.clear();
  _isAllChanged = false;
}

bool Rankings::Step() {
  // Saves go first, one a step, as the records they yield decide whether PlanRound has hard
  // rankings to make. One that changes in the middle of a round is read before the round goes on.
  if (!_changedSaves.empty()) {
    NoteHardStage(_changedSaves.extract(_changedSaves.begin()).value());
  } else if (!_isPlanned) {
    PlanRound();
    _isPlanned = true;
  } else if (_round.empty()) {
    _isUnderWay = _isPlanned = false;
  } else if (!_round.front().Step()) {
    _round.pop_front();
  }
  return _isUnderWay;
}

void Rankings::Update() {
  // Where a round is under way already, this changes nothing and the loop finishes that one.
  Begin();
  while (Step()) {
  }
}

std::vector<DataPath> Rankings::Places() const {
  std::vector<DataPath> places = {"union/user_nodieboss_score",
                                  "union/ranked_stage",
                                  "union/ranked_defence",
                                  "union/ranked_nodieboss",
                                  "account",
                                  HardRecords};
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
  auto hasChanged = [&](const Source& source) {
    return _changedScores.contains((DataPath(source.Place[0]) / source.Place[1]).ToText());
  };
  if (!_isAllChanged && std::ranges::none_of(sources, hasChanged)) return;
  for (auto& source : sources) {
    source.Read = [this, read = source.Read](const std::string& key, const DataNode& child) {
      auto entry = read(key, child);
      if (!entry) return entry;
      const std::string server = std::to_string(entry->Server);
      // Without an entry the key is unknown to the Ranking, whose RemoveOthers then deletes a row
      // from before the ban.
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
                     // The same uid abc on servers 5 and 6 becomes abc_5 and abc_6, two rows below
                     // "union". Uid stays bare, as Plan looks up bans and names by it.
                     if (entry) entry->Key += "_" + std::to_string(entry->Server);
                     return entry;
                   }});
  }
  Plan(DataPath("union") / name, std::move(all));
}

/// Scores of an earlier season don't count.
Rankings::Source Rankings::Scores(int64_t server, DataPath place, int64_t season) const {
  return {DataPath(std::to_string(server)) / place, [=](const std::string& uid, const DataNode& row) {
            return IsOfSeason(row, season) ? std::optional(EntryOf(uid, row, server)) : std::nullopt;
          }};
}

Rankings::Source Rankings::StageScores(int64_t server) const {
  return Scores(server, "user_stage_score", _settings.SeasonOf(server));
}

Rankings::Source Rankings::HardStageRecords(int64_t server) const {
  return {HardRecords / DataPath(std::to_string(server)),
          [=](const std::string& uid, const DataNode& row) { return std::optional(EntryOf(uid, row, server)); }};
}

/// Its keys have the server's number at their end.
Rankings::Source Rankings::BossScoresOfAllServers() const {
  return {"union/user_nodieboss_score", [season = _seasons.NoDieBoss](const std::string& key, const DataNode& row) {
            if (!IsOfSeason(row, season)) return std::optional<Ranking::Entry>();
            // The last underscore counts, so that a uid may hold some itself: a_b_5 is a_b on
            // server 5.
            const size_t end = key.rfind('_');
            auto entry = EntryOf(key.substr(0, end), row, std::atoll(key.c_str() + end + 1));
            // EntryOf has set the bare uid as key; the row keeps the whole one, as in the other
            // rankings below "union".
            entry.Key = key;
            return std::optional(entry);
          }};
}
