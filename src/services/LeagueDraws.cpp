/*
 * Update picks up to MostTeams saved teams at random for each configured game server that has
 * some, and writes them, the highest battle_rate first, as the draw of the current week. Draw
 * leaves the present one alone while it is less than an hour old and no more teams could be in it.
 * WeekOf gives the path of a week, by which the rankings name their weeks too.
 */
#include "services/LeagueDraws.h"

#include <algorithm>
#include <chrono>
#include <random>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/core/Format.h"
#include "engine/data/JsonValue.h"

namespace {
constexpr size_t MostTeams = 60;           // of one draw; each has some 10 KB
constexpr size_t LargestTeam = 256 << 10;  // as JSON; everybody would have to load a larger one
constexpr int64_t DrawSeconds = 3600;
constexpr int64_t TicksASecond = 10'000'000, EpochTicks = 621'355'968'000'000'000;  // since the year 1
}  // namespace

DataPath LeagueDraws::WeekOf(int64_t unixSeconds) {
  using namespace std::chrono;
  auto today = floor<days>(sys_seconds(seconds(unixSeconds)));
  auto monday = today - (weekday(today) - Monday);
  year_month_day date(monday);
  // The year is that of the Monday, so 1 January 2026, a Thursday, belongs to 29 December 2025:
  // 362 / 7 + 1 gives year_2025/week_052, and 5 January 2026 begins year_2026/week_001.
  auto week = (monday - sys_days(date.year() / January / 1)).count() / 7 + 1;
  return Format("year_{0}/week_{1:D3}", int(date.year()), week);
}

void LeagueDraws::Update() {
  int64_t now = Calendar::UnixSeconds();
  std::vector<DataPath> servers;
  for (auto& [server, node] : _database.Root().Children()) {
    if (_settings.HasServer(std::atoll(server.c_str())) && !node["pvp_user"].IsEmpty()) servers.emplace_back(server);
  }
  for (auto& server : servers) Draw(server, now);
}

std::vector<DataPath> LeagueDraws::Places() const {
  std::vector<DataPath> places;
  for (int64_t number : _settings.Servers()) {
    DataPath server = std::to_string(number);
    places.insert(places.end(), {server / "pvp_user", server / "pvp_battle"});
  }
  return places;
}

void LeagueDraws::Draw(const DataPath& server, int64_t now) {
  DataPath place = WeekOf(now) / "draw";
  auto& teams = _database[server / "pvp_user"].Children();
  auto& present = _database[server / "pvp_battle" / place];
  size_t size = std::min(teams.size(), MostTeams);
  bool isNew = present["Ticks"].ToInteger() > (now - DrawSeconds) * TicksASecond + EpochTicks;
  // With 12 teams in the draw a 13th brings a new one at once; from 60 on only the hour counts.
  if (isNew && present["Teams"].ToInteger() >= int64_t(size)) return;

  std::mt19937 random(Entropy::Next());
  std::vector<const DataNode*> all, drawn;
  for (auto& [uid, team] : teams) all.push_back(&team);
  std::ranges::sample(all, std::back_inserter(drawn), ptrdiff_t(size), random);
  // "Teams" below keeps the count from before this, or a draw that lost a team here would look too
  // small and be made anew with each Update.
  std::erase_if(drawn, [](auto* team) { return team->ToJson().size() > LargestTeam; });
  std::ranges::stable_sort(drawn, std::greater(), [](auto* team) { return (*team)["battle_rate"].ToInteger(); });

  JsonValue::List users;
  for (auto* team : drawn) {
    users.push_back(JsonValue::Members{
        {"Data", JsonValue::Read(team->ToJson())}, {"MaxUser", drawn.size()}, {"Rank", users.size() + 1}});
  }
  JsonValue draw =
      JsonValue::Members{{"Ticks", now * TicksASecond + EpochTicks}, {"Teams", size}, {"Users", std::move(users)}};
  // Games that find none for their own draw take the newest there is; older weeks go.
  DataNode weeks;
  weeks.Set(place, draw);
  _database.Set(server / "pvp_battle", std::move(weeks));
}
