#include "services/players/RaidFights.h"

#include <algorithm>

#include "engine/core/Calendar.h"

namespace {
constexpr int64_t Begun = 1;               // as games write it, lost ones with a 2, won ones with a 3
constexpr int64_t ShortestFightMs = 2000;  // where one blow is enough, a game takes 4 s
constexpr int64_t LongestFightMs = 10 * 60'000;

bool IsWithBoss(const DataNode& entry) { return entry["Index"].ToInteger() == 0; }
}  // namespace

/// Each of a player's fights ends once.
bool RaidFights::IsPlausible(const DataPath& logs, const std::string& uid, const DataNode& entry) const {
  const int64_t status = entry["Status"].ToInteger();
  if (!IsWithBoss(entry)) return true;
  if (status == Begun) return entry["BossDamage"].ToInteger() == 0;
  const auto begun = _begun.find((logs / DataPath(uid)).ToText());  // none where it began before this server did
  if (begun != _begun.end() && Calendar::UnixMs() - begun->second < ShortestFightMs) return false;
  int64_t open = 0;
  for (auto& [key, earlier] : _database[logs].Children()) {
    if (IsWithBoss(earlier) && earlier["Uid"].ToText() == uid) open += earlier["Status"].ToInteger() == Begun ? 1 : -1;
  }
  return open > 0;
}

void RaidFights::Note(const DataPath& logs, const std::string& uid, const DataNode& entry) {
  if (IsWithBoss(entry) && entry["Status"].ToInteger() == Begun)
    _begun[(logs / DataPath(uid)).ToText()] = Calendar::UnixMs();
}

bool RaidFights::IsBossWounded(const DataPath& logs) const {
  return std::ranges::any_of(_database[logs].Children(), [](auto& log) {
    return IsWithBoss(log.second) && log.second["BossDamage"].ToInteger() > 0;
  });
}

void RaidFights::Forget() {
  std::erase_if(_begun, [](auto& fight) { return fight.second < Calendar::UnixMs() - LongestFightMs; });
}
