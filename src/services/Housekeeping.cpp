#include "services/Housekeeping.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "engine/core/Calendar.h"
#include "services/LeagueDraws.h"
#include "services/players/Rights.h"

namespace {
constexpr size_t MostRemovals = 2000;
constexpr size_t KeptChatLines = 100;  // a game catches up on no more
constexpr int64_t DayMs = 24 * 3600 * 1000ll;
constexpr int64_t RaidTakesMs = 2 * DayMs, RewardWaitsMs = 30 * DayMs;
constexpr int64_t ResetTakesMs = 10 * 60 * 1000;  // the game still needs its account for the reset's later steps
constexpr int KeptWeeks = 53;
constexpr std::string_view ChatLanguages[] = {"Eng", "Kor", "Jpn", "Chn", "Es", "Ru"};
}  // namespace

void Housekeeping::Sweep() {
  if (_database.Hosted()) return;  // only a part of the data is known here
  for (auto& [name, node] : _database.Root().Children()) {
    if (name.starts_with('.')) continue;
    const DataPath root = name;
    for (auto& [language, lines] : node["chat"].Children()) {
      const DataPath channel = root / "chat" / language;
      std::ranges::count(ChatLanguages, language) > 0 ? SweepChat(channel) : Remove(channel);
    }
    SweepChat(root / "raid_notify");
    SweepRaids(root);
    SweepLeague(root);
  }
  if (!_removals.empty()) _database.Update({}, std::exchange(_removals, {}));
  SweepAccounts();
}

void Housekeeping::Remove(DataPath place) {
  if (_removals.size() < MostRemovals) _removals.push_back({std::move(place), {}});
}

/// Games listen to the last few keys. Those that were made while the server's clock was ahead would hide all that is
/// said until it is as late again.
void Housekeeping::SweepChat(const DataPath& channel) {
  const std::string latest = DatabaseHost::KeyBegin(Calendar::UnixMs() + Rights::ClockErrorMs);
  auto& lines = _database[channel].Children();
  size_t left = lines.size();
  for (auto& [key, line] : lines) {
    if (left-- > KeptChatLines || key > latest) Remove(channel / key);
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
  std::vector<std::string> givenUp;
  for (auto& [uid, markedAt] : _database["reset_user"].Children()) {
    if (givenUp.size() < 10 && markedAt.ToInteger() <= Calendar::UnixMs() - ResetTakesMs) givenUp.push_back(uid);
  }
  for (auto& uid : givenUp) _accounts.Delete(uid, [](auto&, auto&) {});
}
