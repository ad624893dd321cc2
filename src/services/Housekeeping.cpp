#include "services/Housekeeping.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "engine/core/Calendar.h"
#include "services/LeagueDraws.h"
#include "services/players/Forms.h"

namespace {
constexpr size_t MostRemovals = 2000;
constexpr size_t KeptChatLines = 100;  // a game catches up on no more
constexpr int64_t DayMs = 24 * 3600 * 1000ll;
constexpr int64_t RaidTakesMs = 2 * DayMs, RewardWaitsMs = 30 * DayMs;
constexpr int64_t ResetTakesMs = 10 * 60 * 1000;  // the game still needs its account for the reset's later steps
constexpr int64_t NamelessStayMs = 30 * DayMs;
constexpr size_t MostAccounts = 10;  // that are removed at a time
constexpr int KeptWeeks = 53;
constexpr std::string_view ChatLanguages[] = {"Eng", "Kor", "Jpn", "Chn", "Es", "Ru"};
}  // namespace

void Housekeeping::Sweep() { _database.Hosted() ? SweepHosted() : SweepAll(); }

std::vector<DataPath> Housekeeping::Roots() const {
  std::vector<DataPath> roots;
  // Of a hosted database nothing may be known here yet.
  for (auto& [name, node] : (_database.Hosted() ? _database[".roots"] : _database.Root()).Children()) {
    if (!name.starts_with('.')) roots.emplace_back(name);
  }
  if (_database.Hosted()) roots.emplace_back("union");
  return roots;
}

void Housekeeping::SweepAll() {
  for (auto& root : Roots()) {
    for (auto& [language, lines] : _database[root / "chat"].Children()) {
      const DataPath channel = root / "chat" / language;
      std::ranges::count(ChatLanguages, language) > 0 ? SweepChat(channel) : Remove(channel);
    }
    SweepChat(root / "raid_notify");
    SweepRaids(root);
    SweepLeague(root);
  }
  SweepGuests();
  if (!_removals.empty()) _database.Update({}, std::exchange(_removals, {}));
  SweepAccounts();
}

/// Its rules can't keep lines from the future away, which would hide all that is said.
void Housekeeping::SweepHosted() {
  const std::string future =
      "&orderBy=%22%24key%22&startAt=%22" + DatabaseHost::KeyBegin(Calendar::UnixMs() + Forms::ClockErrorMs) + "%22";
  std::vector<DataPath> channels, all = {".sessions", ".accounts", ".players"};
  for (auto& root : Roots()) {
    channels.push_back(root / "raid_notify");
    for (auto language : ChatLanguages) channels.push_back(root / "chat" / std::string(language));
    for (const char* part :
         {"chat", "raid_notify", "Raid", "RaidRoomUser", "RaidBattle", "RaidChat", "pvp_score", "ranked_pvp"})
      all.push_back(root / part);
  }
  for (auto& channel : channels) {
    _database.FetchChildren(channel, future, [this, channel](bool) {
      SweepChat(channel);
      if (!_removals.empty()) _database.Update({}, std::exchange(_removals, {}));
    });
  }
  _database.Fetch({"reset_user"}, [this](bool isFetched) {
    if (isFetched) SweepAccounts();
  });
  const int64_t today = Calendar::UnixMs() / DayMs;
  if (std::exchange(_sweptDay, today) == today) return;
  _database.Fetch(std::move(all), [this](bool isFetched) {
    if (!isFetched) return;
    SweepAll();
    _accounts.RemoveExpired();
  });
}

/// Whoever never took a name has nothing to come back for.
void Housekeeping::SweepGuests() {
  for (auto& [uid, account] : _database[".accounts"].Children()) {
    const int64_t age = Calendar::UnixMs() - account["Created"].ToInteger() * 1000;
    if (age > NamelessStayMs && account["Email"].IsEmpty() && _database[DataPath(".players") / uid].IsEmpty())
      _givenUp.push_back(uid);
    if (_givenUp.size() >= MostAccounts) return;
  }
}

void Housekeeping::Remove(DataPath place) {
  if (_removals.size() < MostRemovals) _removals.push_back({std::move(place), {}});
}

/// Games listen to the last few keys. Those that were made while the server's clock was ahead would hide all that is
/// said until it is as late again.
void Housekeeping::SweepChat(const DataPath& channel) {
  const std::string latest = DatabaseHost::KeyBegin(Calendar::UnixMs() + Forms::ClockErrorMs),
                    over = DatabaseHost::KeyBegin(Calendar::UnixMs() - RaidTakesMs);
  const bool isForRaids = channel[1] == "raid_notify";  // to a raid that is over, nobody is invited any more
  auto& lines = _database[channel].Children();
  size_t left = lines.size();
  for (auto& [key, line] : lines) {
    if (left-- > KeptChatLines || key > latest || (isForRaids && key < over)) Remove(channel / key);
  }
}

/// A room that is over stays for those members who haven't come for their reward. One from the future would stay the
/// newest in everybody's list. All of a room goes at once: the next one of its number would go on from what is left.
void Housekeeping::SweepRaids(const DataPath& root) {
  const DataNode& all = _database[root];
  for (auto& [id, room] : all["Raid"].Children()) {
    const int64_t age = Calendar::UnixMs() - room["CreateTs"].ToInteger();
    if (std::abs(age) < RaidTakesMs) continue;
    auto isPaid = [](auto& member) { return member.second["reward"].ToInteger() != 0; };
    if (age >= 0 && age < RewardWaitsMs && !std::ranges::all_of(all["RaidRoomUser"][id].Children(), isPaid)) continue;
    for (const char* part : {"RaidRoomUser", "RaidBattle", "RaidChat", "Raid"}) Remove(root / part / id);
  }
  for (const char* part : {"RaidRoomUser", "RaidBattle", "RaidChat"}) {
    for (auto& [id, node] : all[part].Children()) {
      if (all["Raid"][id].IsEmpty()) {
        Remove(root / part / id);
      } else if (part == std::string_view("RaidChat")) {
        SweepChat(root / part / id);
      }
    }
  }
}

void Housekeeping::SweepLeague(const DataPath& root) {
  std::set<std::string> kept;
  for (int ago = -1; ago < KeptWeeks; ++ago)
    kept.insert(LeagueDraws::WeekOf(Calendar::UnixSeconds() - ago * 7 * DayMs / 1000).ToText());
  for (const char* part : {"pvp_score", "ranked_pvp"}) {
    for (auto& [year, weeks] : _database[root / part].Children()) {
      for (auto& [week, scores] : weeks.Children()) {
        if (!kept.contains(year + "/" + week)) Remove(root / part / year / week);
      }
    }
  }
}

void Housekeeping::SweepAccounts() {
  for (auto& [uid, markedAt] : _database["reset_user"].Children()) {
    if (_givenUp.size() < MostAccounts && markedAt.ToInteger() <= Calendar::UnixMs() - ResetTakesMs)
      _givenUp.push_back(uid);
  }
  for (auto& uid : std::exchange(_givenUp, {})) _accounts.RemoveGuest(uid);
}
